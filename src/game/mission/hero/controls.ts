// The switches of the player's controller: who has taken it away, what stands in its way, how fast it runs.
import type { Vector3 } from "three";
import { ownValue } from "../../../core/read";
import { runSpeedAndWeight } from "../../rules/characters/characters";
import { raceRow } from "../../rules/characters/races";
import { splitCodes } from "../../rules/items/items";
import type { Needs } from "./parts";
import type { ControlHold, Controls } from "./types";

type Parts = Needs<"options" | "say" | "player" | "ride" | "monsters" | "buffs" | "form" | "book">;

export class HeroControls implements Controls {
  private readonly holds = new Set<ControlHold>();
  private ghost = false;
  /** The run speed without agility's share, which statuses change at any time. */
  private loadedRun = 0;

  constructor(private readonly parts: Parts) {
    const { player } = parts;
    player.blocked = (position, step) => !this.ghost && !!parts.monsters?.blocks(position, step);
    player.runBase = () => this.loadedRun + 0.02 * parts.form.stats().agi;
    this.weigh();
  }

  /** Gear, skills or the bag may have changed. */
  weigh(): void {
    const { options, form, book, player } = this.parts;
    const weights = splitCodes(form.character.equipment).map(
      (code) => ownValue(options.items, code)?.weight ?? 0,
    );
    const { run, weight } = runSpeedAndWeight(
      raceRow(form.race).name,
      0,
      [...book.learned],
      weights,
      options.bagStacks(),
    );
    this.loadedRun = run;
    player.weight = weight;
  }

  /** Each frame: what statuses forbid of a push is taken out of it. */
  settlePushes(): void {
    const { force } = this.parts.player;
    if (force.lengthSq() === 0) return;
    const { out } = this.parts.buffs;
    if (out.noForce()) force.set(0, 0, 0);
    else if (out.flatForce()) force.x = force.z = 0;
  }

  hold(reason: ControlHold, on: boolean): void {
    if (on === this.holds.has(reason)) return;
    if (on) this.holds.add(reason);
    else this.holds.delete(reason);
    this.parts.player.enable(this.holds.size === 0);
  }

  busyUntil(time: number): void {
    this.parts.player.holdClip(time);
  }

  ghostThroughMonsters(on: boolean): void {
    this.ghost = on;
  }

  jump(): void {
    const answer = this.parts.player.jump();
    if (answer === true) this.parts.ride.jump();
    else if (answer) this.parts.say(answer);
  }

  standAt(point: Readonly<Vector3>): void {
    this.parts.player.standAt(point);
  }

  sendMove(dirX = Math.sin(this.parts.player.yaw), dirZ = -Math.cos(this.parts.player.yaw)): void {
    this.parts.options.session.move(this.parts.player.contentPos(), 0, dirX, dirZ);
  }
}
