// Connects the player of a town to its people and exits: the prompt, talking by key, click or tap, and walking out.
import { Vector3 } from "three";
import { mouseBound } from "../../../core/bindings";
import { Scope } from "../../../core/scope";
import { hearTalk, offerTalk } from "../../../ui/story/talk-prompt";
import type { RenderEngine } from "../../../world/engine/engine";
import { makeNpcNametag } from "../../../world/labels/nametags";
import { projectToScreen, type ScreenPoint } from "../../../world/labels/overlay";
import type { PlayerController } from "../../../world/player/controller";
import type { PickedEvent } from "../../../world/player/input";
import { contentPoint, type Point } from "../../../world/space";
import { guiName, npcPrompt, npcTitle } from "../../rules/npcs/npc-names";
import type { StaticTown, TownInteract } from "../../rules/static-data";
import { ExitSigns } from "./exit-signs";

/** Somebody or something that answers when the player talks to it. */
export interface TownNpc extends TownInteract {
  /** In the scene. */
  readonly at: Vector3;
  /** Not there just now. */
  away?: boolean;
}

export interface TownExit extends TownInteract {
  readonly at: Vector3;
  /** The town behind it. */
  readonly town: number;
}

export interface TownInteractionOptions {
  readonly engine: RenderEngine;
  /** The local player: where he is, and where a click sends him. */
  readonly player: Pick<PlayerController, "pos" | "enabled" | "send">;
  readonly town: Pick<StaticTown, "interact">;
  /** The page's talk prompt. */
  readonly prompt: HTMLElement;
  onTalk(npc: TownNpc): void;
  onExit(exit: TownExit): void;
}

/** Metres on the ground. */
const npcTalkRange = 3.2;
const exitRange = 2.6;
const talkHeight = 4;
const labelHeight = 2.6;

/** A click takes the NPC that it comes closest to, measured on the screen to this height of his. */
const pickHeight = 1.2;
const pickRadius = 48;
/** A pointer that moved farther than this turned the camera. */
const clickSlop = 6;

const isExit = (entry: TownInteract): boolean => entry.kind === "exit";
const placed = <T extends TownInteract>(entry: T): T & { at: Vector3 } => ({
  ...entry,
  at: contentPoint(...entry.pos),
});

/** Who is close enough to talk to; among equals, the first. */
export function nearestNpc(npcs: readonly TownNpc[], { x, y, z }: Point): TownNpc | null {
  let found: TownNpc | null = null;
  let least = npcTalkRange;
  for (const npc of npcs) {
    const distance = Math.hypot(npc.at.x - x, npc.at.z - z);
    if (npc.away || distance >= least || Math.abs(npc.at.y - y) >= talkHeight) continue;
    found = npc;
    least = distance;
  }
  return found;
}

/** The exit that somebody stands in; where exits overlap, the last one counts. */
export function exitAt(exits: readonly TownExit[], { x, z }: Point): TownExit | null {
  let found: TownExit | null = null;
  for (const exit of exits) if (Math.hypot(exit.at.x - x, exit.at.z - z) < exitRange) found = exit;
  return found;
}

export class TownInteraction {
  readonly npcs: readonly TownNpc[];
  readonly exits: readonly TownExit[];
  /** Who is close enough to talk to. */
  near: TownNpc | null = null;

  /** An exit lets nobody out who hasn't been outside of all exits before. */
  private armed = false;
  private readonly scope = new Scope();
  private readonly signs: ExitSigns;
  private pressed: { x: number; y: number } | null = null;

  constructor(private readonly options: TownInteractionOptions) {
    const { engine, town, prompt } = options;
    this.npcs = town.interact.filter((entry) => !isExit(entry)).map(placed);
    this.exits = town.interact.flatMap((entry) =>
      isExit(entry) && entry.town ? [{ ...placed(entry), town: entry.town }] : [],
    );
    for (const npc of this.npcs) if (npc.kind === "gui") this.nameNpc(npc);
    this.signs = new ExitSigns(engine, this.exits);
    this.scope.add(() => this.signs.dispose());

    hearTalk(prompt, this.scope, () => this.talkToNear());
    this.scope.listen(window, "pointerdown", (event: PickedEvent) => {
      const onView = event.target === engine.canvas && !event.brmPicked;
      this.pressed = onView ? { x: event.clientX, y: event.clientY } : null;
    });
    this.scope.listen(window, "pointerup", (event: PointerEvent) => this.release(event));
    this.scope.add(() => offerTalk(prompt, null));
    offerTalk(prompt, null);
    this.scope.add(engine.onUpdate(() => this.update()));
  }

  /** Runs every frame. */
  update(): void {
    const { player, prompt, onExit } = this.options;
    const near = nearestNpc(this.npcs, player.pos);
    if (near !== this.near) {
      this.near = near;
      offerTalk(prompt, near && npcPrompt(near));
    }
    this.drawSigns(player.pos);
    const exit = exitAt(this.exits, player.pos);
    if (!exit) this.armed = true;
    else if (this.armed) {
      this.armed = false;
      onExit(exit);
    }
  }

  drawSigns(position: Readonly<Vector3>): void {
    this.signs.draw(position);
  }

  dispose(): void {
    this.near = null;
    this.scope.dispose();
  }

  private nameNpc(npc: TownNpc): void {
    const { scene } = this.options.engine;
    const tag = makeNpcNametag(guiName(npc.gui) ?? npcTitle(npc));
    tag.position.copy(npc.at).y += labelHeight;
    scene.add(tag);
    this.scope.add(() => scene.remove(tag));
  }

  private talkToNear(): boolean {
    if (this.near) this.options.onTalk(this.near);
    return this.near !== null;
  }

  private release(event: PointerEvent): void {
    const { pressed } = this;
    this.pressed = null;
    if (!pressed || Math.hypot(event.clientX - pressed.x, event.clientY - pressed.y) > clickSlop) return;
    if (!mouseBound(event, "talk")) return;
    const npc = this.pick(event.clientX, event.clientY);
    if (!npc) return;
    const { player, onTalk } = this.options;
    const distance = Math.hypot(npc.at.x - player.pos.x, npc.at.z - player.pos.z);
    if (distance < npcTalkRange) onTalk(npc);
    else if (player.enabled) player.send().toward(npc.at);
  }

  private pick(clientX: number, clientY: number): TownNpc | null {
    const { canvas } = this.options.engine;
    const box = canvas.getBoundingClientRect();
    const point = new Vector3();
    const place: ScreenPoint = { x: 0, y: 0, depth: 0 };
    let found: TownNpc | null = null;
    let least = pickRadius;
    for (const npc of this.npcs) {
      point.copy(npc.at).y += pickHeight;
      if (npc.away || !projectToScreen(point, box.width, box.height, place)) continue;
      const distance = Math.hypot(place.x + box.left - clientX, place.y + box.top - clientY);
      if (distance >= least) continue;
      found = npc;
      least = distance;
    }
    return found;
  }
}
