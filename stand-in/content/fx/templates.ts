// Most effects by rule: what an effect is called decides what it looks like, the race decides its colour.
import { type Mesh, merge, place } from "../kit/mesh";
import { type Colour, mix, palette } from "../kit/palette";
import { blob, lathe } from "../kit/shapes";
import { bud } from "../maps/plants";
import { bolt, bright, cards, type Effect, ribbon, ring, sparks, streaks } from "./parts";

/** The hue of each race's magic. */
export const hues: Readonly<Record<string, Colour>> = {
  rab: bright(palette.Rose),
  wlf: bright(palette.Sky),
  cat: bright(palette.Honey),
  mnk: bright(mix(palette.Brick, palette.Apricot, 0.5)),
  pgn: bright(mix(palette.Water, palette.Sky, 0.5)),
  shp: bright(mix(palette.Cream, palette.Honey, 0.4)),
  mol: bright(palette.Apricot),
  chm: bright(palette.Leaf),
  bat: bright(mix(palette.Plum, palette.Rose, 0.4)),
  pnd: bright(mix(palette.Leaf, palette.Water, 0.4)),
  bsn: bright(mix(palette.Brick, palette.Bark, 0.3)),
  whl: bright(palette.Water),
};

/**
 * The size scales the sparks, their speed and the reach of the streaks, but neither their number
 * nor the times. With 3 the sparks begin at 1.5, fly at 3.9 and still shrink to 0.1. Callers that
 * put the tree into an effect of their own leave this control behind.
 */
export const burst = (hue: Colour, size = 1): Effect => ({
  control: { life: 0.5, afterLife: 0.6 },
  tree: {
    name: "burst",
    k: [
      cards(hue, {
        tex: "spark",
        number: 8,
        time: 0,
        life: 0.45,
        size: [0.5 * size, 0.1],
        box: [0.2, 0.2, 0.2],
        speed: 1.3 * size,
      }),
      streaks(hue, {
        number: 9,
        time: 0,
        life: 0.35,
        direction: [0, 0.2, 0],
        spread: [1, 1, 1],
        from: 0.1,
        to: 0.9 * size,
        long: [0.3, 0.1],
      }),
    ],
  },
});

/**
 * Ring and sparks grow together, the sparks a little further in: a size of 2.5 gives a ring out to
 * 3 and a box of 2.25. The sparks' life of 0.8 is shorter than the effect's 1.3.
 */
export const groundRing = (hue: Colour, size = 1): Effect => ({
  control: { life: 1.3, afterLife: 0.6 },
  tree: {
    name: "circle",
    k: [
      ring(hue, { to: 1.2 * size }),
      sparks(hue, { rate: [14, 18], box: [0.9 * size, 0.05, 0.9 * size], speed: [0, 0.8, 0], life: 0.8 }),
    ],
  },
});

/** A comet whose nose looks to -z, the front of everything that flies; its tip is marked. */
export const dart = (hue: Colour, size = 1): Mesh =>
  place(
    merge(
      lathe({
        profile: [
          [0, -0.32],
          [0.1, -0.1],
          [0.13, 0.1],
          [0, 0.34],
        ],
        colour: hue,
        sides: 6,
        crease: 70,
      }),
      place(bud([0.11, 0.14, 0.11], palette.Snow), { at: [0, 0.3, 0] }),
    ),
    { turn: [-90, 0, 0], scale: size },
  );

/**
 * Passing undefined as the mesh picks the default, a new dart in the given hue, as frostStrike
 * does to reach the later arguments. The same life goes into the control and into the flight, so
 * both end together. Speed times life is the way it can fly: 18 by 1.2 is 21.6, and with a life of
 * 5 it is 90.
 */
export const projectile = (hue: Colour, mesh: Mesh = dart(hue), speed = 18, life = 1.2): Effect => ({
  control: { life, afterLife: 0.4 },
  tree: {
    name: "flight",
    c: { ProjectileControl: { velocity: [0, 0, speed], life } },
    k: [
      { name: "body", mesh },
      { ...ribbon(hue, 0.26, 0.3), at: [0, 0, 0.2] },
      sparks(hue, {
        rate: [24, 30],
        energy: [0.25, 0.45],
        box: [0.06, 0.06, 0.06],
        speed: [0, 0, 0],
        life: 0,
      }),
    ],
  },
});

/** Light round a body: a ring under it and sparks that rise. */
export const aura = (hue: Colour, life = 1.4): Effect => ({
  control: { life, afterLife: 0.8, followPosition: true, effectRotationMode: 1 },
  tree: {
    name: "aura",
    k: [
      ring(hue, { from: 0.4, to: 1, number: 3 }),
      sparks(hue, { tex: "spark", rate: [22, 28], life: Math.min(life, 1.2) }),
    ],
  },
});

/** A link between two places, ended by whoever holds it unless it has a life of its own. */
export const link = (hue: Colour, life = 600): Effect => ({
  control: { life, afterLife: 1 },
  tree: {
    name: "link",
    at: [0, 0, 0],
    k: [bolt(hue), sparks(hue, { rate: [10, 14], life: 0, box: [0.15, 0.15, 0.15] })],
  },
});

/** A field that lies on the ground until its owner takes it away. */
export const field = (hue: Colour, radius = 2.5): Effect => ({
  control: { life: 600, afterLife: 1 },
  tree: {
    name: "field",
    k: [
      ring(hue, { from: radius - 0.35, to: radius, wide: 0.35, life: 2, number: 4, repeat: true }),
      // The pictures lie over each other; together they must not hide the ground.
      cards(hue, {
        tex: "smoke",
        covers: true,
        strength: 0.35,
        mode: 1,
        number: 3,
        time: 2,
        life: 2,
        size: [radius * 1.6, radius * 1.9],
        box: [0, 0, 0],
        speed: 0,
        repeat: true,
        at: [0, 0.04, 0],
      }),
      sparks(hue, { rate: [9, 12], life: 0, box: [radius * 0.8, 0.1, radius * 0.8], speed: [0, 0.7, 0] }),
    ],
  },
});

/** A small thing that waits on the ground. */
const placed = (mesh: Mesh, hue: Colour): Effect => ({
  control: { life: 600, afterLife: 0.5 },
  tree: {
    name: "placed",
    k: [
      { name: "body", mesh },
      ring(hue, { from: 0.3, to: 0.5, wide: 0.1, life: 1, number: 2, repeat: true }),
    ],
  },
});

/**
 * The clouds are born within 0.15 and live 0.7, so the last ends at 0.85, later than the control's
 * life but within its `afterLife`.
 */
export const puff = (hue: Colour): Effect => ({
  control: { life: 0.7, afterLife: 0.6 },
  tree: {
    name: "dust",
    k: [
      cards(mix(hue, palette.Sand, 0.5), {
        tex: "smoke",
        covers: true,
        number: 9,
        time: 0.15,
        life: 0.7,
        size: [0.3, 0.9],
        box: [0.5, 0.05, 0.5],
        speed: 0.7,
        rise: [0, 0.3, 0],
        at: [0, 0.15, 0],
      }),
    ],
  },
});

/**
 * Whole names, asked before the patterns: mindControl_ring would otherwise become a ring on the
 * ground because of its ending.
 */
const bolts = new Set(["hpTransfer", "drainLife", "mindControl_ring", "miniChaosRay"]);
/**
 * Anchored at both ends, so only the complete name counts. typhoon and campFire need exactly one
 * digit: campFire1 is a field, campFire is not.
 */
const fields =
  /^(acidicField|healingField|manaField|auraField|edenSanctuary|napalm|rustyDecay|lavu|runicSand|runicFlame|groundLock|typhoon\d|campFire\d|smallIceField|fieldOfFire)$/;
/**
 * The digit is required: mine2 matches, while plain mine falls through to the aura.
 */
const mines = /^(mine|stunMine|timeNuke)\d$/;
/**
 * Anchored at the end only, so any beginning will do. Upper and lower case count: fireBall2
 * matches, fireball does not.
 */
const thrown = /(_fire|Shot|Ball|Strike|Star|Comet|Missile|_arrow|Blade|Dagger|Spear)\d?$/;

/** Made by the name alone. */
export function byName(name: string, hue: Colour): Effect {
  // The first rule that fits decides, so a new one must stand before any broader rule that also
  // matches its names.
  if (bolts.has(name)) return link(hue);
  // Has a life of its own, since the default of 600 counts on a holder to end the link.
  if (name === "miniLightning") return link(hue, 0.3);
  // No radius is passed, so each field made by name has the default 2.5.
  if (fields.test(name)) return field(hue);
  if (mines.test(name))
    return placed(
      merge(
        blob({ size: [0.5, 0.16, 0.5], colour: mix(palette.Ink, hue, 0.25), detail: 1 }),
        place(bud(0.14, palette.Brick), { at: [0, 0.1, 0] }),
      ),
      hue,
    );
  // `_hit` may carry any number of digits, but the other endings none: a name ending in
  // _explosion2 gets past this line.
  if (/_hit\d*$/.test(name) || /_(explosion|finalhit|destroy)$/.test(name)) return burst(hue);
  if (/(_dust|_smoke|_dirt)\d?$/.test(name)) return puff(hue);
  // Only `_ring` may have a digit after it. Circle and Seal need no underscore, so redSeal
  // matches.
  if (/(_ring\d?|_charge|Circle|_mark|_create|_signal|Seal)$/.test(name)) return groundRing(hue);
  if (thrown.test(name)) return projectile(hue);
  // Whatever no rule knows becomes an aura, so a misspelt name shows up as the wrong picture and
  // not as an error.
  return aura(hue);
}
