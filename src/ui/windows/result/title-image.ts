// The large words that cover the page for a moment when a mission ends.

import { translate } from "../../../core/text";
import type { Lifetime } from "../../../world/engine/lifetime";
import { bodyClasses } from "../../kit/class-names";
import { makeImage } from "../../kit/elements";
import { markWhileShown } from "../../kit/shown-marks";
import { skinImage } from "../../kit/skin";
import { titleNames } from "./signs";

export type TitleName = keyof typeof titleNames;

/** When `life` ends sooner, the picture goes and nothing follows. */
export function showTitleImage(name: TitleName, seconds: number, then: () => void, life: Lifetime): void {
  const image = makeImage(skinImage(`title/${name}`), `rw-title ${name}`);
  image.alt = translate(titleNames[name]);
  document.body.append(image);
  const unmark = markWhileShown(image, bodyClasses.withTitle);
  const remove = life.own(() => {
    image.remove();
    unmark();
  });
  life.later(seconds, () => {
    remove();
    then();
  });
}
