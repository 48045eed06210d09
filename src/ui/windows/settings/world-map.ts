// The map of the whole world, with a pointer at the place where the player is.
import { loadOptionalTable } from "../../../core/assets/load-table";
import { withOwnKey } from "../../../core/input-names";
import { clamp } from "../../../core/numbers";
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
/** Between a place's middle and its name, and between a name and the frame. */
const gaps = { place: 20, frame: 8, rim: 14 };
/** Farther from its place, a name would lie on another one. */
const farthestShift = 40;

interface MapPlace {
  readonly x: number;
  readonly y: number;
  readonly name: string;
  /** On which side of it the map has its name; empty where the map has none. */
  readonly side: string;
}

const readPlaces = (file: Outside): ReadonlyMap<string, MapPlace> =>
  mapOf(file, (row) => {
    const [x, y, thai, english, nameSide] = listOr(row);
    const [own, other] = englishOn ? [english, thai] : [thai, english];
    const name = textOr(own) || textOr(other);
    return { x: numberOr(x), y: numberOr(y), name, side: textOr(nameSide) };
  });

const loadWorldMap = () => loadOptionalTable("data/worldMap.json", readPlaces);

export class WorldMapWindow {
  private readonly picture = placedImage(`${skin}/worldmap`, [0, 0, worldMapSize, worldMapSize]);
  private readonly names = group("smmapnames");
  private readonly name = makeElement("span", "smmapname");
  private readonly pointer = group("smmapptr", placedImage(`${skin}/mappointer`, [0, 0, 170, 62]), this.name);
  private readonly here = group("smmaphere");
  private readonly area = control("smmaparea", translate("แผนที่พื้นที่"), "area", () => {
    this.close();
    this.ctx.areaMap();
  });
  private readonly root = group("smmap");

  constructor(private readonly ctx: WorldMapContext) {
    const close = control("smmapx", "", "close", () => this.close());
    close.title = translate("ปิด");
    close.append(placedImage(`${skin}/mapexit`, [0, 0, 48, 48]));
    this.area.title = withOwnKey(translate("แผนที่ของที่นี่ (M)"), "map");
    const view = placeAt(group("smmapview", this.picture, this.names, this.pointer), at.view);
    const frame = group(
      "smmapwin",
      view,
      placedImage(`${skin}/mapwindow`, at.window),
      this.here,
      this.area,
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
    const places = await loadWorldMap();
    const place = places.get(String(this.ctx.placeCode()));
    const { x, y, name } = place ?? middle;
    const [left, top] = worldMapCorner(x, y);
    placeAt(this.picture, [left, top]);
    this.names.replaceChildren();
    for (const other of places.values()) if (other.side && other !== place) this.writeName(other, left, top);
    placeAt(this.pointer, [x + left, y + top]);
    this.pointer.hidden = !place;
    this.name.textContent = name;
    const unmapped = place ? "" : this.ctx.townName();
    this.here.textContent = unmapped && translate("คุณอยู่ที่: {place}", { place: unmapped });
  }

  /** Beside its place, on the other side where the frame would cut it. */
  private writeName({ x, y, name, side }: MapPlace, left: number, top: number): void {
    const [, , width, height] = at.view;
    const text = this.names.appendChild(makeElement("span", null, name));
    const half = text.offsetWidth / 2;
    const room = gaps.frame + half;
    const fitting = (middle: number): number => clamp(middle, room, width - room);
    const [spot, line] = [left + x, top + y];
    const aside = (side === "left" ? -1 : 1) * (gaps.place + half);
    const isCut = fitting(spot + aside) !== spot + aside && spot > 0 && spot < width;
    const middle = isCut ? spot - aside : spot + aside;
    placeAt(text, [fitting(middle) - half, clamp(line, gaps.rim, height - gaps.rim)]);
    const [own, button] = [text.getBoundingClientRect(), this.area.getBoundingClientRect()];
    const isUnderButton = own.right > button.left && own.bottom > button.top;
    const isAway = Math.abs(fitting(middle) - middle) > farthestShift || line < 0 || line > height;
    text.hidden = isUnderButton || isAway;
  }

  close(): void {
    this.root.hidden = true;
  }

  private fit(): void {
    this.root.style.setProperty("--wms", String(Math.min(innerWidth / 840, innerHeight / 540, 1.25)));
  }
}
