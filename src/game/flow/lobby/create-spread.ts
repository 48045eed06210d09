// The part of the creation form that spreads the stats of a new character: rows, radar, suggested builds.
import { translate } from "../../../core/text";
import { makeButton, makeElement } from "../../../ui/kit/elements";
import { showText, showTitle } from "../../../ui/kit/show";
import { runSpeedAndWeight, StatKeys, StatLabels } from "../../rules/characters/characters";
import { type RaceCode, raceRow } from "../../rules/characters/races";
import {
  canStepStat,
  raceCreationRule,
  raceStartStats,
  SuggestedBuilds,
  statMoves,
  validStatSpread,
} from "../../rules/characters/start-stats";
import { StatMarks, statHelp } from "../../rules/characters/stat-help";
import { pageBox } from "../page/page-elements";
import { createPointsText, spreadRefusal } from "./create-rules";
import { makeRadar } from "./radar";

// In the units of the form's panel.
const firstRow = 152;
const rowHeight = 34;

export interface SpreadForm {
  /** In the order of the stat keys. */
  readonly stats: readonly number[];
  /** Goes back to the start values of a race. */
  reset(race: RaceCode): void;
  draw(): void;
  /** Why the spread can't be used yet, or null. */
  refusal(): string | null;
}

const sameNumbers = (a: readonly number[], b: readonly number[]): boolean =>
  a.length === b.length && a.every((value, i) => value === b[i]);

const signed = (value: number): string => (value > 0 ? `+${value}` : String(value));

/** How the run of a race without any gear feels, as the creation screen shows it. */
export function speedAndWeight(race: RaceCode, agi: number): { speed: string; weight: string } {
  const { run, weight } = runSpeedAndWeight(raceRow(race).name, agi, [], [], 0);
  // One decimal, cut off. The small share makes up for tenths that binary numbers miss by a hair.
  return { speed: (Math.floor(run * 10 + 1e-6) / 10).toFixed(1), weight: String(weight) };
}

/** Tells whenever the player has changed something. */
export function makeSpreadForm(onChange: () => void): SpreadForm {
  let race: RaceCode = "wlf";
  let stats: number[] = raceStartStats(race);
  const radar = makeRadar(document.querySelector<SVGElement>("#cr-radar") ?? missingRadar());

  const rows = StatKeys.map((key, i) => {
    const stat = StatLabels[key];
    const row = makeElement("div", "cr-row");
    row.style.setProperty("--y", String(firstRow + rowHeight * i));
    const less = makeButton("cr-less", "−");
    const more = makeButton("cr-more", "+");
    less.title = translate("ลด {stat} 1 แต้ม", { stat });
    more.title = translate("เพิ่ม {stat} 1 แต้ม", { stat });
    const value = makeElement("b", "cr-stat");
    const name = makeElement("span", "cr-name");
    name.append(makeElement("b", null, StatMarks[key]), makeElement("small", null, stat));
    for (const [button, step] of [
      [less, -1],
      [more, 1],
    ] as const) {
      button.setAttribute("aria-label", button.title);
      button.addEventListener("click", () => {
        if (!canStepStat(race, stats, i, step)) return;
        stats[i] = (stats[i] ?? 0) + step;
        draw();
        onChange();
      });
    }
    row.append(name, less, value, more);
    return { key, row, less, more, value };
  });
  pageBox("rolled").replaceChildren(...rows.map(({ row }) => row));
  pageBox("cr-speed").dataset["name"] = translate("ความเร็ว");
  pageBox("cr-weight").dataset["name"] = translate("น้ำหนัก");

  let builds: { button: HTMLElement; stats: readonly number[] }[] = [];

  function suggestBuilds(): void {
    const start = raceStartStats(race);
    const fitting = SuggestedBuilds[race].filter(([, build]) => validStatSpread(race, build));
    builds = ([[translate("สมดุล"), start], ...fitting] as const).map(([label, build], n) => {
      const diff = StatKeys.map((key, i) => ({ key, by: (build[i] ?? 0) - (start[i] ?? 0) }))
        .filter(({ by }) => by !== 0)
        .map(({ key, by }) => `${StatLabels[key]} ${signed(by)}`)
        .join(", ");
      const button = makeButton("cr-build", label);
      button.title = n === 0 ? translate("ค่าเริ่มต้นของเผ่า") : translate("แนะนำ: {diff}", { diff });
      button.addEventListener("click", () => {
        stats = [...build];
        draw();
        onChange();
      });
      return { button, stats: build };
    });
    pageBox("cr-builds").replaceChildren(...builds.map(({ button }) => button));
  }

  function draw(): void {
    const rule = raceCreationRule(race);
    rows.forEach(({ key, less, more, value }, i) => {
      const now = stats[i] ?? 0;
      const start = rule.start[i] ?? 0;
      showText(value, String(now));
      value.className = `cr-stat${now > start ? " up" : now < start ? " down" : ""}`;
      showTitle(
        value,
        translate("{stat}: {des} (เผ่านี้เริ่มที่ {start})", { stat: StatLabels[key], des: statHelp(key), start }),
      );
      less.disabled = !canStepStat(race, stats, i, -1);
      more.disabled = !canStepStat(race, stats, i, 1);
    });
    radar.draw(stats, rule.start);
    const { speed, weight } = speedAndWeight(race, stats[StatKeys.indexOf("agi")] ?? 0);
    showText(pageBox("cr-speed"), speed);
    showText(pageBox("cr-weight"), weight);
    for (const { button, stats: build } of builds) {
      const on = sameNumbers(build, stats);
      button.classList.toggle("on", on);
      button.setAttribute("aria-pressed", String(on));
    }
    const { up, down } = statMoves(race, stats);
    const line = pageBox("cr-points");
    line.classList.toggle("warn", !validStatSpread(race, stats));
    showText(line, createPointsText(rule, up, down));
  }

  return {
    get stats() {
      return stats;
    },
    reset(next) {
      race = next;
      stats = raceStartStats(race);
      suggestBuilds();
      draw();
    },
    draw,
    refusal() {
      if (validStatSpread(race, stats)) return null;
      const { up, down } = statMoves(race, stats);
      return spreadRefusal(raceCreationRule(race), up, down);
    },
  };
}

function missingRadar(): never {
  throw new Error("The page has no radar");
}
