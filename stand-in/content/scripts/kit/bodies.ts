// Keeps the player in the body that a mission is played in.
import type { Game } from "./game";

/** Its model has loaded by then, or is asked for again. */
const askAgainAfter = 4;

/** For `Update`: puts the body on at the start, and again whenever the player stands without it. 0 seconds keep it on. */
export function keepBody(game: Game<never>, self: { _askAt: number }, body: string, seconds = 0): void {
  const hero = game.part(game.player, "CharacterControl");
  if (!game.running || hero["isTransform"] || Number(hero["hp"]) <= 0 || game.time < self._askAt) return;
  self._askAt = game.time + askAgainAfter;
  game.call("CharacterControl.TransformEvent", hero, body, 0, 0, seconds);
}
