// How long a player waits between two items of one kind.
import { passives as mole } from "../races/mole/passives";
import { passives as rabbit } from "../races/rabbit/passives";
import { passives as whale } from "../races/whale/passives";

/** The code's last character as a digit; 0 when it is none. */
export const lastDigit = (code: string): number => Number(/\d$/.exec(code)?.[0] ?? 0);

export const codeFamily = (code: string): string => code.replace(/\d+$/, "");

/** Seconds, and the race and skill that shorten them. */
type Cooldown = readonly [seconds: number, race?: string, skill?: number, shortened?: number];

// biome-ignore format: a kind a line
const cooldowns: ReadonlyMap<string, Cooldown> = new Map<string, Cooldown>([
  ["food",     [120, "whl", whale.gourmet,         60]],
  ["desert",   [ 60, "whl", whale.gourmet,         30]],
  ["drink",    [ 30, "whl", whale.gourmet,         15]],
  ["potion",   [150]],
  ["drug",     [150, "rab", rabbit.masterChemist,  75]],
  ["salve",    [0.1]],
  ["boost",    [180]],
  ["firework", [  3, "mol", mole.geniusInvention,   1]],
  ["bomb",     [ 30, "mol", mole.geniusInvention,  15]],
  ["flag",     [720]],
  ["special",  [ 15]],
  ["prize",    [  3]],
  ["elixir",   [  3]],
  ["tonic",    [ 12]],
  ["bucket",   [ 12]],
  ["krathong", [ 12]],
  ["camera",   [ 15]],
]);
const otherKinds: Cooldown = [120];
const keyCooldowns = [3, 3, 3, 3, 4, 5];

export function itemCooldown(
  kind: string,
  code: string,
  race: string,
  has: (skill: number) => boolean,
): number {
  if (kind === "key") return keyCooldowns[lastDigit(code)] ?? 3;
  if (kind === "firework" && code === "f_fwk7") return 30;
  const [seconds, quickRace, skill = 0, shortened = seconds] = cooldowns.get(kind) ?? otherKinds;
  return race === quickRace && has(skill) ? shortened : seconds;
}
