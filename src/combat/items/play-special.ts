// Plays a special item in the world. Everybody sees it; what it does to others is decided on its user's page.
import { Vector3 } from "three";
import { clamp } from "../../core/numbers";
import { yawOf } from "../../world/space";
import type { Affliction, SupportPayload } from "../buffs/payloads";
import { makeStatus } from "../rules/status-record";
import { flyPaperPlane, throwItemProjectile } from "./item-flights";
import type { ItemBody, ItemContext } from "./item-world";

// biome-ignore format: a bomb a line
const bombTable: ReadonlyMap<number, readonly [damage: number, knockBack: number, status?: Affliction]> = new Map([
  [91, [120, 4]],
  [92, [ 90, 1, ["burn",      2,  6]]],
  [93, [ 75, 1, ["paralysis", 2,  3]]],
  [94, [ 60, 1, ["blind",     2, 12]]],
  [95, [100, 1, ["plague",    4, 15]]],
  [96, [100, 1, ["frost",     4,  3]]],
]);

const areaDrugTable: ReadonlyMap<number, readonly [effect: string, payload: SupportPayload]> = new Map([
  [201, ["allHpDrug", { heal: 600 }]],
  [202, ["allMpDrug", { mp: 200 }]],
  [203, ["allSpDrug", { sp: 30 }]],
  [204, ["allKoDrug", { ko: 100 }]],
]);

/** What the flags give their own side. The red one hurts the other side instead. */
const flagGifts: ReadonlyMap<number, SupportPayload> = new Map<number, SupportPayload>([
  [101, { mpPart: [0.01, 1, 9], sp: 2, afflict: [["yellowFlag", 1, 3]] }],
  [102, { buff: makeStatus("cleanse", 4, 1), afflict: [["blueFlag", 1, 3]] }],
  [104, { hpPart: [0.02, 1, 99], afflict: [["whiteFlag", 1, 3]] }],
]);

const reach = 12;
const height = 3;
const flagSeconds = 60;
const flagBeat = 2;

interface Play {
  readonly ctx: ItemContext;
  readonly id: number;
  readonly at: Vector3;
  /** Level, and of length 1. */
  readonly ahead: Vector3;
  readonly mine: boolean;
  /** It has consequences, and this page decides them. */
  readonly acts: boolean;
  readonly extra: readonly (number | null)[];
}

function firework({ ctx, id, at, acts }: Play): void {
  ctx.fx("special", id === 85 ? "firework5_oskerin" : `firework${id - 80}`, at);
  if (!acts) return;
  ctx.later(0.5, () => {
    if (id === 85)
      for (const body of ctx.ours(at, reach, height)) ctx.give(body, { buff: makeStatus("bless", 2, 15) });
    else
      for (const foe of ctx.foes(at, reach, height)) {
        if (id === 81) ctx.hit(foe, 30, 0);
        else if (id === 82) ctx.hit(foe, 5, 5);
        else if (id === 83) ctx.status(foe, ["awareness", 2, 1]);
      }
  });
}

function cracker({ ctx, at, acts }: Play): void {
  ctx.fx("special", "fireCracker", at);
  if (acts) for (const body of ctx.ours(at, 24, height)) ctx.give(body, { buff: makeStatus("awake", 4, 3) });
}

function bomb({ ctx, id, at, acts }: Play): void {
  ctx.fx("special", `bomb${id - 90}`, at);
  const row = bombTable.get(id);
  if (!acts || !row) return;
  const [damage, knockBack, status] = row;
  ctx.later(3, () => {
    for (const foe of ctx.foes(at, reach, height * ctx.rangeMod)) {
      ctx.hit(foe, damage, 0, new Vector3().subVectors(foe.pos, at).multiplyScalar(knockBack));
      if (status) ctx.status(foe, status);
    }
  });
}

function warFlag({ ctx, id, at, mine }: Play): void {
  ctx.fx("special", `warFlag${id - 100}`, at);
  const gift = flagGifts.get(id);
  const until = ctx.now() + flagSeconds;
  const tick = (): void => {
    if (ctx.now() >= until || !ctx.alive()) return;
    const band = height * ctx.rangeMod;
    if (gift) for (const body of ctx.ours(at, reach, band)) ctx.give(body, gift);
    else
      for (const foe of ctx.foes(at, reach, band)) {
        ctx.hit(foe, clamp(Math.floor(0.02 * (foe.maxHp || foe.hp || 0)), 1, 99), 0);
        ctx.status(foe, ["redFlag", 1, 3]);
      }
    ctx.later(flagBeat, tick);
  };
  if (mine) tick();
}

/** The one item that each page gives to its own player. */
function areaDrug({ ctx, id, at, ahead }: Play): void {
  const row = areaDrugTable.get(id);
  if (!row) return;
  const [effect, payload] = row;
  ctx.fx("rab", effect, at, yawOf(ahead.x, ahead.z));
  ctx.later(0.1, () => {
    const me = ctx.user.ally && ctx.players(at, 16, 4).find((body) => body.me);
    if (me) ctx.give(me, payload);
  });
}

function paperPlane({ ctx, at, ahead, extra: [atk, tal] }: Play): void {
  flyPaperPlane(ctx, at, ahead, atk ?? ctx.stats.atk ?? 0, tal ?? ctx.stats.tal ?? 0);
}

// biome-ignore format: a family a line
const plays: readonly (readonly [first: number, last: number, play: (play: Play) => void])[] = [
  [ 81,  85, firework],
  [ 86,  86, cracker],
  [ 87,  87, ({ ctx, at, ahead }) => ctx.fx("special", "partyPopper", at, yawOf(ahead.x, ahead.z))],
  [ 91,  96, bomb],
  [101, 104, warFlag],
  [111, 112, ({ ctx, at, ahead, mine }) => throwItemProjectile(ctx, "boostEraser", at, ahead, mine, 12)],
  [121, 122, ({ ctx, id, at, ahead }) => ctx.fx("special", `skyLantern${id - 120}`, at.add(ahead).setY(at.y + 1))],
  [131, 131, ({ ctx, at, ahead, mine }) => throwItemProjectile(ctx, "waterBall", at, ahead, mine, 24)],
  [141, 141, paperPlane],
  [151, 151, ({ ctx, at }) => ctx.fx("special", "whiteDove", at)],
  [201, 204, areaDrug],
];

/** `mine` on the page of whoever used it. An unknown id plays nothing. */
export function playSpecialItem<Body extends ItemBody>(
  ctx: ItemContext<Body>,
  id: number,
  position: Readonly<Vector3>,
  direction: Readonly<Vector3>,
  mine: boolean,
  extra: readonly (number | null)[] = [],
): void {
  const ahead = new Vector3(direction.x, 0, direction.z);
  if (ahead.length() < 0.001) ahead.set(0, 0, 1);
  const at = new Vector3().copy(position);
  const play = plays.find(([first, last]) => id >= first && id <= last)?.[2];
  play?.({ ctx, id, at, ahead: ahead.normalize(), mine, acts: mine && ctx.mission, extra });
}

/** What the other pages need to know of the user's stats to play the item alike. */
export const itemExtras = (id: number, { atk, tal }: { atk: number; tal: number }): number[] =>
  id === 141 ? [atk, tal] : [];
