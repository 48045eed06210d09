// The character's numbers: eight stats with their chart and their free points, speed, load and exp.
import { translate } from "../../../../core/text";
import {
  canRaiseStat,
  freeStatPoints,
  StatKeys,
  type Stats,
} from "../../../../game/rules/characters/characters";
import { expForLevel } from "../../../../game/rules/characters/levels";
import { characterSheet } from "../../../../game/rules/characters/sheet";
import { StatMarks, statHelp } from "../../../../game/rules/characters/stat-help";
import { makeElement, makeImage, makeSvgElement } from "../../../kit/elements";
import { skinImage } from "../../../kit/skin";
import { sheetLayout as at, radarPoint } from "../geometry";
import type { Panel, View } from "../panel";
import { bareButton, hot, label, place, pointsBadge } from "../widgets";

const usualStat = 10;

export function drawSheet(panel: Panel, view: View): void {
  const { game, session } = panel.ctx;
  const { body, ch, data } = view;
  const { stats, run, weight } = characterSheet(ch, session.stats, data.items, game.bag);
  StatKeys.forEach((key, i) => {
    const base = session.stats?.[key] ?? usualStat;
    const more = stats[key] - base;
    const row = label(body, at.statValue(i), base, "stat");
    if (more !== 0)
      row.append(
        makeElement("small", more > 0 ? "plus" : "minus", `${more > 0 ? "+" : "-"} ${Math.abs(more)}`),
      );
  });
  drawStatPoints(panel, view);
  place(body, makeElement("div"), at.radar).append(radarChart(stats));
  // Speeds are whole hundredths, which binary numbers miss by a hair.
  label(body, at.speed, Math.floor(run * 10 + 1e-6) / 10, "right");
  label(body, at.weight, Math.floor(weight), "right");
  label(body, at.exp, `${ch.exp}/${expForLevel(ch.level || 1)}`);
}

function drawStatPoints({ ctx, tips }: Panel, { body, ch: { level, bonus } }: View): void {
  const left = freeStatPoints(level, bonus);
  if (left > 0) {
    pointsBadge(body, at.points, "gamewindow/itemmenu/bonusbar", left);
    hot(body, at.points, null, translate("แจกแต้มสเตตัส (เหลือ {left} แต้ม)", { left }), () => ctx.onStatUp(-1));
  }
  StatKeys.forEach((key, i) => {
    const stat = StatMarks[key];
    const can = canRaiseStat(level, bonus, i);
    const spent = bonus[i] ?? 0;
    const button = bareButton(body, at.statButton(i), can ? "statup can" : "statup", stat);
    if (can) {
      button.append(makeImage(skinImage("icons/stat_upgrade")));
      button.addEventListener("click", () => {
        tips.hide();
        ctx.onStatUp(i);
      });
    }
    tips.attach(button, () => [
      stat,
      statHelp(key),
      spent > 0 ? translate("แต้มที่ใช้ไป: {n}", { n: spent }) : "",
      can ? translate("คลิกเพื่อวางแผนเพิ่ม {stat} (เหลือ {left} แต้ม ยังไม่เสียจนกว่าจะยืนยัน)", { stat, left }) : "",
      !can && left > 0 ? translate("ใส่ได้ไม่เกินเลเวล ({lv}) แต้มต่อสเตตัส", { lv: level }) : "",
    ]);
  });
}

/** Shows how the stats stand to each other, whatever their size. */
function radarChart(stats: Stats): SVGSVGElement {
  const values = StatKeys.map((key) => stats[key]);
  const low = Math.min(...values) - 1;
  const step = 65 / (Math.max(...values) + 1 - low);
  const corners = values.map((value, i) => radarPoint(i, 10 + step * (value - low)));
  const points = corners.map(([x, y]) => `${x.toFixed(1)},${y.toFixed(1)}`).join(" ");
  const chart = makeSvgElement("svg", {
    class: "radar",
    viewBox: "-100 -100 200 200",
    "aria-hidden": "true",
  });
  chart.append(makeSvgElement("polygon", { points }));
  return chart;
}
