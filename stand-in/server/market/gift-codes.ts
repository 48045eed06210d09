// Gift codes: each is good once for an account, and guessing is slow.
import { ownValue } from "../../../src/core/read";
import { keys } from "../../../src/net/codes";
import { windowRefusals } from "../../../src/net/window-refusals";
import { addCount, counted, midnightAfter } from "../game/periods";
import { giveRewards } from "../game/rewards";
import { inPlay } from "../operation";

const Refusal = windowRefusals.giftCode;
const mostWrong = 5;
const lockedFor = 600_000;

const { ret, why, line, extra } = keys.reply;

export const giftCode = inPlay((realm, session, params, player) => {
  const { counters, uid } = player.account;
  const now = realm.now();
  const code = params.text(21).replace(/[\s-]/g, "").toUpperCase();
  const guesser = `gifts of ${uid}`;
  const tries = realm.tries.get(guesser) ?? { wrong: [], lockedUntil: 0 };
  if (tries.lockedUntil > now)
    return { [ret]: Refusal.lockedOut, [why]: Math.ceil((tries.lockedUntil - now) / 1000) };
  const isWellFormed = /^[A-Z0-9]{4,24}$/.test(code);
  const gift = isWellFormed ? ownValue(realm.tables.gifts, code) : undefined;
  if (!gift || gift.off) {
    const wrong = [...tries.wrong, now];
    realm.tries.set(
      guesser,
      wrong.length < mostWrong ? { wrong, lockedUntil: 0 } : { wrong: [], lockedUntil: now + lockedFor },
    );
    return { [ret]: isWellFormed ? Refusal.unknown : Refusal.malformed };
  }
  realm.tries.delete(guesser);
  const { giftUses } = realm.store.market;
  const uses = ownValue(giftUses, code) ?? 0;
  if (counted(counters, `gift ${code}`, "ever", now) > 0) return { [ret]: Refusal.used };
  if (gift.until !== undefined && now >= midnightAfter(realm.startedAt, gift.until))
    return { [ret]: Refusal.expired };
  if (gift.uses !== undefined && uses >= gift.uses) return { [ret]: Refusal.usedUp };
  addCount(counters, `gift ${code}`, "ever", now);
  giftUses[code] = uses + 1;
  const { from = "", rewards } = gift;
  const given = giveRewards(realm, session, player, rewards, { from: from || "Gift", subject: "Gift" });
  return { [ret]: 1, [line]: JSON.stringify(given), [extra]: from };
});
