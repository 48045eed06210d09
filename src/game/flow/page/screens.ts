// The six screens that lie over the 3D view: which of them are shown, and what the loading screen says.
import { openPicture } from "../../../core/assets/pictures";
import { realClock } from "../../../core/clock";
import { randomInt } from "../../../core/random";
import { type AccountTopBar, makeAccountTopBar } from "../../../ui/account/top-bar";
import { setVariable, showText } from "../../../ui/kit/show";
import { skinImage } from "../../../ui/kit/skin";
import { randomGuideTip } from "../../../ui/windows/guide/guide-text";
import { dropFinishedLoads, loaderProgress } from "./load-progress";
import { pageBox } from "./page-elements";

const screenIds = ["login", "chars", "create", "loading", "hud", "down"] as const;
export type ScreenId = (typeof screenIds)[number];

const splashImages = 12;
/** Smaller loads are over before anybody has read the numbers. */
const worthCounting = 1_000_000;
const countEvery = 200;

/** Goes along with the screens without being one of them. */
let topBar: AccountTopBar | null = null;

/** Makes what belongs to the screens for the page's life. */
export function startScreens(): void {
  topBar = makeAccountTopBar();
  realClock.setInterval(drawLoadBytes, countEvery);
}

export const isShown = (id: ScreenId): boolean => !pageBox(id).hidden;

/** Shows exactly these screens. */
export function showScreens(...ids: ScreenId[]): void {
  const lobby = ids.some((id) => id === "login" || id === "chars" || id === "create");
  topBar?.shown(lobby, ids.includes("login"));
  const loading = ids.includes("loading");
  if (loading && !isShown("loading")) {
    dropFinishedLoads();
    pageBox("loadbytes").classList.remove("on");
  }
  for (const id of screenIds) pageBox(id).hidden = !ids.includes(id);
  if (loading) dressLoadingScreen();
}

function dressLoadingScreen(): void {
  const picture = openPicture(skinImage(`loading/splashimage${randomInt(1, splashImages)}`));
  // Without a line none comes, and the last one stays.
  picture.addEventListener("load", () => {
    pageBox("loading").style.backgroundImage = `url("${picture.src}")`;
  });
  randomGuideTip()
    .then((tip) => showText(pageBox("loadtip"), tip))
    .catch(() => {});
}

/** The loading screen with a message, whatever was shown before. */
export function showLoading(message: string): void {
  showScreens("loading");
  sayLoading(message);
}

export const sayLoading = (message: string): void => showText(pageBox("loadmsg"), message);

const megabytes = (bytes: number): string => (bytes / 1_000_000).toFixed(1);

function drawLoadBytes(): void {
  if (!isShown("loading")) return;
  const { loaded, total, open } = loaderProgress();
  if (total <= worthCounting || open === 0) return;
  const counter = pageBox("loadbytes");
  counter.classList.add("on");
  setVariable(counter, "--p", `${Math.min(100, Math.round((100 * loaded) / total))}%`);
  if (counter.lastElementChild instanceof HTMLElement)
    showText(counter.lastElementChild, `${megabytes(loaded)} / ${megabytes(total)} MB`);
}
