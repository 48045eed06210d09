// A player who falls in a match: the wait, the choice of a character, and the way back onto the field.
import type { Vector3 } from "three";
import type { Undo } from "../../../core/scope";
import { translate } from "../../../core/text";
import { closeRespawnPicker, showRespawnPicker } from "../../../ui/mission/death-menus";
import type { Needs } from "./parts";
import type { Respawn } from "./types";

/** Seconds from the fall to the picker, and from the pick to the return. */
const pickerDelay = 3;
const returnDelay = 2.5;

type Parts = Needs<
  | "options"
  | "life"
  | "phase"
  | "sides"
  | "stages"
  | "heroScript"
  | "changeCharacter"
  | "form"
  | "fall"
  | "controls"
>;

export class HeroRespawn implements Respawn {
  private pickerOpen = false;
  private stopWaiting: Undo | null = null;

  constructor(private readonly parts: Parts) {
    parts.life.add(closeRespawnPicker);
  }

  get allowed(): boolean {
    return this.parts.sides.pvp && !!this.parts.options.mission.allowRespawn;
  }

  private get waits(): boolean {
    return this.parts.fall.dead && !this.parts.phase.finished;
  }

  pvpDown(): void {
    const { options, heroScript } = this.parts;
    options.chat.system(
      this.allowed ? translate("คุณถูกล้ม! เลือกตัวละครเพื่อเกิดใหม่") : translate("คุณถูกล้ม รอจนจบรอบ"),
    );
    this.stopWaiting?.();
    heroScript?.send("onDeadPlayer");
    if (this.allowed) this.after(pickerDelay, () => this.pickerOpen || this.openPicker());
  }

  openPicker(): void {
    const { options, stages } = this.parts;
    const slots = options.altar.slots();
    this.pickerOpen = true;
    showRespawnPicker({
      slots,
      missionLv: options.mission.lv ?? 0,
      cameAs: options.ch.cid,
      portrait: (race) => options.altar.portrait(race),
      left: (number) =>
        this.parts.heroScript?.respawnWait(slots.findIndex(({ slot }) => slot === number) + 1) ?? 0,
      onPick: ({ cid }) => {
        this.pickerOpen = false;
        this.after(returnDelay, () => this.respawnAs(stages.current.start, cid));
        const { heroScript } = this.parts;
        if (heroScript?.defines("RespawnPlayer")) heroScript.send("RespawnPlayer", cid);
      },
    });
  }

  closePicker(): void {
    this.pickerOpen = false;
    this.stopWaiting?.();
    closeRespawnPicker();
  }

  async respawnAs(point: Readonly<Vector3> | null, cid: number): Promise<void> {
    const { options, form, fall, controls } = this.parts;
    const other = options.altar
      .slots()
      .find((slot) => !slot.empty && slot.cid === cid && cid !== form.character.cid);
    if (other && point && this.waits) {
      this.closePicker();
      controls.standAt(point);
      if (await this.parts.changeCharacter(other)) {
        options.onDown(false);
        this.parts.heroScript?.send("onRevivePlayer");
        return;
      }
    }
    if (!this.parts.phase.hasLeft) fall.reviveAt(point);
  }

  /** One wait at a time; it ends in nothing when the player is up by then. */
  private after(seconds: number, fn: () => unknown): void {
    this.stopWaiting?.();
    this.stopWaiting = this.parts.life.later(seconds, () => this.waits && fn());
  }
}
