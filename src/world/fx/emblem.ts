// A picture on the page, over the place of a node in the world: what a raffle has drawn, above the player's head.

import { MathUtils, type Object3D, Vector3 } from "three";
import { openPicture } from "../../core/assets/pictures";
import { clamp01, lerp } from "../../core/numbers";
import { keptSize } from "../engine/kept-size";
import { numberAt, readLifeNumbers, readParams } from "./params";
import type { EffectPart, EffectWorld } from "./types";

const defaults = {
  /** Below effects/tex/. */
  image: "",
  Delay: 0,
  Life: 1,
  /** Factors of the picture's own size, on a view of 1024 pixels. */
  startWidth: 1,
  endWidth: 1,
  startHeight: 1,
  endHeight: 1,
};

const viewWidth = 1024;
/**
 * From this depth on the picture is hidden.
 */
const farthest = 40;
const fullSizeUpTo = 5;
/**
 * Size falls with depth as 5 / depth, between 1 and this: half at 10, and a fifth from 25 on.
 */
const smallest = 0.2;

/**
 * Shared by all emblems and overwritten in every update, so nothing may be kept in it between
 * calls.
 */
const place = new Vector3();
const ahead = new Vector3();

/**
 * The picture hangs on the page from the start but stays hidden until the delay is over. Each
 * update then places it anew, and at the end of its life it marks itself dead and leaves the page.
 */
export class Emblem implements EffectPart {
  dead = false;
  private readonly params;
  private readonly opacity: readonly number[];
  private readonly start: number;
  private readonly picture: HTMLImageElement;

  constructor(
    readonly node: Object3D,
    component: unknown,
    world: EffectWorld,
  ) {
    this.params = readParams(defaults, component);
    this.opacity = readLifeNumbers(component, "alpha");
    this.start = world.time + this.params.Delay;
    this.picture = openPicture(`${world.assets}/effects/tex/${this.params.image}.webp`);
    this.picture.alt = "";
    this.picture.hidden = true;
    this.picture.style.cssText = "position: fixed; pointer-events: none; z-index: 2";
    document.body.append(this.picture);
  }

  update(_dt: number, { time, camera, canvas }: EffectWorld): void {
    const { params, picture } = this;
    if (time < this.start) return;
    // This comes before the division by `Life`, so a life of 0 ends here and never reaches it.
    if (time >= this.start + params.Life) {
      this.dead = true;
      this.dispose();
      return;
    }
    this.node.getWorldPosition(place);
    // A camera looks along its own negative z, so the way from the node to the camera, measured
    // along the camera's z axis, is positive for what lies ahead.
    const depth = ahead
      .setFromMatrixPosition(camera.matrixWorld)
      .sub(place)
      .dot(side.setFromMatrixColumn(camera.matrixWorld, 2));
    // The natural width is 0 until the picture has loaded.
    picture.hidden = depth <= 0 || depth >= farthest || picture.naturalWidth === 0;
    if (picture.hidden) return;
    const part = clamp01((time - this.start) / params.Life);
    const view = keptSize(canvas);
    // On a view 2048 wide and at depth 10 this is 2 * 0.5 = 1, the picture's own size.
    const size = (view.width / viewWidth) * MathUtils.clamp(fullSizeUpTo / depth, smallest, 1);
    const width = picture.naturalWidth * size * lerp(params.startWidth, params.endWidth, part);
    const height = picture.naturalHeight * size * lerp(params.startHeight, params.endHeight, part);
    // From here on `place` holds screen coordinates from -1 to 1, no longer a place in the world.
    place.project(camera);
    const { style } = picture;
    style.opacity = String(numberAt(this.opacity, part));
    style.width = `${width}px`;
    style.height = `${height}px`;
    style.left = `${((place.x + 1) / 2) * view.width - width / 2}px`;
    // Up is positive in projected coordinates but down on the page, so y is turned round.
    style.top = `${((1 - place.y) / 2) * view.height - height / 2}px`;
  }

  dispose(): void {
    this.picture.remove();
  }
}

const side = new Vector3();
