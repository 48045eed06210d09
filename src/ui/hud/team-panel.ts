// The list of the party and of the enemies near the player, shown while a mission feeds it.
import { realClock, type TimerId } from "../../core/clock";
import { isTouchUi } from "../../core/device";
import { clamp } from "../../core/numbers";
import { Scope } from "../../core/scope";
import { onSettingsChange, type RosterFolds, Settings, saveSettings } from "../../core/settings";
import { translate } from "../../core/text";
import { raceLabels } from "../../game/rules/characters/races";
import { bodyClasses, classNames } from "../kit/class-names";
import { makeButton, makeElement, restartClass } from "../kit/elements";
import { showIf, showText, showTitle } from "../kit/show";
import type { HudStatus } from "./hud-records";
import "./team-panel.css";
import { FoeRow, foeTitle, MateRow, type NearFoe, type TeamMate } from "./team-rows";

export type { NearFoe, TeamMate } from "./team-rows";

/** What a running mission tells the panel, and what the panel asks of it. */
export interface RosterSource {
  mates(): readonly TeamMate[];
  /** Nearest first. */
  foes(): readonly NearFoe[];
  pick(ref: unknown): void;
  pickFoe(ref: unknown): void;
  inspect(ref: unknown): void;
}

const mostMates = 5;
const holdTime = 600;
const tipTime = 3000;

/** "1:05", or the seconds alone below a minute. */
export function shortDuration(seconds: number): string {
  if (seconds < 60) return translate("{n} วิ", { n: Math.ceil(seconds) });
  return `${Math.floor(seconds / 60)}:${String(Math.floor(seconds % 60)).padStart(2, "0")}`;
}

const statusLine = ({ name, lv, left }: HudStatus): string =>
  `${name} ${lv || 1}${left ? ` (${shortDuration(left)})` : ""}`;

const foldMark = (open: boolean): string => (open ? "▾ " : "▸ ");

const round = (value: number | null | undefined): number => Math.round(value ?? 0);

function mateTip(mate: TeamMate): string[] {
  const lines = [`${mate.name} -- ${raceLabels[mate.race] ?? mate.race} lv.${mate.lv}`];
  if (mate.mhp > 0) lines.push(`HP ${Math.max(0, round(mate.hp))}/${round(mate.mhp)}`);
  if (mate.mmp) lines.push(`MP ${round(mate.mp)}/${round(mate.mmp)} · SP ${round(mate.sp)}`);
  if (mate.mko) lines.push(`KO ${round(mate.ko)}/${round(mate.mko)}`);
  return [...lines, ...mate.statuses.map(statusLine)];
}

function foeTip(foe: NearFoe): string[] {
  const lines = [foeTitle(foe)];
  if (foe.mhp > 0) lines.push(`HP ${Math.max(0, round(foe.hp))}/${round(foe.mhp)}`);
  return [...lines, ...foe.statuses.map(statusLine)];
}

/** Which lists are open on this kind of screen. */
function rosterFolds(): RosterFolds {
  const touch = isTouchUi();
  const layout = touch ? "touch" : "desk";
  Settings.rosterOpen[layout] ??= { team: true, foes: !touch };
  return Settings.rosterOpen[layout];
}

export class TeamPanel {
  readonly root = makeElement("div", classNames.roster);
  private readonly teamHead = makeButton("rhead");
  private readonly team = makeElement("div", "rteam");
  private readonly foeHead = makeButton("rhead foe");
  private readonly foes = makeElement("div", "rfoes");
  private readonly pager = makeElement("div", "rpager");
  private readonly pageText = makeElement("span");
  private readonly tip = makeElement("div", "rtip");
  private readonly rows = new Map<string, MateRow | FoeRow>();
  private readonly scope = new Scope();
  private source: RosterSource | null = null;
  private page = 0;
  private holdTimer: TimerId | null = null;
  private tipTimer: TimerId | null = null;
  private tipHeld = false;
  private tipFor: HTMLElement | null = null;
  private tipLines: () => string[] = () => [];
  private pressed: HTMLElement | null = null;

  constructor(container: HTMLElement) {
    this.teamHead.addEventListener("click", () => this.fold("team"));
    this.foeHead.addEventListener("click", () => this.fold("foes"));
    const back = makeButton("rpg", "‹");
    const on = makeButton("rpg", "›");
    back.addEventListener("click", () => this.turn(-1));
    on.addEventListener("click", () => this.turn(1));
    this.pager.append(back, this.pageText, on);
    this.root.append(this.teamHead, this.team, this.foeHead, this.foes, this.pager, this.tip);
    this.root.hidden = true;
    this.tip.hidden = true;
    container.append(this.root);
    this.scope.add(() => this.root.remove());
    this.scope.add(onSettingsChange(() => this.refresh()));
    this.scope.add(() => {
      realClock.clearTimeout(this.holdTimer);
      realClock.clearTimeout(this.tipTimer);
    });
  }

  /** Shows what a mission tells; without a source the panel is away. */
  feed(source: RosterSource | null): void {
    this.source = source;
    for (const row of this.rows.values()) row.root.remove();
    this.rows.clear();
    this.page = 0;
    this.hideTip();
    this.root.hidden = !source;
    document.body.classList.toggle(bodyClasses.hasRoster, Boolean(source));
    restartClass(this.root, "in");
    this.refresh();
  }

  reset(): void {
    this.refresh();
  }

  fold(which: keyof RosterFolds): void {
    const folds = rosterFolds();
    folds[which] = !folds[which];
    // A phone has room for one of the two.
    if (isTouchUi() && folds[which]) folds[which === "team" ? "foes" : "team"] = false;
    saveSettings();
  }

  private turn(step: number): void {
    this.page += step;
    this.refresh();
  }

  refresh(): void {
    const { source } = this;
    if (!source || this.root.hidden || Settings.hideAll) return;
    const folds = rosterFolds();
    const mates = source.mates().slice(0, mostMates);
    const foes = source.foes();
    showIf(mates.length > 0, this.teamHead);
    showText(this.teamHead, foldMark(folds.team) + translate("ทีม {n}", { n: mates.length }));
    showTitle(this.teamHead, folds.team ? translate("ย่อรายชื่อทีม") : translate("แสดงรายชื่อทีม"));
    showIf(foes.length > 0 || folds.foes, this.foeHead);
    showText(this.foeHead, foldMark(folds.foes) + translate("ศัตรูใกล้ {n}", { n: foes.length }));
    showTitle(
      this.foeHead,
      folds.foes ? translate("ย่อรายชื่อศัตรูใกล้") : translate("แสดงศัตรูที่อยู่บนจอ (คลิกเพื่อเล็งเป้า)"),
    );

    const perPage = isTouchUi() ? 3 : 6;
    const pages = Math.max(1, Math.ceil(foes.length / perPage));
    this.page = clamp(this.page, 0, pages - 1);
    showIf(folds.team, this.team);
    showIf(folds.foes, this.foes);
    showIf(folds.foes && pages > 1, this.pager);
    showText(this.pageText, `${this.page + 1}/${pages}`);

    const used = new Set<string>();
    if (folds.team) {
      mates.forEach((mate, i) => {
        used.add(this.mateRow(mate, i));
      });
    }
    if (folds.foes) {
      foes.slice(this.page * perPage, (this.page + 1) * perPage).forEach((foe, i) => {
        used.add(this.foeRow(foe, i));
      });
    }
    for (const [key, row] of this.rows) {
      if (used.has(key)) continue;
      row.root.remove();
      this.rows.delete(key);
    }
    // A row that goes under the pointer sends no word of it.
    if (this.tipFor && !this.tipFor.isConnected) this.hideTip();
    // One that a finger has asked for is being read, whoever comes to its row.
    else if (this.tipFor && !this.tipHeld) showText(this.tip, this.tipLines().join("\n"));
  }

  private mateRow(mate: TeamMate, index: number): string {
    const key = `m${mate.key}`;
    let row = this.rows.get(key) as MateRow | undefined;
    if (!row) {
      const made = new MateRow(mate);
      made.face.addEventListener("click", () => this.source?.pick(made.mate.ref));
      made.gear.addEventListener("click", (event) => {
        event.stopPropagation();
        this.source?.inspect(made.mate.ref);
      });
      this.press(made.face, () => mateTip(made.mate));
      this.rows.set(key, made);
      row = made;
    }
    placeAt(this.team, row.root, index);
    row.show(mate);
    return key;
  }

  /**
   * Rows stay in their places and show whoever has come there. In a crowd the nearest change all the time, but are mostly
   * of the same few kinds.
   */
  private foeRow(foe: NearFoe, index: number): string {
    const key = `f${index}`;
    let row = this.rows.get(key) as FoeRow | undefined;
    if (!row) {
      const made = new FoeRow(foe);
      made.root.addEventListener("click", () => this.source?.pickFoe(made.foe.ref));
      this.press(made.root, () => foeTip(made.foe));
      this.rows.set(key, made);
      row = made;
    }
    placeAt(this.foes, row.root, index);
    // Whoever is pressed stays until the click, which means him.
    if (this.pressed !== row.root || row.foe.key === foe.key) row.show(foe);
    return key;
  }

  /** Shows more while the pointer rests on a row, or after a finger has held it for a moment. */
  private press(element: HTMLElement, lines: () => string[]): void {
    const letGo = (): void => {
      this.pressed = null;
      realClock.clearTimeout(this.holdTimer);
    };
    element.addEventListener("pointerenter", (event) => {
      if (event.pointerType !== "touch") this.showTip(element, lines);
    });
    element.addEventListener("pointerleave", () => {
      letGo();
      if (!this.tipHeld) this.hideTip();
    });
    element.addEventListener("pointerup", letGo);
    element.addEventListener("pointercancel", letGo);
    element.addEventListener("pointerdown", (event) => {
      letGo();
      this.pressed = element;
      if (event.pointerType !== "touch") return;
      this.holdTimer = realClock.setTimeout(() => {
        this.showTip(element, lines);
        this.tipHeld = true;
        this.tipTimer = realClock.setTimeout(() => this.hideTip(), tipTime);
      }, holdTime);
    });
  }

  private showTip(element: HTMLElement, lines: () => string[]): void {
    this.hideTip();
    this.tipLines = lines;
    showText(this.tip, lines().join("\n"));
    const panel = this.root.getBoundingClientRect();
    const row = element.getBoundingClientRect();
    // The panel is drawn scaled; its parts are placed in its own pixels.
    const scale = panel.width / this.root.offsetWidth || 1;
    this.tip.style.left = `${(row.right - panel.left) / scale + 6}px`;
    this.tip.style.top = `${(row.top - panel.top) / scale}px`;
    this.tip.hidden = false;
    this.tipFor = element;
  }

  private hideTip(): void {
    realClock.clearTimeout(this.tipTimer);
    this.tipHeld = false;
    this.tipFor = null;
    this.tip.hidden = true;
  }

  dispose(): void {
    this.scope.dispose();
  }
}

function placeAt(list: HTMLElement, element: HTMLElement, index: number): void {
  if (list.children[index] !== element) list.insertBefore(element, list.children[index] ?? null);
}
