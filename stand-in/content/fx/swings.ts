// What the steps of the normal attack show: the arc of a cut, the streaks of a thrust, the dust of a landing.
import { races } from "../heroes/races/index";
import { type OwnClip, ownClips } from "../heroes/strikes";
import type { Vec3 } from "../kit/mesh";
import type { Colour } from "../kit/palette";
import { cards, type Effect, type Effects, fade, light, type Part, ring, streaks } from "./parts";
import { beam, jab, shock } from "./strokes";

/** These races' blows fly to their target; only the hand flashes. */
const shooters: ReadonlySet<string> = new Set(["rab", "chm", "pgn", "shp", "bat", "mol"]);
/** The part of a clip's length at which the wind-up turns into the strike. */
const strikeAt = 0.36;

/** A crescent that sweeps round the body, in a plane that leans by so many degrees. */
function arc(hue: Colour, side: number, lean: number, sweep = 1.7): Part {
  const card: Part = {
    name: "crescent",
    turn: [-90, 0, 0],
    m: light("crescent"),
    c: {
      ImageEmitter: {
        Life: 0.26,
        Emission: 1,
        EmissionTime: 0,
        startPosition: [0, 0, 0],
        startAngle: (-side * sweep) / 2,
        Rotation: side * sweep,
        startWidth: 3.2,
        startHeight: 3.2,
        endWidth: 4.2,
        endHeight: 4.2,
        ImageEmitterMode: 3,
        ...fade(hue),
      },
    },
  };
  return { name: "arc", at: [0, 0.9, -0.1], turn: [0, 0, lean], k: [card] };
}

const ahead = (part: Part, at: Vec3): Part => ({ name: "ahead", at, k: [part] });

/** Streaks, and what of them is seen from behind the body. */
const stab = (hue: Colour): Part[] => [
  jab(hue, 2.4),
  shock(hue, 0.95, 1.1, 0.9, 0.26),
  ahead(
    streaks(hue, {
      number: 7,
      time: 0,
      life: 0.25,
      from: 0.2,
      to: 1.8,
      wide: 0.22,
      long: [0.9, 0.5],
      direction: [0, 0, 1],
      spread: [0.14, 0.14, 0],
    }),
    [0, 0.9, -0.4],
  ),
];

const flash = (hue: Colour): Part =>
  cards(hue, {
    tex: "twinkle",
    number: 2,
    time: 0,
    life: 0.22,
    size: [0.7, 1.1],
    box: [0, 0, 0],
    at: [0, 0.05, -0.3],
  });

/** Out of his hand, however tall he is. */
const flashes = (race: string, move: OwnClip["move"]): boolean =>
  shooters.has(race) || move === "throw" || move === "raise";

function partsOf(race: string, hue: Colour, { move, side = 1, high = 0 }: OwnClip): Part[] {
  // An arrow is too quick to be seen at arm's length, but its way is.
  if (race === "chm") return [flash(hue), beam(hue, 3.2, 0.3, 0.26, 0)];
  if (flashes(race, move)) return [flash(hue)];
  if (move === "thrust") return stab(hue);
  if (move === "spin") return [arc(hue, side, 0, 5.5)];
  if (move === "swing") return [arc(hue, side, side * (14 + 40 * high))];
  const dust = ahead(ring(hue, { from: 0.3, to: 1.8, number: 1 }), [0, 0.05, -1.2]);
  return move === "leap" ? [arc(hue, 1, 72), dust] : [dust];
}

/** An effect for each step, and the lists that play them. */
export function swingEffects(
  race: string,
  hue: Colour,
): { effects: Effects; lists: Record<string, object[]> } {
  const effects: Record<string, Effect> = {};
  const lists: Record<string, object[]> = {};
  // Drawn for a body of 1.7 m. A small one still reaches far, so its blows shrink less than it does.
  const scale = ((races.find(({ code }) => code === race)?.height ?? 1.7) / 1.7) ** 0.65;
  for (const clip of ownClips(race).filter(({ name }) => /nAttack\d?$/.test(name))) {
    const fx = `${clip.name}_swing`;
    const control = { life: 0.3, afterLife: 0.5, followPosition: true };
    effects[fx] = {
      control,
      tree: { name: "swing", k: [{ name: "sized", scale, k: partsOf(race, hue, clip) }] },
    };
    const t = Math.round(100 * strikeAt * clip.length) / 100;
    // In his right hand the chameleon has but the bolt.
    const bone = race === "chm" ? "mount_Hand_L" : "mount_Hand_R";
    lists[clip.name] = [flashes(race, clip.move) ? { t, fx, at: "bone", bone } : { t, fx, at: "self" }];
  }
  return { effects, lists };
}
