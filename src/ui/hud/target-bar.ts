// Who the player looks at: portrait, name, bars, statuses and what can be done; and the ring around them in the world.

import { openPicture } from "../../core/assets/pictures";
import { realClock, type TimerId } from "../../core/clock";
import { clamp } from "../../core/numbers";
import { ownValue } from "../../core/read";
import { Settings } from "../../core/settings";
import { projectToScreen, type ScreenPoint } from "../../world/labels/overlay";
import type { PictureSheet } from "../../world/labels/picture-sheet";
import { TextPicture } from "../../world/labels/text-picture";
import { classNames } from "../kit/class-names";
import { makeButton, makeElement, makeImage, restartClass } from "../kit/elements";
import { actorPortrait, statusIcon } from "../kit/portraits";
import { setAttribute, setVariable, showIf, showSource, showText, showTitle } from "../kit/show";
import { skinImage } from "../kit/skin";
import { hpBar, koBar, setBar, setFullBar } from "./bars";
import type { HudStatus, HudTarget, TargetAction } from "./hud-records";

type Relation = "self" | "ally" | "enemy" | "npc";

const targetNameColours: Readonly<Record<Relation, string>> = {
  self: "#000",
  ally: "rgb(245,217,128)",
  enemy: "rgb(222,102,102)",
  npc: "rgb(71,171,163)",
};

const mostStatuses = 12;
const iconSize = 24;
/** On small screens the distance stays 11 pixels high. */
const smallestScale = 11 / 15;
/** The bar slides away before it is hidden. */
const slideTime = 500;

/** Larger pools have longer bars, in four bands. */
export function targetBarLength(max: number): number {
  if (max > 99999) return 610;
  if (max > 9999) return 366 + Math.ceil(0.00244 * max);
  if (max > 999) return 244 + Math.ceil(0.0122 * max);
  if (max > 99) return 122 + Math.ceil(0.122 * max);
  return 122;
}

export function relationOf(target: HudTarget): Relation {
  if (target.self) return "self";
  if (target.npc) return "npc";
  if (target.player) return target.foe ? "enemy" : "ally";
  return target.ally ? "ally" : "enemy";
}

/** "poison 3" is a name and a level. */
export function readStatus(status: string | HudStatus): HudStatus {
  if (typeof status !== "string") return status;
  const [, name = status, level] = /^(.*?) ?(\d*)$/.exec(status) ?? [];
  return { name, lv: Number(level) || 1 };
}

export class TargetBar {
  readonly root = makeElement("div", classNames.targetBar);
  private readonly portrait = makeImage("", "tportrait");
  private readonly name = makeElement("div", "tname");
  private readonly hp = hpBar();
  private readonly ko = koBar("tko");
  private readonly statuses = makeElement("div", "tstatus");
  private readonly buttons = makeElement("div", "tbtns");
  private readonly rings = {
    enemy: openPicture(skinImage("gamewindow/targetarea/targetenemy")),
    ally: openPicture(skinImage("gamewindow/targetarea/targetally")),
  };
  private target: HudTarget | null = null;
  private relation: Relation = "enemy";
  private portraitKey = "";
  private statusNames = "";
  private buttonKey = "";
  private hiding: TimerId | null = null;
  private readonly spot: ScreenPoint = { x: 0, y: 0, depth: 0 };
  private readonly distance = new TextPicture();

  constructor(private readonly message: (text: string) => void) {
    this.portrait.hidden = true;
    this.root.append(this.portrait, makeElement("div", "tbg"), this.name);
    this.root.append(this.hp.root, this.ko.root, this.statuses, this.buttons);
    this.root.hidden = true;
  }

  set(target: HudTarget | null | undefined): void {
    if (!target) {
      // Numbers that no beat has shown yet would never be seen: above all that nothing is left.
      this.draw();
      if (this.target) this.slideAway();
      return;
    }
    if (!this.target) {
      realClock.clearTimeout(this.hiding);
      this.root.hidden = false;
      this.root.classList.remove("out");
      restartClass(this.root, "in");
    }
    const isNew = target.name !== this.target?.name || target.icon !== this.target.icon;
    this.target = target;
    if (isNew) this.draw();
  }

  /** Brings the numbers of whoever is shown up to date. */
  draw(): void {
    const { target } = this;
    if (!target) return;
    this.relation = relationOf(target);
    this.showPortrait(target);
    showText(this.name, target.name.replaceAll("_", " "));
    setVariable(this.name, "--o", targetNameColours[this.relation]);
    this.name.classList.toggle("own", this.relation === "self");
    this.showBars(target);
    this.showStatuses(target);
    this.showActions(target);
  }

  private slideAway(): void {
    this.target = null;
    this.portraitKey = "";
    this.root.classList.remove("in");
    this.root.classList.add("out");
    realClock.clearTimeout(this.hiding);
    this.hiding = realClock.setTimeout(() => {
      this.root.hidden = true;
    }, slideTime);
  }

  private showPortrait(target: HudTarget): void {
    const key = `${target.icon}|${target.name}`;
    if (key === this.portraitKey) return;
    this.portraitKey = key;
    this.portrait.hidden = true;
    void actorPortrait(target.icon, target.player).then((source) => {
      if (key !== this.portraitKey || !source) return;
      showSource(this.portrait, source);
      this.portrait.hidden = false;
    });
  }

  private showBars({ hp = 0, maxHp = 0, maxKo = 0, ko = maxKo }: HudTarget): void {
    const length = targetBarLength(maxHp);
    setVariable(this.root, "--L", `${length}px`);
    if (maxHp) setBar(this.hp, hp, maxHp, length);
    else setFullBar(this.hp, length);
    const koLength = targetBarLength(maxKo);
    showIf(maxKo > 0, this.ko.root);
    if (maxKo > 0) setBar(this.ko, ko, maxKo, koLength);
    setVariable(this.ko.root, "--x", `${length - koLength - 6}px`);
    setVariable(this.root, "--ko", `${koLength}px`);
  }

  private showStatuses(target: HudTarget): void {
    const shown = (target.statuses ?? []).slice(0, mostStatuses).map(readStatus);
    const names = shown.map((status) => status.name).join("|");
    if (names !== this.statusNames) {
      this.statusNames = names;
      this.statuses.replaceChildren(...shown.map((status) => statusIcon(status.name, iconSize)));
    }
    shown.forEach(({ name, lv = 1, left }, i) => {
      const time = left ? ` / ${Math.ceil(left)} sec` : "";
      showTitle(this.statuses.children[i] as HTMLElement, `${name} ${lv}${time}`);
    });
  }

  private showActions(target: HudTarget): void {
    const actions = target.actions ?? {};
    const labels = Object.keys(actions);
    const key = [this.portraitKey, ...labels].join("|");
    if (key !== this.buttonKey) {
      this.buttonKey = key;
      this.buttons.replaceChildren(...labels.map((label) => this.makeAction(label)));
    }
    labels.forEach((label, i) => {
      const [title, , off] = actions[label] as TargetAction;
      const button = this.buttons.children[i] as HTMLElement;
      showTitle(button, off ? `${title}: ${off}` : title);
      button.classList.toggle("off", Boolean(off));
      setAttribute(button, "aria-disabled", String(Boolean(off)));
    });
  }

  private makeAction(label: string): HTMLButtonElement {
    const button = makeButton(`tbtn b${label}`, label);
    button.addEventListener("click", () => {
      // What the button does may have changed since it was made.
      const action = ownValue(this.target?.actions ?? {}, label);
      if (!action) return;
      const [, run, off] = action;
      if (off) this.message(off);
      else run();
    });
    return button;
  }

  /** Draws the ring and the distance into the overlay. */
  drawArea = (sheet: PictureSheet, width: number, height: number): void => {
    const target = this.target;
    if (!target?.at || Settings.hideAll) return;
    const at = target.at();
    const spot = at && projectToScreen(at, width, height, this.spot);
    if (!spot) return;
    const { x, y, depth } = spot;
    const radius = clamp(height / depth, 32, 128);
    const ring = this.relation === "enemy" ? this.rings.enemy : this.rings.ally;
    sheet.draw(ring, x - radius, y - radius, radius * 2, radius * 2);
    if (typeof target.dist !== "number") return;
    const k = Math.max(height / 1024, smallestScale);
    const size = Math.round(15 * k);
    this.distance.draw(sheet, `${Math.round(target.dist)} m.`, x, y + radius + 6 * k + size / 2, {
      size,
      colour: "#fff",
      outline: { width: 3 * k, colour: "rgba(0,0,0,.7)" },
    });
  };

  dispose(): void {
    realClock.clearTimeout(this.hiding);
  }
}
