// Starts the page: its long-lived objects, what they hear and tell, and the first screen.

import { Color } from "three";
import { loadCode } from "../../core/assets/code";
import { setRetryReporter } from "../../core/assets/load-retry";
import { keepAsking } from "../../core/assets/pictures";
import { keepAskingForTypefaces } from "../../core/assets/typefaces";
import { realClock } from "../../core/clock";
import { config } from "../../core/config";
import { setTouchUi } from "../../core/device";
import { englishOn, translate, translatePage } from "../../core/text";
import { makeImage } from "../../ui/kit/elements";
import { keepUiScale } from "../../ui/kit/scale";
import { publishSkinVariables, skinImage } from "../../ui/kit/skin";
import { keepThaiWords } from "../../ui/kit/thai-words";
import { showInAppBrowserBar } from "../../ui/touch/in-app-browser";
import { touchModeOn } from "../../ui/touch/touch-mode";
import { loadHeroes } from "../../world/heroes/heroes";
import { startResumeSaver } from "../mission/run-saver";
import { buildClient } from "./build-client";
import { characterViews } from "./character/character-views";
import type { Client, ClientState } from "./client";
import { makeDebugHook } from "./debug-hook";
import { startHudServices } from "./hud-services";
import { lobbySky } from "./lobby/lobby-backdrop";
import { playButtonSounds } from "./page/button-sounds";
import { awaitGamepad } from "./page/gamepad";
import { pageBox, pageImage } from "./page/page-elements";
import { isShown, sayLoading, showScreens, startScreens } from "./page/screens";
import { hearServer } from "./server-events";
import "./page/screens.css";

/** Milliseconds without another retry. */
const troubleEnds = 60_000;

export function startClient(): void {
  // Before anything is built that names a key.
  setTouchUi(touchModeOn());
  keepAskingForTypefaces();
  startScreens();
  translatePage();
  if (!englishOn) keepThaiWords();
  publishSkinVariables();
  showLogo();
  keepUiScale();

  const client = buildClient();
  const { engine, session, state, game, flow } = client;
  window.__brm = makeDebugHook(client);
  showInAppBrowserBar(pageBox("login"));
  hearServer(client);
  session.onFriends = (friends) => {
    game.friends = friends;
    characterViews.call();
  };
  if (config.nativeApp) openAppShell(state);
  tellOfRetries(client);

  playButtonSounds();
  loadHeroes(config.assetBase).catch(() => {});
  flow.openLogIn();
  flow.watchLine();
  flow.keepResumeRecord();
  startResumeSaver({ session, getRun: () => state.mission });
  startHudServices(client);
  awaitGamepad(client);
  if (!flow.logInByTicket() && flow.resumeAfterReload()) return;
  showScreens("login");
  engine.scene.background = new Color(lobbySky);
  afterFirstPaint(() => {
    if (isShown("login")) client.lobbyScene().orbit();
  });
}

/** Files fail in crowds, and some for long: the chat says each line once for all of them. */
function tellOfRetries(client: Client): void {
  let last = Number.NEGATIVE_INFINITY;
  let told = 0;
  setRetryReporter((n, max) => {
    // A lost line has words of its own.
    if (client.session.net.state !== "ok") return;
    const text = translate("การเชื่อมต่อขัดข้อง กำลังลองใหม่... ({n}/{max})", { n, max });
    if (isShown("loading")) {
      sayLoading(text);
      return;
    }
    const now = realClock.now();
    if (now - last > troubleEnds) told = 0;
    last = now;
    if (n <= told) return;
    told = n;
    client.chat?.system(text);
  });
}

/** What takes up the page's time waits until there is something to read and to type into. */
function afterFirstPaint(fn: () => void): void {
  const observer = new PerformanceObserver((list) => {
    if (list.getEntriesByName("first-contentful-paint").length === 0) return;
    observer.disconnect();
    fn();
  });
  observer.observe({ type: "paint", buffered: true });
}

/** Only the phone app needs its shell, and plays on without it when it doesn't come. */
function openAppShell(state: ClientState): void {
  // A new page would also lose a hero who is being made, and the way into a town.
  const inPlay = () =>
    state.town !== null || state.mission !== null || isShown("create") || isShown("loading");
  loadCode(() => import("../../ui/phone-app/app-shell"))
    .then(({ installApp }) => installApp({ inPlay }))
    .catch((error: unknown) => console.error("[app]", error));
}

/** The game's name stands in for its picture until that has come, and when it doesn't. */
function showLogo(): void {
  for (const id of ["loginlogo", "lobbylogo"]) {
    const name = pageBox(id);
    const picture = makeImage(skinImage("title/gamelogo"));
    picture.alt = name.textContent ?? "";
    picture.addEventListener("load", () => name.replaceChildren(picture));
  }
  keepAsking(pageImage("rememberck")).src = skinImage("login/login_check");
}
