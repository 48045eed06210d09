// Builds what lives as long as the page, hands it to each other, and shows the log-in screen.
import { config } from "../../core/config";
import { translatePage } from "../../core/text";
import { GameSession } from "../../net/session";
import { Hud } from "../../ui/hud/hud";
import { StatusChip } from "../../ui/hud/status-chip";
import { TeamPanel } from "../../ui/hud/team-panel";
import { keepUiScale } from "../../ui/kit/scale";
import { publishSkinVariables, skinImage } from "../../ui/kit/skin";
import { audioPlayer } from "../../world/audio";
import { RenderEngine } from "../../world/engine";
import { loadHeroes } from "../../world/heroes";
import { retryNoticeText, setRetryReporter } from "../../world/load-retry";
import { soundDirector } from "../../world/sound-director";
import { playButtonSounds } from "./button-sounds";
import type { Client, ClientState, Flow, GameRecord, TownFlow } from "./client";
import { makeCharacters } from "./first-characters";
import { countLoads } from "./load-progress";
import { makeLogIn } from "./log-in";
import { pageBox, pageElement, pageImage } from "./page-elements";
import { hearServer } from "./page-events";
import { makeRecovery } from "./recovery";
import { makeResume } from "./resume";
import { isShown, sayLoading, showScreens, startLoadBytes } from "./screens";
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
    enterTown: (...args: Parameters<TownFlow["enterTown"]>) => flow.enterTown(...args),
    lost: () => session.close(),
  };
  hearServer(client);
  session.onFriends = (friends) => {
    game.friends = friends;
  };
  setRetryReporter((retry, retries) => {
    const text = retryNoticeText(retry, retries);
    if (isShown("loading")) sayLoading(text);
    else client.chat?.system(text);
  });

  showLogo();
  playButtonSounds();
  loadHeroes(config.assetBase).catch(() => {});
  showScreens("login");
  client.lobbyScene()?.orbit();
  audioPlayer.music("Overture");

  flow.openLogIn();
  flow.watchLine();
  flow.keepResumeRecord();
  if (!flow.logInByTicket()) flow.resumeAfterReload();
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
  const client: Client = {
    engine,
    session,
    hud,
    chip,
    state,
    game: newGame(),
    flow,
    chat: null,
    lobbyScene: () => null,
    dropLobbyScene: () => {},
  };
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

function showLogo(): void {
  for (const id of ["loginlogo", "lobbylogo"]) pageImage(id).src = skinImage("title/gamelogo");
  pageImage("rememberck").src = skinImage("login/login_check");
  const signUp = pageElement("reglink", HTMLAnchorElement);
  signUp.href = `${config.siteBase}register${config.nativeApp ? "?from=app" : ""}`;
}
