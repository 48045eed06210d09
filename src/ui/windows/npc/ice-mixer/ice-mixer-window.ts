// The ice mixer: half a minute of turning a crank with the pointer, for a prize that grows with the speed.
import { realClock } from "../../../../core/clock";
import { random } from "../../../../core/random";
import { translate } from "../../../../core/text";
import { mostMoney } from "../../../../game/rules/economy/shop-prices";
import {
  dragHandle,
  iceMixerFee,
  iceMixerPrizes,
  iceMixerSeconds,
  prizeAt,
  slowDown,
} from "../../../../game/rules/games/ice-mixer";
import { messageOf } from "../../../../net/error-text";
import { isConnectionError } from "../../../../net/replies";
import { audioPlayer } from "../../../../world/sound/audio";
import { guiSound } from "../../../kit/gui-sound";
import { showIf, showSource } from "../../../kit/show";
import { skinImage } from "../../../kit/skin";
import { moved, placeAt, placedImage, placedText } from "../../shared/placing";
import type { NpcWindowContext } from "../kit/context";
import { pictureButton } from "../kit/controls";
import { type Layer, NpcGuiWindow, unansweredText } from "../kit/npc-window";
import { drawSpriteNumber } from "../kit/sprite-numbers";
import { mixerPlaces as at, handReach, leverPivot } from "./geometry";
import { mixerSigns } from "./signs";

/** Milliseconds between steps; the rest are seconds. */
const beat = 30;
const rollEvery = 0.2;
const reportEvery = 0.25;
const refusalTime = 2;
const prizeTime = 3;

const now = (): number => realClock.now() / 1000;
const crankAtRest = () => ({ x: 0, y: 1, speed: 0, angle: 0, turns: 0, prize: -1, roll: 0, sent: 0 });

export class IceMixerWindow extends NpcGuiWindow {
  private state: "ready" | "cranking" | "complete" | "prize" = "ready";
  /** When the state began; while ready, when a refusal did. */
  private since = 0;
  private message = "";
  private secondsLeft = 0;
  private lastStep = now();
  private crank = crankAtRest();
  private readonly pointer = { down: false, x: 0, y: 0, dx: 0, dy: 0 };
  private readonly ring = placedImage("icemixer/icemixerring", at.ring);
  private readonly lever = placedImage("icemixer/icemixerlever", at.lever);
  private readonly prize = placedImage(`icemixer/prize/${iceMixerPrizes[0]}`, at.prize);
  private readonly hand = placedImage("icemixer/icemixerhand", at.hand);

  constructor({ npc, ctx }: { npc: string; ctx: NpcWindowContext }) {
    const [x, y, width, height] = at.background;
    super({
      title: npc,
      width,
      centre: 100,
      bg: ["icemixer/icemixerwindow", x, width, height, y],
      close: [...at.close, "icemixer/button_close_h"],
      notice: at.notice,
      signs: mixerSigns,
      used: at.used,
      ctx,
    });
    this.lever.style.transformOrigin = `${leverPivot[0]}px ${leverPivot[1]}px`;
    // A finger on the mixer turns the crank; it doesn't scroll anything.
    this.root.style.touchAction = "none";
    this.frame.style.setProperty("--bare-side", "0.11");
    const itemBox = placedImage("icemixer/itembox", at.itemBox);
    this.frame.firstElementChild?.after(this.lever, this.ring, itemBox, this.prize, this.hand);
    for (const type of ["pointerdown", "pointermove", "pointerup", "pointercancel"])
      this.scope.listen(window, type, (event: PointerEvent) => this.hear(event), true);
    const timer = realClock.setInterval(() => this.step(), beat);
    this.scope.add(() => realClock.clearInterval(timer));
    this.showCrank();
    this.render();
  }

  private hear({ type, button, clientX, clientY }: PointerEvent): void {
    const { pointer } = this;
    if (type === "pointermove" && pointer.down) {
      pointer.dx += clientX - pointer.x;
      pointer.dy += clientY - pointer.y;
    } else if (type !== "pointermove" && (button === 0 || type === "pointercancel"))
      pointer.down = type === "pointerdown";
    pointer.x = clientX;
    pointer.y = clientY;
  }

  private enter(state: IceMixerWindow["state"], message = ""): void {
    this.state = state;
    // Otherwise a finger would pan the window.
    if (state === "cranking") this.frame.dataset["cranked"] = "yes";
    else delete this.frame.dataset["cranked"];
    this.since = now();
    this.message = message;
    this.render();
  }

  private spin(): void {
    guiSound("beep");
    this.secondsLeft = iceMixerSeconds;
    if (!this.freeSlot()) this.enter("ready", "Need one empty inventory slot");
    else if (this.jil < iceMixerFee) this.enter("ready", "Not enough jil");
    else this.enter("cranking");
  }

  private step(): void {
    const { crank, state } = this;
    const dt = Math.min(0.1, now() - this.lastStep);
    const elapsed = now() - this.since;
    this.lastStep = now();
    crank.angle += (6 * crank.speed - crank.angle) * dt;
    if (state === "cranking" && elapsed >= iceMixerSeconds) void this.finish();
    else if (state === "cranking") this.turn(dt, elapsed);
    else if (state === "ready" && this.message && elapsed >= refusalTime) this.enter("ready");
    else if (state === "prize" && elapsed >= prizeTime) {
      this.crank = crankAtRest();
      this.enter("ready");
    }
    this.showCrank();
  }

  private turn(dt: number, elapsed: number): void {
    const { crank, pointer } = this;
    if (pointer.down && dragHandle(crank, pointer.dx, pointer.dy, dt)) {
      crank.speed++;
      crank.turns++;
    }
    pointer.dx = pointer.dy = 0;
    if (now() > crank.roll) {
      crank.roll = now() + rollEvery;
      crank.prize = prizeAt(crank.speed + 6 * random());
    }
    crank.speed = slowDown(crank.speed, dt);
    if (now() - crank.sent > reportEvery) void this.report();
    const left = Math.round(iceMixerSeconds - elapsed);
    if (left === this.secondsLeft) return;
    this.secondsLeft = left;
    this.render();
  }

  private async report(): Promise<void> {
    const { turns } = this.crank;
    if (turns === 0) return;
    Object.assign(this.crank, { turns: 0, sent: now() });
    await this.ctx.session.iceCrank(turns).catch(() => {});
  }

  private async finish(): Promise<void> {
    this.enter("complete");
    audioPlayer.play("Sound/FX/raffle");
    await this.report();
    try {
      const { ok, index, line, jil } = await this.ctx.session.iceMixer(Math.max(0, this.crank.prize));
      this.ctx.onChange({ jil });
      this.crank.prize = ok ? index : -1;
      this.enter("prize", line);
    } catch (error) {
      const unknown = isConnectionError(error);
      if (unknown) await this.rereadState();
      this.crank.prize = -1;
      this.enter("prize", unknown ? unansweredText : messageOf(error) || translate("ทำรายการไม่ได้"));
    }
  }

  private showCrank(): void {
    const { x, y, angle, prize } = this.crank;
    this.ring.style.rotate = `${Math.atan2(x, -y)}rad`;
    this.lever.style.rotate = `${angle}deg`;
    showIf(this.state === "cranking" && this.pointer.down, this.hand);
    placeAt(this.hand, moved(at.hand, handReach * x, handReach * y));
    const code = prize < 0 ? undefined : iceMixerPrizes.at(prize);
    showIf(code !== undefined, this.prize);
    if (code) showSource(this.prize, skinImage(`icemixer/prize/${code}`));
  }

  protected draw(layer: Layer): void {
    const { state, message } = this;
    this.closeButton.hidden = state !== "ready";
    if (state === "ready") layer.push(drawSpriteNumber(Math.min(this.jil, mostMoney), "s", ...at.jil));
    if (state === "ready" && !message)
      layer.push(pictureButton(at.spin, "icemixer/button_spin", () => this.spin(), translate("หมุน")));
    if (state === "cranking") layer.push(drawSpriteNumber(this.secondsLeft, "s", ...at.seconds));
    if (state === "cranking" || state === "complete") layer.push(placedImage("icemixer/helpbar", at.help));
    if (state === "complete" || state === "prize")
      layer.push(placedImage("icemixer/icemixercomplete", at.complete));
    if (message || state === "prize")
      layer.push(
        placedImage("icemixer/messagebar", at.messageBar),
        placedText(message, state === "prize" ? at.line : at.refusal, "ng-line wrap small bold"),
      );
  }
}
