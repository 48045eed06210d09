// What a page asks for on its way into a town and the server has nothing of yet: true answers, all of them empty.
import { keys, ops } from "../../../src/net/codes";
import type { WireFields } from "../../../src/net/wire";
import { member } from "../operation";

const { ret } = keys.reply;

const always = (reply: WireFields) => member(() => reply);

export const emptyAnswers = {
  /** A mission that waits for its player. */
  /** The fishing catalogue. */
  [ops.fishing]: always({ [ret]: 1 }),
};
