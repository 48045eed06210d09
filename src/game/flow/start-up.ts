// Builds what lives as long as the page, hands it to each other, and shows the log-in screen.
import { realClock } from "../../core/clock";
import { config } from "../../core/config";
import { translatePage } from "../../core/text";
import { GameSession } from "../../net/session";
import { setCommunityLinks } from "../../ui/account/community-links";
import { makeAccountTopBar } from "../../ui/account/top-bar";
import { installChatBubbles } from "../../ui/chat/chat-bubbles";
import { randomGuideTip } from "../../ui/guide/guide-text";
import { Hud } from "../../ui/hud/hud";
import { StatusChip } from "../../ui/hud/status-chip";
import { TeamPanel } from "../../ui/hud/team-panel";
import { makeImage } from "../../ui/kit/elements";
import { keepUiScale } from "../../ui/kit/scale";
import { publishSkinVariables, skinImage } from "../../ui/kit/skin";
import { installPageWatch } from "../../ui/page-watch";
import { audioPlayer } from "../../world/audio";
import { RenderEngine } from "../../world/engine";
import { loadHeroes } from "../../world/heroes";
import { retryNoticeText, setRetryReporter } from "../../world/load-retry";
import { soundDirector } from "../../world/sound-director";
import { loadGuiLines } from "../rules/npc-lines";
import { playButtonSounds } from "./button-sounds";
import { makeCharacters } from "./character-screen";
import type { Client, ClientState, Flow, GameRecord, LobbyScene, TownFlow } from "./client";
import { startHudServices } from "./hud-services";
import { countLoads } from "./load-progress";
import { lobbyBackdrop } from "./lobby-backdrop";
import { makeLogIn } from "./log-in";
import { pageBox, pageImage } from "./page-elements";
import { hearServer } from "./page-events";
import { makeRecovery } from "./recovery";
import { makeResume } from "./resume";
import { isShown, keepScreenCompany, sayLoading, showScreens, startLoadBytes } from "./screens";
import { makeTownFlow } from "./town";
import "../../ui/styles/screens.css";

declare global {
  interface Window {
    /** For a look inside from the console, and for the phone app's shell. */
    __brm?: Record<string, unknown>;
  }
}

const newState = (): ClientState => ({
  slots: [],
  selected: 0,
  stage: null,
  town: null,
  login: "",
  heading: null,
});

const newGame = (): GameRecord => ({
  ch: null,
  townId: null,
  data: null,
  gil: 0,
  bag: [],
  guild: null,
  guildOwner: 0,
  friends: [],
});

export function startClient(): void {
  keepScreenCompany({ topBar: makeAccountTopBar(), tip: randomGuideTip });
  countLoads();
  startLoadBytes();
  translatePage();
  publishSkinVariables();
  keepUiScale();

  const client = buildClient();
  const { engine, session, state, game, flow, hud } = client;
  window.__brm = {
    engine,
    session,
    state,
    game,
    hud,
    links: setCommunityLinks,
    pagewatch: installPageWatch(engine.canvas, { app: config.nativeApp }),
    enterTown: (...args: Parameters<TownFlow["enterTown"]>) => flow.enterTown(...args),
    lost: () => session.close(),
  };
  hearServer(client);
  session.onFriends = (friends) => {
    game.friends = friends;
  };
  if (config.nativeApp) openAppShell(state);
  setRetryReporter((retry, retries) => {
    const text = retryNoticeText(retry, retries);
    if (isShown("loading")) sayLoading(text);
    else client.chat?.system(text);
  });

  showLogo();
  playButtonSounds();
  loadHeroes(config.assetBase).catch(() => {});
  void loadGuiLines();
  flow.openLogIn();
  flow.watchLine();
  flow.keepResumeRecord();
  startHudServices(client);
  if (!flow.logInByTicket() && flow.resumeAfterReload()) return;
  showScreens("login");
  // The log-in screen is painted before the scene behind it takes up the page's time.
  requestAnimationFrame(() =>
    realClock.setTimeout(() => {
      if (isShown("login")) client.lobbyScene().orbit();
    }, 0),
  );
}

/** Only the phone app needs its shell, and plays on without it when it doesn't come. */
function openAppShell(state: ClientState): void {
  import("../../ui/app/app-shell")
    .then(({ installApp }) => installApp({ inPlay: () => state.town !== null }))
    .catch((error: unknown) => console.error("[app]", error));
}

/** The long-lived objects, and the flow through which the files of this folder call each other. */
function buildClient(): Client {
  const engine = new RenderEngine(pageBox("view"));
  soundDirector.init(engine);
  const session = new GameSession(config.serverUrl);
  const state = newState();
  const hudRoot = pageBox("gui");
  const hud = new Hud(hudRoot, { engine, session });
  hud.teamPanel = new TeamPanel(hudRoot);
  const chip = new StatusChip(hud.scorebar, {
    engine,
    session,
    where: () => ({ town: state.town?.id ?? null }),
  });
  // Filled below; each part finds the others in it once the page has started.
  const flow = {} as Flow;
  let lobby: LobbyScene | null = null;
  const client: Client = {
    engine,
    session,
    hud,
    chip,
    state,
    game: newGame(),
    flow,
    chat: null,
    lobbyScene() {
      if (!lobby) {
        lobby = lobbyBackdrop(engine, config.assetBase);
        soundDirector.setMap(null);
        audioPlayer.music("Overture");
      }
      return lobby;
    },
    dropLobbyScene() {
      lobby?.dispose();
      lobby = null;
    },
  };
  installChatBubbles({ here: () => state.town, me: () => client.game.ch?.name });
  hud.onChatName = (name) => client.chat?.whisperTo(name);
  Object.assign(
    flow,
    makeLogIn(client),
    makeRecovery(client),
    makeResume(client),
    makeCharacters(client),
    makeTownFlow(client),
  );
  return client;
}

/** The game's name stands in for its picture until that has come, and when it doesn't. */
function showLogo(): void {
  for (const id of ["loginlogo", "lobbylogo"]) {
    const name = pageBox(id);
    const picture = makeImage(skinImage("title/gamelogo"));
    picture.alt = name.textContent ?? "";
    picture.addEventListener("load", () => name.replaceChildren(picture));
  }
  pageImage("rememberck").src = skinImage("login/login_check");
}
