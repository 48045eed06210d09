// A town with nothing but its world: the map, the player, his pet and mount, and everybody else who is there.
// ?race=wlf&map=town30&look=w_wlf1&pet=p_lcr1&mount=o_all1, and &server=ws://... to meet others.
import { Vector3 } from "three";
import { config } from "../../src/core/config";
import { raceStartStats } from "../../src/game/rules/characters/start-stats";
import { subs } from "../../src/net/codes";
import { GameSession } from "../../src/net/session/session";
import { CollisionWorld } from "../../src/world/collision/collision";
import { RenderEngine } from "../../src/world/engine/engine";
import { applyMapSky, loadMapSky } from "../../src/world/graphics/sky";
import { buildHeroFromLook } from "../../src/world/heroes/heroes";
import { makeNametag } from "../../src/world/labels/nametags";
import { installOverlay } from "../../src/world/labels/overlay";
import { Mount } from "../../src/world/mounts/mounts";
import { PetFollower } from "../../src/world/pets";
import { PlayerController } from "../../src/world/player/controller";
import { RemotePlayers } from "../../src/world/remotes/remotes";
import { loadMap } from "../../src/world/scene/scene";

const query = new URLSearchParams(location.search);
const race = query.get("race") ?? "wlf";
const name = query.get("map") ?? "town30";
const view = document.querySelector<HTMLElement>("#view");
if (!view) throw new Error("The page has no view");
const engine = new RenderEngine(view);
installOverlay(engine);

const { assetBase } = config;
const [map, sky, avatar] = await Promise.all([
  loadMap(assetBase, name),
  loadMapSky(assetBase, name),
  buildHeroFromLook(assetBase, race, query.get("look") ?? "", 100),
]);
applyMapSky(engine, sky);
engine.scene.add(map.root);
engine.onUpdate((dt) => map.update(dt));
const nav = new CollisionWorld(map.root);

const start = map.root.getObjectByName("StartPoint1");
const position = start?.getWorldPosition(new Vector3()) ?? new Vector3();
position.x += Number(query.get("beside") ?? 0);
position.y = nav.standAt(position.x, position.y, position.z);
start?.traverse((node) => {
  node.visible = false;
});

const session = new GameSession(query.get("server") ?? "ws://localhost/none");
const remotes = new RemotePlayers({ engine, session, assets: assetBase, nav, myUid: -1 });

/** A guest with a new character of the page's race. */
async function enterTown(): Promise<void> {
  await session.connect();
  const guest = await session.account(subs.account.makeGuest);
  await session.logIn(guest.name ?? "", guest.pwd ?? "", { byHand: true });
  const ownName = (await session.nameSuggest(race)) ?? "Somebody";
  const hero = await session.createCharacter(1, ownName, race, 100, raceStartStats(race));
  await session.relog();
  const { x, y, z } = position;
  remotes.myActor = await session.enterTown(30, hero.cid, { x, y, z: -z });
}
if (query.has("server")) await enterTown();

const player = new PlayerController({
  engine,
  nav,
  avatar,
  session: query.has("server") ? session : { move: () => {} },
  position,
  camYaw: 0,
  town: true,
});
player.setTag(makeNametag({ name: session.charName ?? "Wren", level: 1 }));
const pet = new PetFollower({ engine, owner: player, getNav: () => nav, code: query.get("pet") });
const mount = new Mount({ engine, owner: player, race, local: true });

/** Gets on a mount, or off it with an empty code. */
async function ride(code: string): Promise<boolean> {
  const shown = await mount.set(code);
  player.setDrive(mount.drive, shown && !mount.drive ? mount.runSpeed : null);
  return shown;
}
await ride(query.get("mount") ?? "");

const town = { engine, map, nav, player, pet, mount, remotes, session, ride };
export type TownPage = typeof town;
Object.assign(window, { town, ready: true });
