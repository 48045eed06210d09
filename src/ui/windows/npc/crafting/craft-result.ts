// What came of a craft, second by second: a bar that fills, the verdict, then the button that puts it away.
import { realClock } from "../../../../core/clock";
import { translate } from "../../../../core/text";
import { type ItemMeta, parseItemMeta } from "../../../../game/rules/items/items";
import { audioPlayer } from "../../../../world/sound/audio";
import { placedImage, placedText } from "../../shared/placing";
import { itemIcon } from "../kit/cells";
import { pictureButton } from "../kit/controls";
import { statValues } from "../kit/goods";
import type { Layer, NpcGuiWindow } from "../kit/npc-window";
import { craftPlaces as at, madeStatStep } from "./geometry";

/** Milliseconds of the bar, and of the verdict. */
const stepTime = 3000;

export const slotsOf = (meta: ItemMeta | null): string => (meta?.mlv ? ` ${meta.lv}/${meta.mlv}` : "");

export interface CraftResultOptions {
  readonly window: NpcGuiWindow;
  /** One entry of a bag's text, whose slot may be -1. */
  readonly item: string | null;
  readonly ok: boolean;
  /** The verdict is shown. */
  onShown(): void;
  onDone(): void;
}

export class CraftResult {
  private step: "progress" | "verdict" | "done" = "progress";
  private readonly began = realClock.now();
  private timer = realClock.setTimeout(() => this.showVerdict(), stepTime);

  constructor(private readonly options: CraftResultOptions) {}

  dispose(): void {
    realClock.clearTimeout(this.timer);
  }

  private showVerdict(): void {
    const { window, ok, onShown } = this.options;
    this.step = "verdict";
    audioPlayer.play(ok ? "Sound/Jingle/QuestComplete" : "Sound/Jingle/QuestFail");
    onShown();
    window.render();
    this.timer = realClock.setTimeout(() => {
      this.step = "done";
      window.render();
    }, stepTime);
  }

  draw(layer: Layer): void {
    const { ok, onDone } = this.options;
    if (this.step === "progress") {
      this.drawProgress(layer);
      return;
    }
    this.drawItem(layer);
    // The ribbon lies where a made item would be, and stays: whoever has looked away must still read how it went.
    if (!ok)
      layer.push(
        placedImage("compound/fail", at.fail),
        placedText(translate("ไม่สำเร็จ วัตถุดิบที่ใช้หายไปแล้ว"), at.failText, "ng-line wrap bold"),
      );
    if (this.step === "done") layer.push(pictureButton(at.ok, "compound/ok", onDone, translate("ตกลง")));
    else if (ok) layer.push(placedImage("compound/success", at.success));
  }

  /** The browser fills the bar, so that the window's buttons needn't be made anew for every frame. */
  private drawProgress(layer: Layer): void {
    const bar = placedImage("compound/progressbar", at.progress);
    bar.animate(
      { width: ["0", `${at.progress[2]}px`] },
      { duration: stepTime, delay: this.began - realClock.now() },
    );
    layer.push(
      placedImage("compound/progressbg", at.progressBed),
      bar,
      placedImage("compound/progresstop", at.progressTop),
    );
  }

  private drawItem(layer: Layer): void {
    const { window, item } = this.options;
    const [, code, qty, meta] = /^(.+?)%n(\d+)%s-?\d+(.*)$/s.exec(item ?? "") ?? [];
    if (!code) return;
    const name = window.name(code) + slotsOf(parseItemMeta(meta)) + (Number(qty) > 1 ? ` x${qty}` : "");
    layer.push(
      placedText(name, at.madeName, "ng-line bold"),
      placedText(window.des(code), at.madeText, "ng-text"),
      itemIcon(code, at.madeIcon),
      ...statValues(code, window.item(code), at.madeStat, madeStatStep),
    );
  }
}
