// Starts a page of the rig, and hands the test what `window.__brm` doesn't reach.
import * as three from "three";
import { pageClock, realClock } from "../../../src/core/clock";
import { Settings, saveSettings } from "../../../src/core/settings";
import { startClient } from "../../../src/game/flow/start-up";
import { byteMap, typed } from "../../../src/net/wire";
import { GameWindow } from "../../../src/ui/windows/shared/game-window";
import { loadHeroes, loadHeroFile } from "../../../src/world/heroes/hero-files";

/** Each page has its own copy of every module: a test that imports one gets none of these. */
const inside = {
  three,
  pageClock,
  realClock,
  Settings,
  saveSettings,
  byteMap,
  typed,
  GameWindow,
  loadHeroes,
  loadHeroFile,
};
export type Inside = typeof inside;

Object.assign(window, { inside });
startClient();
