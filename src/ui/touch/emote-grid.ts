// Every emote on one sheet.
import { translate } from "../../core/text";
import { actionButton, makeElement, makeImage } from "../kit/elements";
import { closeLayer, openLayer } from "./layers";
import type { PlayOptions } from "./types";

export function toggleEmoteGrid({ emotes, playEmote, hud, screen }: PlayOptions): void {
  if (closeLayer("temo")) return;
  const grid = makeElement("div", "temo-grid");
  for (const { slot, name, des, icon } of emotes()) {
    const play = (): void => {
      closeLayer("temo");
      if (!playEmote(slot)) hud.gameMessage(translate("ทำท่าทางไม่ได้ตอนนี้"));
    };
    const button = actionButton("", play, "temo-i");
    button.title = des || name;
    button.append(makeImage(icon), makeElement("span", null, name));
    grid.append(button);
  }
  if (grid.childElementCount > 0) openLayer("temo", screen, grid);
}
