// The keeper who stands at the left of the screen while his window is open.
import { makeElement } from "../../kit/elements";
import type { GameWindow } from "./game-window";
import { placedImage } from "./placing";
import "./npc-portrait.css";

/** The picture's name, its size and its top on a canvas 1024 high. */
export type NpcPortrait = readonly [picture: string, width: number, height: number, top: number];

/** By the type of the missions' keeper. */
export const missionBoardPortraits: readonly NpcPortrait[] = [
  ["redpandasit", 512, 512, 512],
  ["skunk", 326, 610, 414],
];

const canvas = 1024;
/** Pixels beside the window without which he would only be in the way. */
const leastRoom = 200;
const openClass = "npcwin";

export function withNpcPortrait<T extends GameWindow>(opened: T, portrait: NpcPortrait | undefined): T {
  if (!portrait) return opened;
  const [picture, width, height, top] = portrait;
  const layer = makeElement("div", "npcgui");
  const box = makeElement("div", "ng-portrait");
  box.append(placedImage(`res/gamegui/story/characters/${picture}`, [0, top, width, height]));
  layer.append(box);
  const fit = (): void => {
    layer.style.setProperty("--ngs", String(innerHeight / canvas));
    box.hidden = innerWidth - Math.min(innerHeight, innerWidth) < leastRoom;
  };
  fit();
  document.body.append(layer);
  document.body.classList.add(openClass);
  opened.scope.listen(window, "resize", fit);
  opened.scope.add(() => {
    layer.remove();
    document.body.classList.toggle(openClass, document.querySelector(".npcgui") !== null);
  });
  return opened;
}
