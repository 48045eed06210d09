// The map around the player: up is where the camera looks.
import { type Camera, Vector3 } from "three";
import { openPicture } from "../../core/assets/pictures";
import { withOwnKey } from "../../core/input-names";
import { Settings } from "../../core/settings";
import { translate } from "../../core/text";
import { raceWord } from "../../game/rules/characters/races";
import { PictureSheet } from "../../world/labels/picture-sheet";
import { classNames } from "../kit/class-names";
import { makeButton, makeElement, makeImage } from "../kit/elements";
import { showTitle } from "../kit/show";
import { skinImage } from "../kit/skin";
import type { HudHooks } from "./hud-records";

/** Map units, one a metre; the canvas is drawn twice as fine. */
const width = 200;
const height = 148;
const fineness = 2;
const reach = 50;
const dotSize = 6;
const headSize = 24;

export interface MapPoint {
  x: number;
  y: number;
}

/**
 * Where something that lies (dx, dz) metres from the player stands on the map, when the camera looks along (lookX, lookZ).
 * Fills the given point and answers false when it is too far away.
 */
export function placeOnMap(dx: number, dz: number, lookX: number, lookZ: number, point: MapPoint): boolean {
  if (dx * dx + dz * dz >= reach * reach) return false;
  const length = Math.hypot(lookX, lookZ) || 1;
  const c = lookX / length;
  const h = lookZ / length;
  point.x = width / 2 - dx * h + dz * c;
  point.y = height / 2 - dx * c - dz * h;
  return ((point.x - width / 2) / (width / 2)) ** 2 + ((point.y - height / 2) / (height / 2)) ** 2 <= 0.92;
}

export class Minimap {
  readonly root = makeElement("div", classNames.mapBar);
  private readonly option = makeButton(classNames.optionButton);
  private readonly canvas = makeElement("canvas", "minimap");
  private readonly sheet = new PictureSheet(this.canvas);
  private readonly pictures = new Map<string, HTMLImageElement>();
  private readonly look = new Vector3();
  private readonly point: MapPoint = { x: 0, y: 0 };

  constructor(
    private readonly hooks: HudHooks,
    private readonly camera: Camera,
    /** The player's own race, for the marker in the middle. */
    private readonly ownRace: () => string,
  ) {
    this.canvas.addEventListener("click", () => hooks.onMap?.());
    const { option } = this;
    this.showKeys();
    option.append(makeImage(skinImage("gamewindow/mapbar/sun")));
    option.append(makeImage(skinImage("gamewindow/mapbar/option_h"), "hi"));
    option.addEventListener("click", () => hooks.onOption?.());
    this.root.append(this.canvas, option);
  }

  showKeys(): void {
    showTitle(this.option, withOwnKey(translate("เมนูระบบ (Esc)"), "escape"));
  }

  draw(): void {
    const source = Settings.minimap && this.hooks.mapSource?.();
    if (!source) return;
    this.sheet.begin(width, height, fineness);
    const { x: lookX, z: lookZ } = this.camera.getWorldDirection(this.look);
    const { me, dots, heads } = source;
    const { point } = this;
    for (const dot of dots) {
      if (!placeOnMap(dot.x - me.x, dot.z - me.z, lookX, lookZ, point)) continue;
      if (dot.kind === "treasure") this.stamp("map/treasurebox", point);
      else if (heads && dot.race) this.stamp(headPicture(dot.race, dot.kind === "enemy"), point, headSize);
      else this.stamp(dotPicture(dot.kind), point, dotSize);
    }
    point.x = width / 2;
    point.y = height / 2;
    const race = heads ? this.ownRace() : "";
    if (race) this.stamp(headPicture(race, false), point, headSize);
    else this.stamp(dotPicture("ally"), point, dotSize);
    this.sheet.end();
  }

  /** Draws a picture around a point, at its own size unless one is given. */
  private stamp(path: string, { x, y }: MapPoint, size?: number): void {
    let picture = this.pictures.get(path);
    if (!picture) {
      picture = openPicture(skinImage(path));
      this.pictures.set(path, picture);
    }
    const w = size ?? picture.naturalWidth;
    const h = size ?? picture.naturalHeight;
    this.sheet.draw(picture, x - w / 2, y - h / 2, w, h);
  }
}

const dotPicture = (kind: string): string =>
  `gamewindow/mapbar/${kind === "enemy" ? "enemydot" : kind === "npc" ? "npcdot" : "allydot"}`;

const headPicture = (race: string, foe: boolean): string => `map/${raceWord(race)}${foe ? "_e" : ""}`;
