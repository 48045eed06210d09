// The bar under the podium: the selected character's level, points and stats with everything that it wears.
import { makeElement } from "../../../ui/kit/elements";
import { showIf, showText, showTitle } from "../../../ui/kit/show";
import { skinImage } from "../../../ui/kit/skin";
import { type CharacterSlot, StatKeys, StatLabels, totalStats } from "../../rules/characters/characters";
import { StatMarks } from "../../rules/characters/stat-help";
import { type ItemTable, loadStaticData } from "../../rules/static-data";
import { pageBox } from "../page/page-elements";
import { hasPicture } from "./lobby-pictures";

// In the units of the bar, which is 1000 wide and 200 high.
const columns = [350, 461, 580, 688] as const;
const top = 89;
const rowHeight = 26;

export interface StatBar {
  /** Hides the bar without a character. */
  draw(slot: CharacterSlot | undefined): void;
}

/** The arrows go to the next filled slot before or after. */
export function makeStatBar(step: (by: 1 | -1) => void): StatBar {
  const bar = pageBox("statbar");
  const values = StatKeys.map((key, i) => {
    const cell = makeElement("span", "sb-cell");
    const value = makeElement("b");
    cell.title = StatLabels[key];
    cell.style.setProperty("--x", String(columns[Math.floor(i / 2)]));
    cell.style.setProperty("--y", String(top + rowHeight * (i % 2)));
    cell.append(makeElement("i", null, StatMarks[key]), value);
    pageBox("sb-stats").append(cell);
    return value;
  });
  pageBox("sb-prev").addEventListener("click", () => step(-1));
  pageBox("sb-next").addEventListener("click", () => step(1));

  void hasPicture(skinImage("lobby/selectchar/bar_statuswindow")).then((there) =>
    bar.classList.toggle("drawn", there),
  );

  let items: ItemTable = {};
  let loading = false;
  let shown: CharacterSlot | undefined;

  function draw(slot: CharacterSlot | undefined): void {
    shown = slot && !slot.empty ? slot : undefined;
    showIf(shown !== undefined, bar);
    if (!shown) return;
    if (!loading) {
      loading = true;
      loadStaticData().then(
        (data) => {
          items = data.items;
          draw(shown);
        },
        () => {
          loading = false;
        },
      );
    }
    const { stats, equipment, skills, race, name, level } = shown;
    const total = totalStats(stats, equipment, items, skills, race);
    showText(pageBox("sb-name"), name);
    showTitle(pageBox("sb-name"), name);
    showText(pageBox("sb-lv"), `lv.${level}`);
    showText(pageBox("sb-hp"), String(10 * total.vit));
    showText(pageBox("sb-mp"), String(3 * total.mag));
    StatKeys.forEach((key, i) => {
      const value = values[i];
      if (value) showText(value, String(total[key]));
    });
  }

  return { draw };
}
