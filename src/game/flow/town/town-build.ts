// Builds a town around the played character, tells the server, and shows it. Loaded only when a town is entered.

import { type Object3D, Vector3 } from "three";
import { config } from "../../../core/config";
import { ownValue, textOr } from "../../../core/read";
import { Settings } from "../../../core/settings";
import { translate, translateAny } from "../../../core/text";
import { askAgain } from "../../../net/ask-again";
import { inRoom } from "../../../net/current-room";
import { resendPendingMallBuy } from "../../../net/pending/mall-purchase";
import { CollisionWorld } from "../../../world/collision/collision";
import { linkScene } from "../../../world/graphics/programs";
import { applyMapSky, leaveSky, loadMapSky } from "../../../world/graphics/sky";
import { type SnowField, snowField } from "../../../world/graphics/snow-field";
import { townSwatches } from "../../../world/graphics/swatches";
import { buildHeroFromLook, type HeroModel } from "../../../world/heroes/heroes";
import { makeNametag } from "../../../world/labels/nametags";
import { Mount } from "../../../world/mounts/mounts";
import { PetFollower } from "../../../world/pets";
import { PlayerController } from "../../../world/player/controller";
import { RemotePlayers } from "../../../world/remotes/remotes";
import type { LoadedScene } from "../../../world/scene/scene";
import { audioPlayer } from "../../../world/sound/audio";
import { watchSounds } from "../../../world/sound/player-sounds";
import { soundDirector } from "../../../world/sound/sound-director";
import type { CharacterSlot } from "../../rules/characters/characters";
import { bagFrom } from "../../rules/items/items";
import { shownFashion } from "../../rules/items/looks";
import { loadGuiLines } from "../../rules/npcs/npc-lines";
import { loadStaticData, type StaticData, type StaticTown } from "../../rules/static-data";
import { syncAccountLists } from "../character/account-lists";
import { loadPetLevels } from "../character/bag-state";
import { townRunSpeed } from "../character/character-views";
import { hearEmotes } from "../character/emotes";
import { syncGearSets } from "../character/gear-sets";
import { loadGuildFor } from "../character/own-guild";
import { rebuildModel } from "../character/wearing";
import type { Client, TownArrival } from "../client";
import { eventsOf } from "../events";
import { loadFishingCatalog, startFishing } from "../fishing/town-fishing";
import { openKeptResult } from "../mission/kept-result";
import { hearMissionStart } from "../mission/start-event";
import { openChat } from "../open-chat";
import { ownTagFields } from "../own-name-tag";
import { pageBox } from "../page/page-elements";
import { showScreens } from "../page/screens";
import type { Entry } from "../place-entry";
import { questSteps } from "../quests/quest-steps";
import { followQuests, showQuestsInTown } from "../quests/quests";
import { tellOfLostDeal } from "../recovery/lost-deal";
import { applyStaffLook } from "../social/staff-look";
import { offerQuickMenu } from "../windows/quick-menu";
import { keepTownMap, loadTownMap } from "./kept-map";
import { loadExchangeNpcs } from "./npc-services";
import { hookMountEffects, townEffects, townItemEffects } from "./town-effects";
import { greetPlayer, setUpHudFor, showMapDots } from "./town-hud";
import { TownInteraction } from "./town-interaction";
import { type Arrival, findArrival, hideStartMarkers, startNameFrom } from "./town-map";
import { hearInvitations } from "./town-notices";
import { TownPlayers } from "./town-players";
import { watchStalls } from "./town-stalls";
import { TownTalk } from "./town-talk";

const { assetBase, townTable, guildTownId } = config;
/** Milliseconds. In a full town the answers may come late, while the page is busy with everything else. */
const entryPatience = 20_000;
/** Metres. */
const strideAside = 0.4;
/** So turned, any number of places lie apart. */
const goldenAngle = Math.PI * (3 - Math.sqrt(5));
const emptyTown: StaticTown = { start: {}, interact: [] };

/** Everything that one entry is about. */
export interface Visit {
  readonly client: Client;
  readonly entry: Entry;
  readonly ch: CharacterSlot;
  readonly townId: number;
  /** The town that the player comes from on foot. */
  readonly fromTownId: number | null;
  readonly arrival: TownArrival;
}

/** What has come over the network, put together. */
interface Ground extends Arrival {
  readonly map: LoadedScene;
  readonly nav: CollisionWorld;
  readonly avatar: HeroModel;
  readonly data: StaticData;
  readonly town: StaticTown;
}

export async function buildTown(visit: Visit): Promise<void> {
  const { client, entry, ch, townId } = visit;
  const { engine, session, hud, state, game } = client;
  const { scope } = entry;
  const place = ownValue(townTable, townId);
  if (!place) throw new Error(`town ${townId}`);
  audioPlayer.music(place.map);
  soundDirector.setMap(place.map);
  void loadGuiLines();
  const askInvitations = hearInvitations(client, scope);
  const ground = await loadGround(visit, place.map);
  const { map, nav, town } = ground;

  hookMountEffects(client);
  hearEmotes(client, scope);
  startSnow(visit);
  followDaylight(visit);
  // In a town only a mission room makes a team.
  openChat(client, scope, ch, { team: inRoom });
  hearMissionStart(client, scope);
  void client.chip.poll();
  let showOthers = (): void => {};
  const modelsAfter = new Promise<void>((show) => {
    showOthers = show;
  });
  const remotes = new RemotePlayers({
    engine,
    session,
    assets: assetBase,
    nav,
    myUid: session.uid,
    modelsAfter,
  });
  scope.add(() => remotes.dispose());
  // From here on the server may tell of changes.
  Object.assign(game, { ch, townId, data: ground.data });
  // Until then the server tells of those who come to the place that he leaves.
  remotes.myActor = await enterOnServer(visit, ground, () => remotes.forgetAll());
  syncCharacterName(client, ch);
  syncAccountLists(client);
  applyStaffLook(client);
  void loadExchangeNpcs(client);
  const guildRead = loadGuildFor(client, ch);
  const belongings = Promise.all([
    askAgain(session.net, () => session.bag(entryPatience)),
    loadFishingCatalog(session, ground.data, entryPatience),
    followQuests(client, ground.data),
    guildRead,
  ]);
  void belongings.catch(() => {}).then(showOthers);

  const player = makePlayer(visit, ground);
  watchSounds(player, ch.race, remotes, scope);
  const pet = new PetFollower({ engine, owner: player, getNav: () => nav, code: ch.pet });
  scope.add(() => pet.dispose());
  const ride = new Mount({ engine, owner: player, race: ch.race, skin: ch.skin, local: true });
  scope.add(() => ride.dispose());
  ch.mount = "";

  const [bag, catalog] = await entry.after(belongings);
  game.gil = bag.gil ?? game.gil;
  game.bag = bagFrom(bag.table, bag.blob);
  player.setTag(makeNametag(ownTagFields(client)));
  const talk = new TownTalk(client, player, scope);
  const interact = startInteraction(visit, town, player, talk);

  const scene = textOr(town["scene"]);
  const effects = townEffects(client, entry);
  state.town = {
    id: townId,
    scene,
    player,
    remotes,
    pet,
    ride,
    map,
    nav,
    interact,
    talk,
    effects,
    itemTimeouts: new Map(),
    itemFx: townItemEffects(client, entry),
  };
  setUpHudFor(client, ch);
  void syncGearSets(client, ch);
  void loadPetLevels(client);
  showMapDots(client, state.town);
  state.town.players = new TownPlayers(client, state.town, scope);
  state.town.stalls = watchStalls(client, state.town, scope);
  showQuestsInTown(client, scope);
  scope.add(() => {
    state.town = null;
    hud.mapSource = null;
    hud.target.set(null);
    hud.setQuick(null);
  });
  state.town.fishing = startFishing(client, state.town, catalog, scope);
  await entry.after(linkScene(client, townSwatches()));
  offerQuickMenu(client);
  greetPlayer(client, translateAny(place.name));
  void resendPendingMallBuy(client);
  tellOfLostDeal(client);
  questSteps(client).show();
  showScreens("hud");
  askInvitations();
  void eventsOf(client).enterTown();
  void openKeptResult(client);
  if (ground.avatar.lacks) void rebuildModel(client);
  if (inRoom()) client.flow.expectMission();
}

/** Loads everything at once, and puts the map into the scene. */
async function loadGround(visit: Visit, mapName: string): Promise<Ground> {
  const { client, entry, ch, townId } = visit;
  const { engine } = client;
  const [map, avatar, data, sky] = await entry.after(
    Promise.all([
      loadTownMap(mapName, { stale: () => entry.stale }),
      buildHeroFromLook(assetBase, ch.race, ch.equipment, ch.skin, shownFashion(ch)),
      loadStaticData(),
      loadMapSky(assetBase, mapName),
    ]),
  );
  keepTownMap(mapName, map);
  applyMapSky(engine, sky);
  entry.scope.add(leaveSky);
  engine.scene.add(map.root);
  entry.scope.add(() => map.root.removeFromParent());
  entry.scope.add(engine.onUpdate((dt) => map.update(dt)));
  hideStartMarkers(map.root);
  const town = ownValue(data.towns, townId) ?? emptyTown;
  const nav = new CollisionWorld(map.root);
  return { map, avatar, data, town, nav, ...standingPlace(visit, map.root, town, nav) };
}

/** Where the player arrives: a spot that he comes back to, or the start point on his way. */
function standingPlace(
  { client, fromTownId, arrival }: Visit,
  root: Object3D,
  town: StaticTown,
  nav: CollisionWorld,
): Arrival {
  const { spot } = arrival;
  const kept = spot ? new Vector3(spot.x, spot.y + 1, spot.z) : null;
  const start = findArrival(root, town, startNameFrom(town, fromTownId), kept);
  const { position } = start;
  position.y = nav.standAt(position.x, position.y, position.z);
  if (!kept) stepAside(position, nav, client.session.uid);
  return start;
}

/** Everybody has a place of his own round a start point, so that nobody arrives inside another one. */
function stepAside(position: Vector3, nav: CollisionWorld, uid: number): void {
  const angle = uid * goldenAngle;
  const way = { x: strideAside * Math.sin(angle), z: strideAside * Math.cos(angle) };
  for (let left = 3 + (uid % 3); left > 0 && nav.move(position, way); left--);
}

/** Gives the own actor number. */
async function enterOnServer(visit: Visit, { position, yaw }: Ground, hasLeft: () => void): Promise<number> {
  const { client, entry, ch, townId, arrival } = visit;
  const { session } = client;
  const goIn = async (): Promise<number> => {
    // The next place may have been asked for while this one was silent.
    if (entry.stale) throw new Error("left");
    return session.enterTown(
      townId,
      ch.cid,
      { x: position.x, y: position.y, z: -position.z },
      { x: -Math.sin(yaw), z: Math.cos(yaw) },
      townId === guildTownId ? 0 : (arrival.channel ?? Settings.channel ?? 0),
      hasLeft,
    );
  };
  const actor = await entry.after(askAgain(session.net, goIn));
  if (actor === 0) throw new Error(translate("เซิร์ฟเวอร์ไม่ให้เข้าเมืองนี้"));
  return actor;
}

function makePlayer({ client, entry }: Visit, { nav, avatar, position, yaw }: Ground): PlayerController {
  const { engine, session } = client;
  const player = new PlayerController({ engine, nav, avatar, session, position, camYaw: yaw, town: true });
  entry.scope.add(() => player.dispose());
  player.runBase = () => townRunSpeed;
  return player;
}

/** Lets the player talk to the town's people and walk out through its exits. */
function startInteraction(
  visit: Visit,
  town: StaticTown,
  player: PlayerController,
  talk: TownTalk,
): TownInteraction {
  const { client, entry, ch, townId } = visit;
  const interact = new TownInteraction({
    engine: client.engine,
    player,
    town,
    prompt: pageBox("prompt"),
    onTalk(npc) {
      if (!talk.busy) talk.talk(npc);
    },
    onExit(exit) {
      if (ownValue(townTable, exit.town)) void client.flow.enterTown(ch, exit.town, townId);
      else client.chat?.system(translate("ทางนี้ยังไม่เปิดในเวอร์ชันเบราว์เซอร์"));
    },
  });
  entry.scope.add(() => interact.dispose());
  return interact;
}

let snow: SnowField | null = null;

/** Snow falls for players who have asked for it. */
function startSnow({ client: { engine }, entry }: Visit): void {
  snow ??= snowField(engine);
  const { update } = snow;
  entry.scope.add(() => update(0, false));
  entry.scope.add(engine.onUpdate((dt) => update(dt, Settings.townSnow)));
}

/** Sky and light follow the hour that the player has chosen for towns. */
function followDaylight({ client: { engine, graphics }, entry }: Visit): void {
  const { daylight } = graphics;
  entry.scope.add(() => daylight.step(null));
  entry.scope.add(engine.onUpdate(() => daylight.step(entry)));
}

/** A player may have been renamed since the character list was read. */
function syncCharacterName({ session, chat }: Client, ch: CharacterSlot): void {
  const name = session.charName;
  if (!name || name === ch.name) return;
  ch.name = name;
  if (chat) chat.me = name;
}
