// The button that floats over a herb or a treasure box. It hangs below its point, and is twice as wide as high.

import { put } from "../pictures/draw";
import { button } from "../pictures/frames";
import { hang } from "../pictures/gallery";
import { withHover } from "../pictures/keeper-skin";
import { sign } from "../pictures/signs";
import type { Recipe } from "../recipe";

const take = (over: boolean): string =>
  put(button(0, 0, 52, 40, "", { over, r: 19 }) + sign("hand", 11, 3, 30), { x: 71, y: 36, scale: 2.2 });

export const recipe: Recipe = {
  name: "pictures-finds",
  make: (out) => hang(out, withHover("gamewindow/targetarea/targeticon", 256, 128, take)),
};
