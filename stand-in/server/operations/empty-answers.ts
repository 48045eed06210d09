// What a page asks for on its way into a town and the server has nothing of yet: true answers, all of them empty.
import { keys, ops } from "../../../src/net/codes";
import type { WireFields } from "../../../src/net/wire";
import { bagStateOf } from "../game/bag-state";
import { member } from "../operation";

const { ret, state } = keys.reply;

const always = (reply: WireFields) => member(() => reply);

export const emptyAnswers = {
  /** A mission that waits for its player. */
  /** The fishing catalogue. */
  [ops.fishing]: always({ [ret]: 1 }),
  /** Events, the mission pass. */
  [ops.events]: always({ [ret]: 0 }),
  [ops.missionPass]: always({ [ret]: 0 }),
  /** The item mall: nothing for sale, but the pages of the bag. */
  [ops.itemMall]: member((_realm, _session, _params, account) => {
    const { jil } = account;
    const bag = bagStateOf(account);
    return { [ret]: 1, [state]: JSON.stringify({ jil, rows: [], items: {}, bag }) };
  }),
};
