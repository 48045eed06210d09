// The keeper at the left of the screen while his window is open. The HUD makes way for both.
import { makeElement } from "../../../kit/elements";
import type { GameWindow } from "../../shared/game-window";
import { placedImage } from "../../shared/placing";
import { designHeight, portraitRoom } from "./placement";
import "./npc-window.css";

export type Portrait = readonly [picture: string, width: number, height: number, y: number];

/** By the type of the board's keeper. */
export const missionBoardPortraits: readonly Portrait[] = [
  ["redpandasit", 512, 512, 512],
  ["skunk", 326, 610, 414],
];

export function portraitBox(portrait?: Portrait): HTMLElement {
  const box = makeElement("div", "ng-portrait");
  if (!portrait) return box;
  const [picture, width, height, y] = portrait;
  box.append(placedImage(`res/gamegui/story/characters/${picture}`, [0, y, width, height]));
  return box;
}

/** Hides the HUD while a keeper's layer is on the page; to be called whenever one has come or gone. */
export function markKeeperOnPage(): void {
  document.body.classList.toggle("npcwin", document.querySelector(".npcgui") !== null);
}

/** Gives a window with a frame of its own its keeper. */
export function withNpcPortrait<T extends Pick<GameWindow, "scope">>(window: T, portrait?: Portrait): T {
  if (!portrait) return window;
  const layer = makeElement("div", "npcgui keeper");
  const box = portraitBox(portrait);
  layer.append(box);
  const place = (): void => {
    layer.style.setProperty("--ngs", String(innerHeight / designHeight));
    box.hidden = innerWidth - Math.min(innerHeight, innerWidth) < portraitRoom;
  };
  place();
  document.body.append(layer);
  markKeeperOnPage();
  window.scope.listen(globalThis, "resize", place);
  window.scope.add(() => {
    layer.remove();
    markKeeperOnPage();
  });
  return window;
}
