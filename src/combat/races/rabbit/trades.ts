// The rabbit as a merchant and a chemist: he appraises, bargains, spends, hires and brews.
import { MathUtils } from "three";
import { clamp } from "../../../core/numbers";
import type { StatKey } from "../../../game/rules/characters/characters";
import type { CastContext, SkillFn } from "../../hero-api";
import { idOf, laterHere, lives, luckRoll, randInt, speedBlur } from "../common";
import { passives } from "./passives";

export const statScan: SkillFn = (c) => {
  const { target } = c;
  if (!target) return;
  c.at(0.2, () => lives(target) && c.fxAt("statScan", c.center(target)));
  c.at(0.7, () => {
    const stats = c.statsOf(target);
    const line = (...keys: StatKey[]): string =>
      keys.map((key) => ` ${key}:${Math.round(stats[key] ?? 0)}`).join("");
    c.areaChat(`statScan@ ${target.name || "?"} weigth:${Math.round(c.weightOf(target))}`);
    c.areaChat(line("atk", "def", "agi", "vit"));
    c.areaChat(line("mag", "cha", "tal", "lck"));
  });
};

/** He stays in his pose while a bar fills. */
function negotiate(c: CastContext, seconds: number, done: () => void): void {
  const until = c.now() + seconds;
  c.hold();
  c.castBar(seconds);
  c.tick(() => {
    if (c.now() < until) return true;
    c.castBar(0);
    done();
    return false;
  });
}

/** The server's actions for the first level; those of the second are one higher. */
const truceOffer = 343;
const truceClose = 347;

export const truceTrading: SkillFn = (c) => {
  const { target, sLv } = c;
  if (!target) return;
  const step = clamp(sLv, 1, 2) - 1;
  let posing = true;
  c.onEnd(() => {
    posing = false;
  });
  c.gameAction(truceOffer + step, c.pos(), c.fwd(), idOf(target));
  c.tick(() => void (lives(target) && c.face(target)));
  negotiate(c, c.magAdj(12), () => {
    const agreed = c.s.lck * sLv > randInt(c, Math.max(1, target.hp ?? 0));
    c.gameAction(truceClose + step, c.pos(), c.fwd(), agreed ? idOf(target) : 0);
    c.awaitAction(truceClose + step, 5, (value) => {
      if (c.down() || (value === null && !posing)) return;
      c.endMove();
      c.perform(value ? "truceTrading2" : "truceTradingFail", 1);
    });
  });
};

export const extravagance: SkillFn = (c) => {
  const value = clamp(Math.floor(c.gil / 100), 1, 512);
  c.at(0.5, () => speedBlur(c, 6, 3, [0, 0.1, 0.1, 0.2], 0));
  c.at(0.7, () => {
    c.buffSelf({ status: "atkUp", lv: 5, time: c.cha(6), value });
    c.say(`+${value}atk from extravagance!`);
  });
};

/** By level. Each beast has its price, and a place to the right of him and ahead. */
// biome-ignore format: one contract a line
const contracts = [
  { model: "LightPanther", price: 200,  places: [[-1.5, 2.6], [1.5, 2.6]] },
  { model: "LightLeopard", price: 600,  places: [[-1.5, 2.6], [1.5, 2.6]] },
  { model: "LightGolem",   price: 6000, places: [[0, 3]] },
] as const;

export const contract: SkillFn = (c) => {
  const tier = clamp(c.sLv, 1, 3);
  const { model, price, places } = contracts[tier - 1] ?? contracts[0];
  negotiate(c, c.magAdj(3 + 3 * tier), () => {
    const spots = places.map(([right, ahead]) => c.local(right, 0, ahead));
    c.payGil(spots.length * (c.has(passives.haggler) ? (6 * price) / 10 : price), "rab_contract");
    c.summon({
      name: "contract",
      model,
      count: spots.length,
      boost: c.has(passives.goodContract) ? 1.5 : 0,
      mind: true,
      time: 300,
      every: 1.2,
      range: 9,
      dmg: () => 0.5 * c.s.atk + 5 * tier,
      spots,
    });
    for (const spot of spots) void c.fxAt("contract_create", c.pos().clone().add(spot));
    c.endMove();
    c.perform("contractBow", 1);
  });
};

const miraclePot = 6;

export const miracleBlend: SkillFn = (c) => {
  const rich = c.has(passives.richBlend);
  const count = rich ? 4 : 3;
  const first = randInt(c, 360);
  c.at(0.3, () => {
    for (let pot = 0; pot < count; pot++) {
      const angle = MathUtils.degToRad(first + (360 * pot) / count);
      const spot = c.local(-1.5 * Math.sin(angle), 0, 1.5 * Math.cos(angle)).add(c.pos());
      const kind = rich && luckRoll(c, 5) ? miraclePot : 1 + randInt(c, rich ? 5 : 4);
      laterHere(c, 0.4, () => {
        void c.fxAt("castLight", spot);
        void c.fxAt(`randomPot${kind}`, spot, null, true);
      });
    }
  });
};
