// Tells the party the local player's numbers and statuses: when they change, and now and then when they don't.
import { passives as chameleon } from "../../../combat/races/chameleon/passives";
import { vitalsEvent } from "../../../combat/relay/party";
import { pageSeconds } from "../../../core/clock";
import type { Needs } from "../hero/parts";

/** The skills that other players' pages need to know of. */
const syncedPassives = [chameleon.longShade];
/** Seconds between two messages, at least and at most. */
const shortestGap = 0.25;
const longestGap = 3;

/** Gives the step for each frame. */
export function vitalsSync(
  parts: Needs<"life" | "catchUp" | "line" | "vitals" | "fall" | "buffs" | "book">,
): () => void {
  let lookedAt = Number.NEGATIVE_INFINITY;
  let sentAt = Number.NEGATIVE_INFINITY;
  let sent = "";
  parts.catchUp.word(() => {
    sent = "";
  }, parts.life);
  return () => {
    const now = pageSeconds();
    if (now - lookedAt < shortestGap) return;
    lookedAt = now;
    const { line, vitals, fall, buffs, book } = parts;
    const { hp, maxHp, mp, maxMp, sp, koGauge, mko } = vitals;
    const numbers = [hp, maxHp, mp, maxMp, sp, fall.dead ? 0 : koGauge, mko].map(Math.round);
    const statuses = fall.dead ? [] : buffs.list();
    // With another actor he is a new player to the others, who know nothing of him yet.
    const state = `${line.myActor}|${numbers}|${statuses.map(({ name, lv }) => `${name}:${lv}`)}`;
    if (state === sent && now - sentAt < longestGap) return;
    sent = state;
    sentAt = now;
    line.send(vitalsEvent, { numbers, statuses, passives: syncedPassives.filter((id) => book.has(id)) });
  };
}
