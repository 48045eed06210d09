// The player's own state: portrait, name, vitals, charge gems, buffs, experience.

import { clamp } from "../../core/numbers";
import { translate } from "../../core/text";
import { raceWord } from "../../game/rules/characters/races";
import { classNames } from "../kit/class-names";
import { makeButton, makeElement, makeImage } from "../kit/elements";
import { statusIcon } from "../kit/portraits";
import { setVariable, showIf, showSource, showText, showTitle } from "../kit/show";
import { skinImage } from "../kit/skin";
import { koBar, setBar } from "./bars";
import type { HudBuff, HudHooks, HudVitals } from "./hud-records";

const gemCount = 6;
const mostBuffs = 12;
const koLength = 116;

/** To half a percent, which is a pixel: a pool that fills by itself grows a little in every frame. */
const percent = (value: number, max: number): string =>
  `${max > 0 ? Math.round(200 * clamp(value / max, 0, 1)) / 2 : 0}%`;

/** "EXP 12.3%", cut, not rounded, so that 100 % means the level is full. */
export function expText(exp: number, next: number): string {
  if (!(next > 0)) return "EXP MAX";
  return `EXP ${(Math.floor(clamp(exp / next, 0, 1) * 1000) / 10).toFixed(1)}%`;
}

export class CharacterBar {
  readonly root = makeElement("div", classNames.charBar);
  vitals: HudVitals | null = null;
  race = "";
  private readonly portrait = makeImage("", classNames.portrait);
  private readonly name = makeElement("div", "cname");
  private readonly fills = {
    hp: makeElement("div", "fill hp"),
    mp: makeElement("div", "fill mp"),
    sp: makeElement("div", "fill sp"),
  };
  private readonly texts = {
    hp: makeElement("div", "vt hpt"),
    mp: makeElement("div", "vt mpt"),
    sp: makeElement("div", "vt spt"),
  };
  private readonly gems: HTMLImageElement[] = [];
  private readonly ko = koBar("cko");
  private readonly buffs = makeElement("div", "buffs");
  private readonly exp = makeElement("div", "cexp");
  private charge = 0;
  private buffNames = "";

  constructor(hooks: HudHooks) {
    for (let i = 1; i <= gemCount; i++) {
      const gem = makeImage(skinImage(`gamewindow/characterbar/gem${i}`), `gem g${i}`);
      gem.hidden = true;
      this.gems.push(gem);
    }
    const button = makeButton("pbtn");
    button.title = translate("เลือกตัวเอง");
    button.addEventListener("click", () => hooks.onPortrait?.());
    this.ko.root.hidden = true;
    this.root.append(makeElement("div", "ring"), ...this.gems, this.portrait, button, this.name);
    this.root.append(makeElement("div", "box"), this.fills.hp, this.fills.mp, this.fills.sp);
    this.root.append(makeImage(skinImage("gamewindow/characterbar/top"), "labels"));
    this.root.append(this.texts.hp, this.texts.mp, this.texts.sp, this.ko.root, this.buffs, this.exp);
  }

  setCharacter(character: { readonly name: string; readonly race: string }): void {
    showText(this.name, character.name);
    showSource(this.portrait, skinImage(`avatar/avatar_${raceWord(character.race)}`));
    this.race = character.race;
  }

  /** Lights the first gems. */
  setCharge(count: number): void {
    if (count === this.charge) return;
    this.charge = count;
    this.gems.forEach((gem, i) => {
      showIf(i < count, gem);
    });
  }

  setVitals(vitals: HudVitals): void {
    this.vitals = vitals;
  }

  drawVitals(): void {
    if (!this.vitals) return;
    const { hp, maxHp, mp = 0, maxMp = 0, sp = 0, maxSp = 0, ko = null, maxKo = 0 } = this.vitals;
    setVariable(this.fills.hp, "--p", percent(hp, maxHp));
    setVariable(this.fills.mp, "--p", percent(mp, maxMp));
    setVariable(this.fills.sp, "--p", percent(sp, maxSp));
    showText(this.texts.hp, `${Math.round(hp)}/${Math.round(maxHp)}`);
    showText(this.texts.mp, String(Math.round(mp)));
    showText(this.texts.sp, String(Math.round(sp)));
    const measured = ko !== null && maxKo > 0;
    showIf(measured, this.ko.root);
    if (measured) setBar(this.ko, ko, maxKo, koLength);
  }

  setExp(exp: number, next: number): void {
    showText(this.exp, expText(exp, next));
  }

  setBuffs(buffs: readonly HudBuff[]): void {
    const shown = buffs.slice(0, mostBuffs);
    const names = shown.map((buff) => buff.name).join("|");
    if (names !== this.buffNames) {
      this.buffNames = names;
      this.buffs.replaceChildren(...shown.map((buff) => statusIcon(buff.name)));
    }
    shown.forEach((buff, i) => {
      const shield = typeof buff.shield === "number" ? ` (${buff.shield})` : "";
      const title = `${buff.name} ${buff.lv ?? 1} / ${Math.ceil(buff.left ?? 0)} sec${shield}`;
      showTitle(this.buffs.children[i] as HTMLElement, title);
    });
  }
}
