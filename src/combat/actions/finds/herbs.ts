// The herbs of one stage: about half of them grow, and a rabbit who has learnt it may pick them.
import type { Object3D } from "three";
import { randomInt } from "../../../core/random";
import { passives } from "../../races/rabbit/passives";
import { rollPercent } from "../../rules/formulas";
import { facingOf, nodesNamed, placeOf, setPresent, withinReach } from "./nodes";
import type { FindButton, FindGround, HerbContext } from "./types";

export interface HerbSpot {
  readonly node: Object3D;
  /** What the server is asked for. */
  readonly code: number;
  /**
   * Set at the click, while the herb still stands until it wilts; it can't be picked again.
   */
  picked: boolean;
  /**
   * Gone from the map, either from the start or after wilting. The entry stays in `list`.
   */
  dead: boolean;
  /**
   * Made when the player first comes near, then kept and only hidden until the herb is removed.
   */
  button: FindButton | null;
}

// biome-ignore format: a herb a line
const herbCodes: ReadonlyMap<string, number> = new Map([
  ["Herb_r", -321],
  ["Herb_b", -323],
]);
const missingChance = 50;
const chancePerLevel = 20;
/** Seconds from the pick until the herb is gone. */
const wiltTime = 1;

export class HerbPicking {
  readonly list: readonly HerbSpot[];

  constructor(
    private readonly ground: FindGround,
    private readonly context: HerbContext,
  ) {
    this.list = nodesNamed(ground, herbCodes).map(([node, code]) => ({
      node,
      code,
      picked: false,
      dead: false,
      button: null,
    }));
    for (const herb of this.list) if (rollPercent(missingChance, context.random)) this.remove(herb);
    ground.life.every(() => this.list.forEach(this.showButton));
    ground.life.add(() => {
      for (const { button } of this.list) button?.dispose();
    });
  }

  /**
   * An arrow field, so it keeps `this` when handed to `forEach`. `near` may be the vector that
   * `withinReach` uses again for the next herb, so it must be used at once.
   */
  private readonly showButton = (herb: HerbSpot): void => {
    if (herb.dead) return;
    const near = herb.picked ? null : withinReach(this.context, herb.node);
    if (near) herb.button ??= this.context.makeButton(() => this.pick(herb));
    herb.button?.showOver(near);
  };

  private pick(herb: HerbSpot): void {
    const { rabbit, has, lck, say, send, random } = this.context;
    // The better skill counts as level 2 even without the lesser one.
    const level = has(passives.betterFinder) ? 2 : Number(has(passives.herbFinder));
    if (herb.dead || herb.picked) return;
    if (!rabbit()) say("Only rabbit can pick herb!");
    else if (level === 0) say("You do not have herbFinder!");
    else {
      // Set before the roll, so a failed try uses up the herb too.
      herb.picked = true;
      this.ground.life.later(wiltTime, () => this.remove(herb));
      // A collector needs no roll. Otherwise level 1 gives 20 and level 2 gives 40 before luck,
      // and a roll equal to the chance still succeeds.
      const found = has(passives.collector) || randomInt(0, 99, random) <= lck(chancePerLevel * level);
      if (found) send(herb.code, placeOf(herb.node), facingOf(herb.node));
      else say("Herb finder failed!");
    }
  }

  /**
   * Serves both the herbs that never grew and those that have wilted. Clearing the button keeps
   * the clean-up at the end of the stage from disposing of it twice.
   */
  private remove(herb: HerbSpot): void {
    herb.dead = true;
    setPresent(this.ground, herb.node, false);
    herb.button?.dispose();
    herb.button = null;
  }
}
