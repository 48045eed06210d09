// The mailbox: its letters, and taking what they hold.
import { mostMoney } from "../../../src/game/rules/economy/shop-prices";
import { keys } from "../../../src/net/codes";
import type { Letter } from "../accounts/records";
import { addItem } from "../game/bag";
import { listField } from "../game/mail";
import { pushBag, pushMoney } from "../game/pushes";
import { member } from "../operation";

/** A reply's texts must stay within what a frame can carry; older letters show as the newer ones go. */
const mostListed = 48;
const bangkok = 7 * 3600_000;

export const mailbox = member((_realm, _session, _params, account) => {
  const letters = account.letters.slice(0, mostListed);
  const column = (read: (letter: Letter) => string | number): string =>
    letters.map((letter) => listField(String(read(letter)))).join();
  return {
    [keys.reply.ret]: letters.length,
    32: column(({ id }) => id),
    34: column(({ from }) => from),
    35: column(({ subject }) => subject),
    36: column(({ text }) => text),
    38: column(({ item }) => item?.code ?? "0"),
    39: column(({ sent }) => new Date(sent + bangkok).toISOString().slice(0, 10)),
    40: column(({ gil }) => gil),
    41: column(({ item }) => item?.qty ?? 0),
  };
});

/** The letter goes when all that it holds has found room. */
export const claimMail = member((realm, session, params, account) => {
  const letter = account.letters.find(({ id }) => id === params.int(21));
  if (!letter || account.gil + letter.gil > mostMoney) return {};
  if (letter.item && !addItem(account, letter.item.code, letter.item.qty, letter.item.meta)) return {};
  account.gil += letter.gil;
  account.letters = account.letters.filter((other) => other !== letter);
  realm.store.moved();
  pushBag(session);
  pushMoney(session);
  return {};
});
