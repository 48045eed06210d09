// Talking to the people of a town: a line in the talk box, then the window of their service, then their farewell.

import { realClock } from "../../../core/clock";
import { numberOr } from "../../../core/read";
import type { Scope } from "../../../core/scope";
import { translate } from "../../../core/text";
import { keys } from "../../../net/codes";
import type { QuestPay } from "../../../ui/windows/quest/board-window";
import { GameWindow } from "../../../ui/windows/shared/game-window";
import type { PlayerController } from "../../../world/player/controller";
import { playVoice } from "../../../world/sound/npc-voice";
import type { Flat } from "../../../world/space";
import { itemName } from "../../rules/items/item-traits";
import { guiLine, type NpcLineSet, npcVoiceLines } from "../../rules/npcs/npc-lines";
import { npcTitle } from "../../rules/npcs/npc-names";
import { craftRefusal, isProp, type Npc, npcForRank, npcSay } from "../../rules/npcs/npc-talk";
import { npcNumber } from "../../rules/quests/quest-records";
import type { Client } from "../client";
import { fetchService, openService } from "./npc-services";
import { QuestTalk } from "./quest-talk";
import { TalkBox } from "./talk-box";

/** Seconds. */
const voiceDelay = 0.5;
/** Milliseconds. */
const lidTime = 1500;

export type LineKind = "bye" | "taken" | "done" | "dropped";

export class TownTalk {
  readonly box: TalkBox;
  readonly quest: QuestTalk;
  /** What the quest just handed in has paid, for the board that opens next. */
  pendingQuestPaid: QuestPay | null = null;
  private waits = 0;
  /** The camera's yaw before the talk, and in it. */
  private turned: { readonly from: number; readonly to: number } | null = null;

  /** The player stands still for as long as he is busy. */
  constructor(
    private readonly client: Client,
    private readonly player: PlayerController,
    private readonly scope: Scope,
  ) {
    this.box = new TalkBox(client.engine.canvas, scope);
    this.quest = new QuestTalk(client, scope);
    scope.add(
      client.engine.onUpdate(() => {
        player.enable(!this.busy);
        if (this.turned && !this.busy && !this.quest.running) this.turnBack();
      }),
    );
  }

  get busy(): boolean {
    return this.box.shown || this.quest.busy || this.waits > 0 || GameWindow.current?.holdsPlayer === true;
  }

  talk(met: Npc): void {
    if (this.box.shown || this.quest.running) return;
    const { client, player } = this;
    if (met.at) {
      player.face(met.at);
      if (!isProp(met)) this.showBoth(met.at);
    }
    const scene = client.state.town?.scene ?? "";
    const script = met.handler && client.game.quest?.scriptFor(scene, met.handler, npcNumber(met.name));
    if (script) void this.quest.runQuestTalk(...script).then((started) => started || this.serve(met));
    else this.serve(met);
  }

  private showBoth(at: Readonly<Flat>): void {
    // The next talk may begin before a frame has passed.
    if (this.turned) this.turnBack();
    const { camera } = this.player;
    const { yaw } = camera;
    camera.showBeside(at);
    this.turned = { from: yaw, to: camera.yaw };
  }

  /** Gives the player the view back that he had before the talk, unless he has chosen another one. */
  private turnBack(): void {
    const { camera } = this.player;
    if (this.turned?.to === camera.yaw) camera.turnTo(this.turned.from);
    this.turned = null;
  }

  private serve(met: Npc): void {
    const { client } = this;
    const rank = numberOr(client.session.login?.get(keys.money.rank));
    const npc = npcForRank(met, client.state.town?.scene ?? "", rank);
    const { race = "", skills = [] } = client.game.ch ?? {};
    const refusal = craftRefusal(npc, race, skills);
    if (refusal !== null) {
      if (refusal) client.hud.gameMessage(refusal);
      return;
    }
    const say = npcSay(npc);
    if (say) this.sayOwnLine(npc, say);
    else
      this.greet(npc, npc.gui ? npcVoiceLines(npc.gui, npc.type, (skill) => skills.includes(skill)) : null);
  }

  private sayOwnLine(npc: Npc, say: string): void {
    const hasWindow = (npc.gui && npc.gui !== "StoryGui") || npc.handler === "UseLifeAltar";
    const open = (): void => void this.openNpcGui(npc, true);
    this.box.show(npc, say, { after: hasWindow ? open : null });
    if (hasWindow) fetchService(this.client, { npc, lines: null, talk: this });
    if (npc.handler === "UseTrashBin") open();
  }

  private greet(npc: Npc, lines: NpcLineSet | null): void {
    const greeting = lines && guiLine(npc.gui ?? "", lines.greet[0]);
    const open = (): void => void this.openNpcGui(npc, false, lines);
    if (!greeting || this.client.flow.autoQuest.skipDialogue()) {
      open();
      return;
    }
    this.box.show(npc, greeting, { name: lines.name, after: open });
    playVoice(lines.greet[1], voiceDelay);
    fetchService(this.client, { npc, lines, talk: this });
  }

  /** Opens what an NPC has to offer. `spoke`: he has said a line of his own. */
  async openNpcGui(npc: Npc, spoke: boolean, lines: NpcLineSet | null = null): Promise<void> {
    if (npc.handler === "UseTrashBin") this.liftLid();
    const service = openService(this.client, { npc, lines, talk: this });
    // Null: nothing has opened.
    if (service) await this.holdFor(service.then((window) => window === null || this.seeOff(npc, lines)));
    else if (!spoke) this.client.chat?.system(translate("{name} ไม่ได้พูดอะไร", { name: npcTitle(npc) }));
  }

  /** Keeps the player busy while a window loads or a fare is paid. */
  async holdFor(work: Promise<unknown>): Promise<void> {
    this.waits++;
    await work.catch((error: unknown) => console.error("[talk]", error));
    this.waits--;
  }

  private liftLid(): void {
    const { map } = this.client.state.town ?? {};
    map?.useProp("TrashBin", "open");
    realClock.setTimeout(() => map?.useProp("TrashBin", "close"), lidTime);
  }

  private seeOff(npc: Npc, lines: NpcLineSet | null): void {
    const window = GameWindow.current;
    if (!lines || !window || seenOff.has(window)) return;
    seenOff.add(window);
    playVoice(lines.open);
    const { onClose } = window;
    window.onClose = () => {
      onClose?.();
      if (!window.quiet && !this.scope.disposed) this.sayVoiceLine(npc, lines, "bye");
    };
  }

  /** After "done" the keeper opens his window again. */
  sayVoiceLine(npc: Npc, lines: NpcLineSet, kind: LineKind): void {
    const [id = 0, voice = null] = lines[kind] ?? [];
    const after = kind === "done" ? () => void this.openNpcGui(npc, false, lines) : null;
    const text = guiLine(npc.gui ?? "", id);
    if (!text || this.client.flow.autoQuest.skipDialogue()) {
      after?.();
      return;
    }
    const skipped = kind === "done" ? () => this.tellOfRewards(lines.name ?? npcTitle(npc)) : undefined;
    this.box.show(npc, text, { name: lines.name, hold: after ? 2000 : 1000, after, skipped });
    playVoice(voice);
  }

  /** Whoever skips the thanks doesn't see the board that would have shown them. */
  private tellOfRewards(who: string): void {
    const { game, chat } = this.client;
    const nameOf = (code: string): string => itemName(game.data?.items ?? {}, code);
    const items = (game.quest?.owed ?? []).map(({ code, qty }) => `${nameOf(code)} x${qty}`);
    if (items.length > 0)
      chat?.system(translate("ของรางวัลรออยู่ที่ {name}: {items}", { name: who, items: items.join(", ") }));
  }
}

const seenOff = new WeakSet<object>();
