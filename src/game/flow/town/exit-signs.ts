// The signs that appear over a town's exits when the player comes close: each names the town behind it.
import { Vector3 } from "three";
import { config } from "../../../core/config";
import { isSafeName, ownValue } from "../../../core/read";
import { translateAny } from "../../../core/text";
import { makeElement, makeWordImage } from "../../../ui/kit/elements";
import type { RenderEngine } from "../../../world/engine/engine";
import { keptSize } from "../../../world/engine/kept-size";
import { projectToScreen, type ScreenPoint } from "../../../world/labels/overlay";
import type { TownExit } from "./town-interaction";
import "./town-signs.css";

const exitSignRange = 4;
const anchorHeight = 1;

interface Sign {
  readonly exit: TownExit;
  readonly element: HTMLElement;
  readonly anchor: Vector3;
  readonly width: number;
  readonly height: number;
  shown: boolean;
}

function makeSign(exit: TownExit): Sign | null {
  if (!exit.sign) return null;
  const [picture, width, height] = exit.sign;
  const town = ownValue(config.townTable, exit.town);
  const element = makeElement("div", "exitsign");
  const word = town ? translateAny(town.name) : "";
  element.append(
    isSafeName(picture)
      ? makeWordImage(`${config.assetBase}/ui/signs/${picture}.webp`, word)
      : makeElement("span", null, word),
  );
  const { x, y, z } = exit.at;
  return { exit, element, anchor: new Vector3(x, y + anchorHeight, z), width, height, shown: false };
}

export class ExitSigns {
  private readonly signs: readonly Sign[];
  private readonly point: ScreenPoint = { x: 0, y: 0, depth: 0 };

  constructor(
    private readonly engine: RenderEngine,
    exits: readonly TownExit[],
  ) {
    this.signs = exits.map(makeSign).filter((sign) => sign !== null);
    document.body.append(...this.signs.map(({ element }) => element));
  }

  draw(player: Readonly<Vector3>): void {
    const view = keptSize(this.engine.canvas);
    for (const sign of this.signs) {
      const { element, anchor } = sign;
      const near = sign.exit.at.distanceTo(player) <= exitSignRange;
      const place = near ? projectToScreen(anchor, view.width, view.height, this.point) : null;
      if (sign.shown !== (place !== null)) {
        sign.shown = place !== null;
        element.classList.toggle("on", sign.shown);
      }
      if (!place) continue;
      const factor = Math.min(1, Math.max(0.2, (0.015 * view.height) / (2 * place.depth)));
      const width = factor * sign.width;
      const height = factor * sign.height;
      element.style.width = `${width}px`;
      element.style.height = `${height}px`;
      element.style.translate = `${place.x - width / 2}px ${place.y - height}px`;
    }
  }

  dispose(): void {
    for (const { element } of this.signs) element.remove();
  }
}
