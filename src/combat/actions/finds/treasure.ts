// The treasure boxes of the present stage: hidden until a cat senses them, and opened by a cat.
import type { Object3D, Vector3 } from "three";
import { pageSeconds } from "../../../core/clock";
import { rollPercent } from "../../rules/formulas";
import { flatDistanceSq } from "../../space/shapes";
import { facingOf, nodesNamed, placeOf, setPresent, withinReach } from "./nodes";
import type { FindButton, FindGround, TreasureContext } from "./types";

interface Box {
  readonly node: Object3D;
  /** From 0. */
  readonly lv: number;
  found: boolean;
  opened: boolean;
  gone: boolean;
}

export interface TreasureDot {
  readonly x: number;
  readonly z: number;
  readonly kind: "treasure";
}

const boxLevels: ReadonlyMap<string, number> = new Map([0, 1, 2].map((lv) => [`TreasueBox${lv + 1}`, lv]));
/** Per cent of the boxes that are not there at all, by level. */
const treasureSkipChance = [40, 30, 20];
const lowestFindable = 1;
const firstOpenCode = -121;
/** Seconds for which an opened box stays. */
const removalDelay = 3;
const noDots: readonly TreasureDot[] = [];

export class TreasureHunt {
  private ground: FindGround | null = null;
  private boxes: readonly Box[] = [];
  private marked = noDots;
  private markedUntil = 0;

  constructor(private readonly context: TreasureContext) {}

  /** The boxes of a new stage take the place of the old ones. */
  stage(ground: FindGround): void {
    const all = nodesNamed(ground, boxLevels);
    for (const [node] of all) setPresent(ground, node, false);
    this.ground = ground;
    this.markedUntil = 0;
    this.boxes = all
      .filter(([, lv]) => !rollPercent(treasureSkipChance[lv], this.context.random))
      .map(([node, lv]) => ({ node, lv, found: false, opened: false, gone: false }));
    this.offerNearBox(ground);
  }

  /** Shows the boxes around a point; for so many seconds the map shows all that can be found. */
  awareness(position: Readonly<Vector3>, radius: number, seconds: number): void {
    if (seconds > 0) this.markedUntil = pageSeconds() + seconds;
    for (const box of this.markFindable()) {
      if (!this.ground || box.found || flatDistanceSq(placeOf(box.node), position) >= radius * radius)
        continue;
      box.found = true;
      setPresent(this.ground, box.node, true);
    }
  }

  dots(): readonly TreasureDot[] {
    return pageSeconds() < this.markedUntil ? this.marked : noDots;
  }

  list() {
    return this.boxes.map(({ node, ...state }) => ({ ...state, pos: placeOf(node) }));
  }

  private markFindable(): Box[] {
    const findable = this.boxes.filter(({ lv, gone }) => lv >= lowestFindable && !gone);
    this.marked = findable.map(({ node }) => placeOf(node)).map(({ x, z }) => ({ x, z, kind: "treasure" }));
    return findable;
  }

  private offerNearBox(ground: FindGround): void {
    const { context } = this;
    const isOffered = ({ found, opened, node }: Box) => found && !opened && withinReach(context, node);
    const open = (): void => {
      const box = this.boxes.find(isOffered);
      if (box && context.isCat()) this.open(ground, box);
    };
    let button: FindButton | null = null;
    ground.life.every(() => {
      const box = this.boxes.find(isOffered);
      if (box) button ??= context.makeButton(open);
      button?.showOver(box ? withinReach(context, box.node) : null);
      return true;
    });
    ground.life.add(() => button?.dispose());
  }

  private open(ground: FindGround, box: Box): void {
    const { node, lv } = box;
    box.opened = true;
    this.context.fxAt("treasureHunt", placeOf(node));
    this.context.send(firstOpenCode - lv, placeOf(node), facingOf(node).negate());
    ground.map.useProp(node, "open");
    ground.life.later(removalDelay, () => {
      box.gone = true;
      setPresent(ground, node, false);
      this.markFindable();
    });
  }
}
