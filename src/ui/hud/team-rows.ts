// The rows of the team panel: a party member on the team bar's art, an enemy as one slim line.

import { pageClock } from "../../core/clock";
import { clamp } from "../../core/numbers";
import { Settings } from "../../core/settings";
import { translate } from "../../core/text";
import { raceWord } from "../../game/rules/characters/races";
import { makeButton, makeElement, makeImage } from "../kit/elements";
import { actorPortrait, statusIcon } from "../kit/portraits";
import { setVariable, showIf, showSource, showText, showTitle } from "../kit/show";
import { skinImage } from "../kit/skin";
import type { HudStatus } from "./hud-records";

export interface TeamMate {
  /** Unique among everybody on the panel. */
  readonly key: string | number;
  readonly name: string;
  readonly lv: number;
  readonly race: string;
  /** 100 to 599. */
  readonly skin: number;
  /** None while the member's vitals aren't known. */
  readonly hp?: number | null;
  readonly mhp: number;
  readonly mp?: number;
  readonly mmp?: number;
  readonly sp?: number;
  readonly ko?: number;
  readonly mko?: number;
  readonly dead?: boolean;
  readonly statuses: readonly HudStatus[];
  /** Handed back when the row is pressed. */
  readonly ref: unknown;
}

export interface NearFoe {
  readonly key: string | number;
  readonly name: string;
  readonly lv?: number | null;
  /** A race code for players, else the name that the portrait is listed under. */
  readonly icon: string;
  readonly player?: boolean;
  readonly hp: number;
  readonly mhp: number;
  readonly locked?: boolean;
  readonly statuses: readonly HudStatus[];
  readonly ref: unknown;
}

const hpLength = 92;
const koLength = 88;
const flashTime = 500;
const mateStatuses = 4;
const foeStatuses = 3;
const iconSize = 16;

const barWidth = (length: number, value: number, max: number): string =>
  `${max > 0 ? Math.floor((length * clamp(value, 0, max)) / max) : 0}px`;

/** Small status icons, with the number of those that found no room. */
class StatusRow {
  readonly root = makeElement("div", "tmst");
  private shownKey = "";

  show(list: readonly HudStatus[], most: number): void {
    const shown = list.slice(0, most);
    const key = `${list.length}|${shown.map((status) => status.name).join("|")}`;
    if (key !== this.shownKey) {
      this.shownKey = key;
      this.root.replaceChildren(...shown.map((status) => statusIcon(status.name, iconSize)));
      if (list.length > most) this.root.append(makeElement("span", "tmmore", `+${list.length - most}`));
    }
    shown.forEach(({ name, lv, left }, i) => {
      const time = left ? translate(" / {n} วิ", { n: Math.ceil(left) }) : "";
      showTitle(this.root.children[i] as HTMLElement, `${name} ${lv || 1}${time}`);
    });
  }
}

export class MateRow {
  readonly root = makeElement("div", "tmrow");
  readonly face = makeButton("tmbtn");
  readonly gear = makeButton("tmgear", translate("ดู"));
  private readonly picture = makeImage("", "tmface");
  private readonly flash = makeImage(skinImage("gamewindow/teambar/teambar_hit"), "tmhit");
  private readonly hp = makeElement("div", "tmhp");
  private readonly ko = makeElement("div", "tmko");
  private readonly name = makeElement("div", "tmname");
  private readonly hpText = makeElement("div", "tmhpt");
  private readonly statuses = new StatusRow();
  private lastHp: number | null = null;
  private flashUntil = Number.NEGATIVE_INFINITY;

  constructor(public mate: TeamMate) {
    for (const type of ["error", "load"])
      this.picture.addEventListener(type, () => {
        this.picture.hidden = type === "error";
      });
    this.flash.hidden = true;
    this.root.append(this.picture, this.flash, makeImage(skinImage("gamewindow/teambar/teambar_bg"), "tmbg"));
    this.root.append(this.hp, makeImage(skinImage("gamewindow/teambar/teambar_top"), "tmtop"), this.ko);
    this.root.append(this.name, this.hpText, this.statuses.root, this.face, this.gear);
  }

  show(mate: TeamMate): void {
    this.mate = mate;
    const tone = Math.max(1, Math.floor(mate.skin / 100) || 1);
    const face = skinImage(`heroicons/${raceWord(mate.race)}${tone}`);
    if (this.picture.getAttribute("src") !== face) {
      this.picture.hidden = false;
      showSource(this.picture, face);
    }
    const { hp = null, mhp, ko = 0, mko = 0 } = mate;
    if (hp !== null && this.lastHp !== null && hp < this.lastHp)
      this.flashUntil = pageClock.now() + flashTime;
    this.lastHp = hp;
    showIf(pageClock.now() < this.flashUntil, this.flash);
    const dead = Boolean(mate.dead) || (hp !== null && hp <= 0);
    setVariable(this.hp, "--w", barWidth(hpLength, dead ? 0 : (hp ?? 0), mhp));
    setVariable(this.ko, "--w", barWidth(koLength, dead ? 0 : ko, mko));
    showIf(mko > 0, this.ko);
    showText(this.name, mate.name);
    const life = mhp > 0 ? `${Math.max(0, Math.round(hp ?? 0))}/${Math.round(mhp)}` : "?";
    showText(this.hpText, dead ? "dead" : life);
    this.root.classList.toggle("dead", dead);
    this.statuses.show(Settings.teamBuffs ? mate.statuses : [], mateStatuses);
    showTitle(this.face, translate("{name} lv.{lv} -- คลิกเพื่อเล็งเป้า", { name: mate.name, lv: mate.lv }));
  }
}

export const foeTitle = (foe: NearFoe): string => `${foe.name} lv.${foe.lv ?? "?"}`;

export class FoeRow {
  readonly root = makeButton("tfrow");
  private readonly picture = makeImage("", "tfface");
  private readonly name = makeElement("span", "tfname");
  private readonly hp = makeElement("span", "tfhp");
  private readonly statuses = new StatusRow();
  private icon = "";

  constructor(public foe: NearFoe) {
    const bar = makeElement("span", "tfbar");
    bar.append(this.hp);
    this.picture.hidden = true;
    this.root.append(this.picture, this.name, bar, this.statuses.root);
  }

  show(foe: NearFoe): void {
    this.foe = foe;
    if (foe.icon !== this.icon) {
      this.icon = foe.icon;
      void actorPortrait(foe.icon, foe.player).then((source) => {
        if (foe.icon !== this.icon) return;
        if (source) showSource(this.picture, source);
        showIf(source !== null, this.picture);
      });
    }
    showText(this.name, foeTitle(foe));
    setVariable(this.hp, "--p", `${foe.mhp > 0 ? clamp(foe.hp / foe.mhp, 0, 1) * 100 : 0}%`);
    this.root.classList.toggle("on", Boolean(foe.locked));
    this.statuses.show(foe.statuses, foeStatuses);
  }
}
