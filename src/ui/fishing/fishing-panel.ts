// What the page shows of fishing: the prompt, the panel with its bars, the reel button and the catch.
import { realClock, type TimerId } from "../../core/clock";
import { onDeviceChange } from "../../core/device";
import { keyHint } from "../../core/input-names";
import type { Scope } from "../../core/scope";
import { type TextKey, translate } from "../../core/text";
import type { FishFight } from "../../game/rules/games/fish-fight";
import { itemIconUrl } from "../../game/rules/items/items";
import { bodyClasses } from "../kit/class-names";
import { makeButton, makeElement, makeImage, restartClass } from "../kit/elements";
import { showIf, showSource, showText } from "../kit/show";
import "./fishing-panel.css";

type PanelMode = "wait" | "bite" | "fight";

const fishRarityNames: readonly TextKey[] = ["ธรรมดา", "ไม่ธรรมดา", "หายาก", "ตำนาน", "ตำนาน!"];
const dangerFrom = 850;
const toastMs = 3000;
/** Its outline stands for any fish that is still under water. */
const anyFish = "d_fsh1";

function box(className: string, ...children: HTMLElement[]): HTMLElement {
  const element = makeElement("div", className);
  element.append(...children);
  return element;
}

/** The track shows a tension of 0 to 1000. */
const onTrack = (tension: number): string => `${tension / 10}%`;

function adviceFor({ strain, surge, T, lo, hi }: FishFight): TextKey {
  if (strain > 0) return "สายตึงเกินไป! ปล่อยปุ่ม!";
  if (surge > 0) return "ปลากำลังดิ้น! ปล่อยปุ่มก่อน";
  if (T < lo) return "หมุนรอกให้เข็มเข้าช่องสีเขียว";
  return T > hi ? "ตึงไปแล้ว ผ่อนลงหน่อย" : "ดีมาก! รักษาเข็มไว้ในช่องสีเขียว";
}

export class FishingPanel {
  readonly reel = makeButton("fishreel");
  private readonly reelText = makeElement("span");
  private readonly prompt = makeButton("fishprompt");
  private readonly icon = makeImage(itemIconUrl("f_rod1"));
  private readonly message = box("fp-msg");
  private readonly fill = box("fp-fill");
  private readonly zone = box("fp-zone");
  private readonly needle = box("fp-needle");
  private readonly tension = box(
    "fp-tension",
    box("fp-track", this.fill, this.zone, box("fp-danger"), this.needle),
    box("fp-orn"),
  );
  private readonly strength = box("fp-sfill");
  private readonly left = box("fp-left");
  private readonly panel = box("fishpanel");
  private readonly toast = box("fishtoast");
  private toastTimer: TimerId | null = null;

  constructor(scope: Scope, on: { press(): void; cancel(): void }) {
    const cancel = makeButton("fp-cancel", translate("เลิกตก"));
    const label = makeElement("span", "fp-label", translate("แรงปลา"));
    this.panel.append(
      box("fp-head", box("fp-ic", this.icon), this.message),
      box("fp-bars", this.tension, box("fp-row", label, box("fp-strength", this.strength))),
      box("fp-foot", this.left, cancel),
    );
    this.reel.append(this.reelText);
    const onClick = (button: HTMLElement, fn: () => void): void =>
      scope.listen(button, "click", (event: Event) => {
        event.stopPropagation();
        fn();
      });
    onClick(this.prompt, on.press);
    onClick(cancel, on.cancel);

    const elements = [this.prompt, this.panel, this.reel, this.toast];
    scope.add(onDeviceChange(() => this.offer(this.isOffered)));
    showIf(false, ...elements);
    document.body.append(...elements);
    scope.add(() => {
      this.hide();
      realClock.clearTimeout(this.toastTimer);
      for (const element of elements) element.remove();
    });
  }

  get isOffered(): boolean {
    return !this.prompt.hidden;
  }

  offer(shown: boolean): void {
    if (shown) showText(this.prompt, translate("{key}ตกปลา", { key: keyHint("talk") }));
    showIf(shown, this.prompt);
  }

  say(text: TextKey): void {
    showText(this.message, translate(text));
  }

  showWait(rod: string, left: number | null): void {
    this.showIcon(rod, false);
    this.say("รอปลากินเบ็ด…");
    if (left !== null) showText(this.left, translate("ตกได้อีก {n} ตัววันนี้", { n: left }));
    this.showPanel("wait");
  }

  showBite(): void {
    showText(this.reelText, translate("{key}ดึง!", { key: keyHint("talk") }));
    this.say("ปลากินเบ็ดแล้ว! ดึงเลย!");
    this.showPanel("bite");
  }

  showPull(): void {
    showText(this.reelText, translate("กดค้างเพื่อหมุนรอก"));
  }

  /** The first words stay until the fight's first step. */
  showFight(sim: FishFight, isBig: boolean): void {
    this.zone.style.left = onTrack(sim.lo);
    this.zone.style.width = onTrack(sim.hi - sim.lo);
    this.showIcon(anyFish, true);
    this.showPanel("fight");
    this.drawBars(sim);
    this.say(isBig ? "ปลาตัวใหญ่ติดเบ็ด!! กดค้างเพื่อหมุนรอก" : "ปลาติดเบ็ดแล้ว! กดค้างเพื่อหมุนรอก");
  }

  showHold(held: boolean): void {
    this.reel.classList.toggle("held", held);
  }

  drawBars(sim: FishFight): void {
    this.needle.style.left = this.fill.style.width = onTrack(sim.T);
    this.tension.classList.toggle("danger", sim.T >= dangerFrom);
    this.tension.classList.toggle("strain", sim.strain > 0);
    this.strength.style.width = `${(100 * sim.S) / Math.max(1, sim.stamina)}%`;
    this.panel.classList.toggle("surge", sim.surge > 0);
    this.say(adviceFor(sim));
  }

  hideReel(): void {
    showIf(false, this.reel);
  }

  hide(): void {
    this.showPanel(null);
  }

  showCatch(code: string, name: string, tier: number): void {
    const rank = Math.min(fishRarityNames.length - 1, tier);
    const rarity: TextKey | undefined = fishRarityNames[rank];
    this.toast.replaceChildren(
      box("ft-ic", makeImage(itemIconUrl(code))),
      makeElement("div", "ft-name", name),
      makeElement("div", "ft-rare", rarity ? translate(rarity) : ""),
    );
    this.toast.className = "fishtoast";
    showIf(true, this.toast);
    restartClass(this.toast, `r${rank}`);
    realClock.clearTimeout(this.toastTimer);
    this.toastTimer = realClock.setTimeout(() => showIf(false, this.toast), toastMs);
  }

  private showIcon(code: string, isMystery: boolean): void {
    showSource(this.icon, itemIconUrl(code));
    this.icon.classList.toggle("mystery", isMystery);
  }

  private showPanel(mode: PanelMode | null): void {
    showIf(mode !== null, this.panel);
    showIf(mode === "bite" || mode === "fight", this.reel);
    this.panel.classList.toggle("fighting", mode === "fight");
    this.panel.classList.remove("surge");
    this.reel.classList.toggle("pulse", mode === "bite");
    this.showHold(false);
    document.body.classList.toggle(bodyClasses.fishing, mode !== null);
  }
}
