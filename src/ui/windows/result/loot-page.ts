// The second page of a result: picking the loot by hand or by the auto battle's rules, a chat, and the two ways back.
import { ownValue } from "../../../core/read";
import { translate } from "../../../core/text";
import { returnToGuildFee } from "../../../game/rules/mission-result";
import type { Lifetime } from "../../../world/engine/lifetime";
import { makeElement } from "../../kit/elements";
import { guiSound } from "../../kit/gui-sound";
import { showIf } from "../../kit/show";
import { digitGlyphs } from "../shared/digit-glyphs";
import { placeAt, placedImage, redraw } from "../shared/placing";
import { skinButton } from "../shared/skin-button";
import { AutoPicker } from "./auto-pick";
import { resultPlaces as places } from "./geometry";
import { CellState, type Loot, type LootCell, pauseMs } from "./loot";
import { drawLoot } from "./loot-grid";
import { ResultChat } from "./result-chat";
import type { AutoPickRules, Destination, ResultWindowOptions } from "./types";

export interface LootPageOptions extends ResultWindowOptions {
  readonly loot: Loot;
  readonly life: Lifetime;
  /** Nobody else is there to be told what the player does. */
  readonly isPass: boolean;
  close(): void;
}

const bagFullLine = "Your inventory is full";
const feeScale = 0.8;
// Seconds.
const autoPickBeat = 0.25;
const autoLeaveDelay = 1.5;

export class LootPage {
  readonly root = makeElement("div", "rw-loot");
  readonly chat: ResultChat;
  private readonly grid = makeElement("div");
  private readonly fee: number;

  constructor(private readonly options: LootPageOptions) {
    this.chat = new ResultChat(options);
    this.fee = returnToGuildFee(options.code);
    this.root.append(this.grid);
  }

  open(): void {
    const { inGuild, auto } = this.options;
    const toGuild = skinButton("complete/button_guild", places.toGuild, translate("เมืองกิลด์"), () =>
      this.leave("guild"),
    );
    const toCamp = skinButton("complete/button_mission", places.toCamp, translate("แคมป์ภารกิจ"), () =>
      this.leave("camp"),
    );
    this.root.append(toGuild, toCamp, this.chat.root);
    // Beside the only button that is left, it would look like the price of the way to the camp.
    if (inGuild)
      this.root.append(
        placeAt(makeElement("div", "rw-fee"), places.feeBed),
        ...digitGlyphs(this.fee, "s", ...places.fee, false, feeScale),
        placedImage("complete/gil", places.feeWord),
      );
    this.offerGuild(toGuild);
    this.draw();
    if (!auto) return;
    if ("off" in auto) {
      this.chat.show(translate('ออโต้: เก็บของเองที่หน้านี้ (ปิด "Pick rewards" อยู่ใน System Menu > Auto)'));
    } else {
      this.chat.show(translate("ออโต้: กำลังเก็บของรางวัล"));
      const { loot, life, result, player } = this.options;
      const place = "members" in result ? result.members.findIndex(({ name }) => name === player.name) : 0;
      // All want the same pieces: so each hears first what those before him have taken.
      life.later((Math.max(0, place) * pauseMs) / 1000, () =>
        this.pickByRules(new AutoPicker(loot, auto), auto),
      );
    }
  }

  draw(): void {
    const { loot, pick, bagFree, bagFull } = this.options;
    const cells = drawLoot({
      loot,
      nameOf: this.nameOf,
      freeSlots: () => bagFree?.() ?? (bagFull?.() ? 0 : null),
      pick: pick ? (cell) => void this.pick(cell) : null,
    });
    redraw(this.grid, cells);
  }

  private readonly nameOf = (code: string): string => ownValue(this.options.items, code)?.name ?? code;

  /** The mission's pay may bring the fee together while the page is open. */
  private offerGuild(button: HTMLElement): void {
    const { inGuild, gil, life } = this.options;
    showIf(inGuild && gil() >= this.fee, button);
    life.later(1, () => this.offerGuild(button));
  }

  private async pick(cell: LootCell): Promise<void> {
    const { loot, life, pick, bagFull, player, isPass, onChat } = this.options;
    if (bagFull?.()) {
      this.chat.show(bagFullLine);
      return;
    }
    guiSound("tick");
    life.later(loot.lock() + 0.02, () => this.draw());
    this.draw();
    const answer = await pick?.(cell.index).catch(() => null);
    if (life.disposed) return;
    if (answer === CellState.gone) loot.unlock();
    if (loot.settle(cell.index, answer ?? null)) {
      const line = `${player.name} took ${this.nameOf(cell.code)} x${cell.qty}`;
      this.chat.show(line);
      if (!isPass) onChat?.(line);
    }
    this.draw();
    // The bag may be told of later than the pick.
    life.later(0.6, () => this.draw());
  }

  private pickByRules(picker: AutoPicker, rules: AutoPickRules): void {
    const { life, bagFull } = this.options;
    life.later(autoPickBeat, () => {
      const isBagFull = bagFull?.() ?? false;
      const next = picker.next(isBagFull);
      if (next !== "done") {
        if (next !== "wait") void this.pick(next);
        this.pickByRules(picker, rules);
        return;
      }
      if (isBagFull) this.chat.show(bagFullLine);
      for (const text of picker.report(isBagFull, this.nameOf)) {
        this.chat.show(translate("ออโต้: {text}", { text }));
        rules.notice(text);
      }
      life.later(autoLeaveDelay, () => this.leave("camp"));
    });
  }

  private leave(where: Destination): void {
    const { isPass, player, onChat, onGo, close } = this.options;
    guiSound("beep");
    if (!isPass) onChat?.(`${player.name} has returned to ${where === "guild" ? "guild" : "mission camp"}.`);
    close();
    onGo(where, where === "guild" ? this.fee : 0);
  }
}
