// The map of the whole world, with a pointer at the place where the player is.
import { loadOptionalTable } from "../../../core/assets/load-table";
import { listOr, mapOf, numberOr, type Outside, textOr } from "../../../core/read";
import { englishOn, translate } from "../../../core/text";
import { makeElement } from "../../kit/elements";
import { keyRanks, onKeyDown } from "../../kit/key-stack";
import { placeAt, placedImage } from "../shared/placing";
import type { WorldMapContext } from "./context";
import { worldMapPlaces as at, worldMapCorner, worldMapSize } from "./geometry";
import { control, group } from "./rows";
import "./world-map.css";

const skin = "gamewindow/optionmenu";
/** What is shown around a place that isn't on the map. */
const middle = { x: 512, y: 500, name: "" };

const readPlaces = (file: Outside) =>
  mapOf(file, (row) => {
    const [x, y, thai, english] = listOr(row);
    const [own, other] = englishOn ? [english, thai] : [thai, english];
    return { x: numberOr(x), y: numberOr(y), name: textOr(own) || textOr(other) };
  });

const loadWorldMap = () => loadOptionalTable("data/worldMap.json", readPlaces);

export class WorldMapWindow {
  private readonly picture = placedImage(`${skin}/worldmap`, [0, 0, worldMapSize, worldMapSize]);
  private readonly name = makeElement("span", "smmapname");
  private readonly pointer = group("smmapptr", placedImage(`${skin}/mappointer`, [0, 0, 170, 62]), this.name);
  private readonly here = group("smmaphere");
  private readonly root = group("smmap");

  constructor(private readonly ctx: WorldMapContext) {
    const close = control("smmapx", "", "close", () => this.close());
    close.title = translate("ปิด");
    close.append(placedImage(`${skin}/mapexit`, [0, 0, 48, 48]));
    const area = control("smmaparea", translate("แผนที่พื้นที่"), "area", () => {
      this.close();
      ctx.areaMap();
    });
    area.title = translate("แผนที่ของที่นี่ (M)");
    const view = placeAt(group("smmapview", this.picture, this.pointer), at.view);
    const frame = group(
      "smmapwin",
      view,
      placedImage(`${skin}/mapwindow`, at.window),
      this.here,
      area,
      close,
    );
    frame.setAttribute("role", "dialog");
    frame.setAttribute("aria-label", "World Map");
    const { root } = this;
    root.append(frame);
    root.hidden = true;
    root.addEventListener("pointerdown", ({ target }) => target === root && this.close());
    document.body.append(root);
    addEventListener("resize", () => this.fit());
    onKeyDown(keyRanks.cover, ({ key }) => {
      const closes = this.open && key === "Escape";
      if (closes) this.close();
      return closes;
    });
  }

  get open(): boolean {
    return !this.root.hidden;
  }

  async show(): Promise<void> {
    this.fit();
    this.root.hidden = false;
    this.pointer.hidden = true;
    const place = (await loadWorldMap()).get(String(this.ctx.placeCode()));
    const { x, y, name } = place ?? middle;
    const [left, top] = worldMapCorner(x, y);
    placeAt(this.picture, [left, top]);
    placeAt(this.pointer, [x + left, y + top]);
    this.pointer.hidden = !place;
    this.name.textContent = name;
    const unmapped = place ? "" : this.ctx.townName();
    this.here.textContent = unmapped && translate("คุณอยู่ที่: {place}", { place: unmapped });
  }

  close(): void {
    this.root.hidden = true;
  }

  private fit(): void {
    this.root.style.setProperty("--wms", String(Math.min(innerWidth / 840, innerHeight / 540, 1.25)));
  }
}
