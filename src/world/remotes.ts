// The other players of a town or a mission: shown, moved and dressed as the server tells.
import type { Matrix4, Object3D } from "three";
import { Vector3 } from "three";
import { pageClock } from "../core/clock";
import { config } from "../core/config";
import { numberOr, textOr } from "../core/read";
import { Scope } from "../core/scope";
import { addOnVisible, Settings } from "../core/settings";
import { events, keys } from "../net/codes";
import type { CollisionWorld } from "./collision";
import type { RenderEngine } from "./engine";
import { makeGhost, makeSolid } from "./ghosts";
import { applyAccessoryVisibility, buildHeroFromLook, type HeroModel } from "./heroes";
import type { MotionPlayer } from "./motion";
import { Mount } from "./mounts";
import { makeNametag, type Nametag, tagGap } from "./nametags";
import { PetFollower } from "./pets";
import { platformMotion, turnOf } from "./player/platform";
import { easeHeight } from "./player/steps";
import { walkingRaces, walkingSpeed } from "./player/walking";
import { type EventSource, onActorEvent, onBatchPositions, type Payload } from "./remote-events";
import { disposeObjectTree } from "./scene";
import { turnBetween, wireDirection, wirePoint, wireYaw } from "./space";

/**
 * One record per actor, made by readPlayer and kept in byActor. Messages write target, vel and the
 * codes; update eases pos and yaw from them and copies the result to the body. The record exists
 * before its body does, so whoever uses avatar must expect null.
 */
export interface RemotePlayer {
  readonly actor: number;
  readonly uid: number;
  name: string;
  readonly level: number;
  /** The race code as received. */
  readonly race: string;
  /**
   * Null means that the server told no value, which is different from 0.
   */
  hp: number | null;
  /** The look and the fashion worn over it, as item codes. */
  look: string;
  fashion: string;
  guildTag: string;
  gmHidden: boolean;
  gm: number;

  /** Where the player is drawn: it eases toward the target. */
  readonly pos: Vector3;
  /** The last position told, carried on along the last speed. */
  readonly target: Vector3;
  /** The last position as it was told, and when. */
  readonly told: Vector3;
  toldAt: number;
  readonly vel: Vector3;
  yaw: number;
  /** The last speed told, and the last one above 0. */
  pace: number;
  /**
   * Keeps the gait known after a stop is told: pace is then 0, but the body still has a gap to
   * close.
   */
  runSeen: number;
  moving: boolean;

  /**
   * These stay null until show has run; ghostRoot is filled only while a body is drawn as a ghost.
   */
  avatar: HeroModel | null;
  label: Nametag | null;
  petFollower: PetFollower | null;
  ride: Mount | null;
  ghostRoot: Object3D | null;
  /** Codes that may come before there is a body to show them at. */
  petCode: string;
  mountCode: string;
  /**
   * Raised by each change of clothes, so that a slow build can tell that a later one has overtaken
   * it.
   */
  lookToken: number;
  /**
   * Null until the first update, so that the first comparison counts as a change and sets the
   * body's visibility.
   */
  shown: boolean | null;

  // Set by those who play skills, knock players out or turn them into something else.
  motion?: MotionPlayer | null;
  ko?: boolean;
  /** The player's own model, kept aside while another body is shown. */
  hero?: HeroModel | null;
  rideOn?: Object3D | null;
  rideAt?: Matrix4 | null;
}

export interface RemotePlayersOptions {
  engine: RenderEngine;
  session: EventSource;
  /** The asset server's address. */
  assets: string;
  nav: CollisionWorld;
  myUid: number;
}

type ChangeListener = (players: RemotePlayer[]) => void;

/**
 * A gap wider than this is jumped in position instead of being eased across.
 */
const jumpDistance = 15;
/** Nobody sees the feet of those farther away. */
const groundedWithin = 40;
/** Somebody told to be higher over the ground than this flies or falls. */
const onFootWithin = 1;
/**
 * Share of the gap closed per second: a frame of 0.05 s closes half of it.
 */
const followRate = 10;
const turnRate = 12;
/** A gap this wide still looks like walking. */
const restGap = 0.15;
/** Somebody whose page fell silent while he ran isn't carried on for ever. */
const longestSilence = 1000;

/**
 * Shared by the whole page and read in each update, so a switch shows on the next frame without
 * touching the players.
 */
let seesHidden = false;

/** Whether this page's player is staff, and so sees hidden colleagues as ghosts. */
export function setSeesHidden(on: boolean): void {
  seesHidden = on;
}

const readPoint = (payload: Payload, out: Vector3): Vector3 =>
  wirePoint(
    numberOr(payload.get(keys.move.x)),
    numberOr(payload.get(keys.move.y)),
    numberOr(payload.get(keys.move.z)),
    out,
  );

/**
 * Turns the first message about a player into a record with defaults for whatever is absent. The
 * direction 0, 0 has no angle, so such a player starts with yaw 0.
 */
function readPlayer(payload: Payload, actor: number): RemotePlayer {
  const number = (key: number, fallback = 0): number => numberOr(payload.get(key), fallback);
  const text = (key: number, fallback = ""): string => textOr(payload.get(key), fallback);
  // target and told are clones because the three points part ways: pos eases, target is carried
  // on, and told stays as received.
  const pos = readPoint(payload, new Vector3());
  const faceX = number(keys.move.directionX);
  const faceZ = number(keys.move.directionZ);
  return {
    actor,
    uid: number(keys.player.uid),
    name: text(keys.player.name, "?"),
    level: number(keys.player.level, 1),
    race: text(keys.player.race),
    hp: payload.has(keys.player.hp) ? number(keys.player.hp) : null,
    look: text(keys.player.equipment),
    fashion: text(keys.player.fashion),
    guildTag: text(keys.player.guild),
    gmHidden: Boolean(payload.get(keys.player.hidden)),
    gm: number(keys.player.badge),
    pos,
    target: pos.clone(),
    told: pos.clone(),
    toldAt: pageClock.now(),
    vel: new Vector3(),
    yaw: faceX !== 0 || faceZ !== 0 ? wireYaw(faceX, faceZ) : 0,
    pace: 0,
    runSeen: 0,
    moving: false,
    avatar: null,
    label: null,
    petFollower: null,
    ride: null,
    ghostRoot: null,
    petCode: text(keys.player.pet),
    mountCode: text(keys.player.mount),
    lookToken: 0,
    shown: null,
  };
}

export class RemotePlayers {
  readonly engine: RenderEngine;
  readonly assets: string;
  /**
   * Can be exchanged while players are shown: update reads it each frame, and pets ask for it
   * through getNav instead of keeping the first one.
   */
  nav: CollisionWorld;
  readonly myUid: number;
  /** The local player's own actor number, once the server has given it. */
  myActor: number | null = null;
  readonly byActor = new Map<number, RemotePlayer>();
  private readonly listeners = new Set<ChangeListener>();
  private readonly scope = new Scope();

  constructor({ engine, session, assets, nav, myUid }: RemotePlayersOptions) {
    this.engine = engine;
    this.assets = assets;
    this.nav = nav;
    this.myUid = myUid;
    const hear = (code: number, fn: (actor: number | null, payload: Payload | null) => void): void => {
      this.scope.add(onActorEvent(session, code, fn));
    };
    hear(events.player, (actor, payload) => void this.spawn(payload ?? new Map(), actor));
    hear(events.move, (actor, payload) => this.position(actor, payload));
    // Single positions and batches end in the same method as move events, so all three follow the
    // same rules.
    for (const stop of onBatchPositions(session, (actor, payload) => this.position(actor, payload))) {
      this.scope.add(stop);
    }
    hear(events.gone, (actor) => this.remove(actor));
    hear(events.petMount, (actor, payload) => this.takeAlong(actor, payload));
    hear(events.look, (actor, payload) => void this.relook(actor, payload));
    hear(events.names, (actor, payload) => this.staffLook(actor, payload));
    // Registered in the same scope as the events, so dispose ends both together.
    this.scope.add(engine.onUpdate((dt) => this.update(dt)));
  }

  /** Calls fn with all players after a change among them; gives back what ends that. */
  onChange(fn: ChangeListener): () => void {
    this.listeners.add(fn);
    return () => {
      this.listeners.delete(fn);
    };
  }

  emit(): void {
    // Listeners get a fresh array, so sorting or cutting it leaves byActor as it is.
    const players = [...this.byActor.values()];
    for (const fn of this.listeners) fn(players);
  }

  private find(actor: number | null): RemotePlayer | undefined {
    return actor === null ? undefined : this.byActor.get(actor);
  }

  /**
   * Compares the record and not just the number: an actor may have left and come back under the
   * same number while something was loading.
   */
  private isHere(player: RemotePlayer): boolean {
    return this.byActor.get(player.actor) === player;
  }

  async spawn(payload: Payload, of: number | null = null): Promise<void> {
    const actor = of ?? numberOr(payload.get(keys.frame.actor));
    // Leaves out the local player, known by actor number or by uid because the number may not have
    // been given yet, and anyone already listed.
    if (actor === this.myActor || payload.get(keys.player.uid) === this.myUid || this.byActor.has(actor))
      return;
    const player = readPlayer(payload, actor);
    // Listed before the wait, so that a second message doesn't build him twice, and positions,
    // clothes and leaving reach him while his body loads.
    this.byActor.set(actor, player);
    const { race, look, fashion } = player;
    const skin = numberOr(payload.get(keys.player.skin));
    let avatar: HeroModel;
    try {
      avatar = await buildHeroFromLook(this.assets, race, look, skin, fashion);
    } catch (error) {
      console.warn("avatar", race, error);
      return;
    }
    // He left during the build; the finished model belongs to nobody else, so it is disposed of
    // here.
    if (!this.isHere(player)) {
      disposeObjectTree(avatar.root);
      return;
    }
    this.show(player, avatar, textOr(payload.get(keys.player.displayName)));
    // He changed his clothes while the first ones were loading.
    if (player.look !== look || player.fashion !== fashion)
      void this.dress(player, player.look, player.fashion);
  }

  private show(player: RemotePlayer, avatar: HeroModel, owner: string): void {
    const { engine } = this;
    const { name, level, guildTag, gm, race, petCode, mountCode } = player;
    player.avatar = avatar;
    // While the body was loading, update skipped him and pos stayed behind, so he starts at the
    // latest target instead of sliding there.
    player.pos.copy(player.target);
    player.petFollower = new PetFollower({ engine, owner: player, getNav: () => this.nav, code: petCode });
    player.ride = new Mount({
      engine,
      owner: player,
      race: race.slice(0, 3).toLowerCase(),
      skin: avatar.skin,
    });
    // Pet and mount codes told during loading were kept on the record, so these are the latest
    // ones.
    if (mountCode) void player.ride.set(mountCode, { old: true });
    player.label = makeNametag({ name, level, owner, guild: guildTag, gm });
    this.putInScene(player, avatar, "root");
    this.emit();
  }

  private putInScene(player: RemotePlayer, model: HeroModel, clip: string): void {
    const { root, height } = model;
    root.position.copy(player.pos);
    root.rotation.set(0, player.yaw, 0);
    model.play(clip);
    if (player.label) {
      player.label.position.y = height + tagGap;
      // Adding the label to a new body also takes it off the old one, since an object has one
      // parent.
      root.add(player.label);
    }
    this.engine.scene.add(root);
  }

  /**
   * Takes in a told position. The body itself doesn't move here, except for a jump; movePlayer
   * brings it along frame by frame.
   */
  position(actor: number | null, payload: Payload | null): void {
    const player = this.find(actor);
    if (!player || !payload) return;
    const { target, told, vel } = player;
    // Overwrites target in place, while told keeps the previous point until the direction has been
    // worked out from the two.
    readPoint(payload, target);
    const speed = numberOr(payload.get(keys.move.speed)) / config.directionScale;
    player.pace = speed;
    if (speed > 0) player.runSeen = speed;
    let x = numberOr(payload.get(keys.move.directionX));
    let z = numberOr(payload.get(keys.move.directionZ));
    // Batches carry no direction: it is the way from the last point told to this one.
    if (!payload.has(keys.move.directionX)) [x, z] = wireDirection(told, target) ?? [0, 0];
    // Speed and direction both arrive scaled, hence the second division. If the scale were 100, a
    // told speed of 600 and a direction x of 100 would give 6 along x. The z axis is turned round
    // for the scene.
    vel.set(x, 0, -z).multiplyScalar(speed / config.directionScale);
    // Somebody who stops without a direction keeps facing the way he did.
    if (x !== 0 || z !== 0) player.yaw = wireYaw(x, z);
    // Must follow the direction above: copied earlier, both points would be the same and a batch
    // would give no direction.
    told.copy(target);
    player.toldAt = pageClock.now();
    // Easing over such a distance would show him racing through walls, so he is set down at the
    // new place.
    if (player.pos.distanceTo(target) > jumpDistance) player.pos.copy(target);
  }

  /** Pets and mounts come and go; the message names only what changed. */
  private takeAlong(actor: number | null, payload: Payload | null): void {
    const player = this.find(actor);
    if (!player || !payload) return;
    // An absent key leaves the pet as it is, while a key that is present replaces the code, even
    // before there is a follower to receive it.
    if (payload.has(keys.player.pet)) {
      player.petCode = textOr(payload.get(keys.player.pet));
      void player.petFollower?.set(player.petCode);
    }
    if (payload.has(keys.player.mount)) {
      player.mountCode = textOr(payload.get(keys.player.mount));
      void player.ride?.set(player.mountCode);
    }
  }

  private staffLook(actor: number | null, payload: Payload | null): void {
    const player = this.find(actor);
    if (!player || !payload) return;
    // Unlike the name, these two are rewritten by each message: without the hidden key he counts
    // as visible. The body follows in the next update, through updateVisibility.
    player.gmHidden = Boolean(payload.get(keys.player.hidden));
    player.gm = numberOr(payload.get(keys.player.badge));
    const named = payload.has(keys.player.name);
    if (named) player.name = textOr(payload.get(keys.player.name), player.name);
    player.label?.userData.set({
      gm: player.gm,
      ...(payload.has(keys.player.displayName) && { owner: textOr(payload.get(keys.player.displayName)) }),
      ...(named && { name: player.name }),
    });
    this.emit();
  }

  async relook(actor: number | null, payload: Payload | null): Promise<void> {
    const player = this.find(actor);
    // While hero holds his own model he wears another body, and new clothes would replace that
    // one.
    if (!player || !payload || player.hero) return;
    const look = textOr(payload.get(keys.player.equipment));
    const fashion = textOr(payload.get(keys.player.fashion));
    if (player.avatar) await this.dress(player, look, fashion);
    else {
      // His first body is still loading, and puts these on when it is there.
      player.look = look;
      player.fashion = fashion;
    }
  }

  /**
   * Builds the new body beside the old one, which stays in view until the swap. A failed build
   * leaves the old clothes on.
   */
  private async dress(player: RemotePlayer, look: string, fashion: string): Promise<void> {
    const { avatar } = player;
    if (!avatar) return;
    player.lookToken += 1;
    // If clothes A take token 1 and B takes 2 before A is ready, A finds 2 on the record and is
    // thrown away, whichever finishes first.
    const token = player.lookToken;
    const model = await buildHeroFromLook(this.assets, player.race, look, avatar.skin, fashion).catch(
      () => null,
    );
    if (!model) return;
    // All three may have changed during the wait: he may have left, been dressed anew or been
    // turned into something else.
    const wanted = this.isHere(player) && player.lookToken === token && !player.hero;
    if (wanted) {
      player.look = look;
      player.fashion = fashion;
      this.swapAvatar(player, model);
    } else disposeObjectTree(model.root);
  }

  /** Another body for a player: new clothes, or what a skill turned him into. */
  swapAvatar(player: RemotePlayer, model: HeroModel): void {
    // The ghost look belongs to the old root, so it is undone there first; the next update makes
    // the new body a ghost if he is still hidden.
    this.setGhost(player, false);
    const old = player.avatar?.root;
    if (old) {
      // updateVisibility sets visible only when shown changes, so without this copy a hidden
      // player would reappear with his new body.
      model.root.visible = old.visible;
      model.root.userData["farHidden"] = old.userData["farHidden"];
      old.removeFromParent();
    }
    player.avatar = model;
    // A walker may get the run clip here; chooseClip puts the gait right on the next frame.
    this.putInScene(player, model, player.moving ? "run" : "root");
    // Comes after putInScene, which has moved the label to the new body; disposed of earlier, the
    // old tree would take the label with it.
    disposeObjectTree(old);
  }

  remove(actor: number | null): void {
    const player = this.find(actor);
    if (!player) return;
    // Taken off the list before freeing, so a build still under way finds him gone and disposes of
    // its model.
    this.byActor.delete(player.actor);
    this.free(player);
    this.emit();
  }

  /**
   * Releases what the player shows, but leaves byActor and the listeners to the caller. It also
   * works for somebody whose body never came.
   */
  private free(player: RemotePlayer): void {
    this.setGhost(player, false);
    player.avatar?.root.removeFromParent();
    player.petFollower?.dispose();
    player.ride?.dispose();
    disposeObjectTree(player.avatar?.root);
  }

  setGhost(player: RemotePlayer, on: boolean): void {
    // The root that was made a ghost goes first, so that switching off restores that very body
    // even when avatar has changed since.
    const root = player.ghostRoot ?? player.avatar?.root;
    if (!root) return;
    if (on) makeGhost(root);
    else if (player.ghostRoot) makeSolid(root);
    player.ghostRoot = on ? root : null;
  }

  /**
   * The order matters: movement comes first, because the choice of clip looks at the gap that is
   * left, and only then are place and turn copied to the body.
   */
  update(dt: number): void {
    const now = pageClock.now();
    const petsShown = addOnVisible("pet", false);
    for (const player of this.byActor.values()) {
      const { avatar } = player;
      // Still loading, or the build failed: there is nothing to draw or move.
      if (!avatar) continue;
      this.updateVisibility(player, avatar, petsShown);
      // Squared distances save a root: 40 becomes 1600. Farther players get no collision world and
      // keep the eased height.
      const near = player.pos.distanceToSquared(this.engine.camera.position) < groundedWithin ** 2;
      movePlayer(player, now, dt, near ? this.nav : null);
      chooseClip(player, avatar, dt);
      const { root } = avatar;
      // yaw jumps with each message, while the body follows: in 0.05 s it makes 0.6 of the
      // remaining turn.
      root.rotation.y += turnBetween(root.rotation.y, player.yaw) * Math.min(1, turnRate * dt);
      root.position.copy(player.pos);
      avatar.mixer.update(dt);
    }
  }

  /**
   * Someone not hidden is shown solid; a hidden one is a ghost to staff and invisible to others.
   */
  private updateVisibility(player: RemotePlayer, avatar: HeroModel, petsShown: boolean): void {
    const { root } = avatar;
    const shown = !player.gmHidden || seesHidden;
    const ghost = player.gmHidden && seesHidden;
    if (player.label) player.label.visible = Settings.nameTags && shown;
    // Written only on a change, so that a visibility set elsewhere on the root isn't overruled in
    // each frame.
    if (shown !== player.shown) {
      player.shown = shown;
      root.visible = shown && !root.userData["farHidden"];
    }
    const petRoot = player.petFollower?.root;
    if (petRoot) petRoot.visible = root.visible && petsShown;
    applyAccessoryVisibility(avatar, false);
    // Acts when the ghost state is wrong, or when the ghosted root is no longer the body worn. The
    // old one is made solid before the new one turns ghost.
    if (ghost !== (player.ghostRoot !== null) || (player.ghostRoot && player.ghostRoot !== root)) {
      this.setGhost(player, false);
      if (ghost) this.setGhost(player, true);
    }
  }

  dispose(): void {
    // Events and updates end first, so that nothing adds or moves players while they are freed.
    // Listeners hear nothing of this clearing.
    this.scope.dispose();
    for (const player of this.byActor.values()) this.free(player);
    this.byActor.clear();
    this.listeners.clear();
  }
}

/**
 * Carries the target on along the last speed, and eases the player toward it. Heights are only told ten times a second,
 * which is not enough for a stair: on foot the ground itself gives them.
 */
function movePlayer(player: RemotePlayer, now: number, dt: number, nav: CollisionWorld | null): void {
  const { pos, target, vel } = player;
  const carried = platformMotion(player);
  if (carried) {
    // A platform moves both points by the same matrix, so the ride opens no gap between them that
    // would look like running.
    pos.applyMatrix4(carried);
    target.applyMatrix4(carried);
    player.yaw += turnOf(carried);
  }
  // Without speed the target stands still, he closes the gap to it, and chooseClip then lets him
  // rest.
  if (now - player.toldAt > longestSilence) vel.set(0, 0, 0);
  target.addScaledVector(vel, dt);
  // Kept from before the easing: the ground is sought from the former height, and the way gone
  // sideways is measured from here.
  const { x, y, z } = pos;
  pos.lerp(target, Math.min(1, followRate * dt));
  const ahead = Math.hypot(pos.x - x, pos.z - z);
  // Without a step sideways there is no stair to follow, so the eased height stays.
  if (!nav || ahead < 0.001) return;
  const ground = nav.groundAt(pos.x, y, pos.z);
  // The told height decides: at 3, ground at 2.5 is close enough to stand on, while ground at 0
  // means that he is in the air and keeps the eased height.
  if (ground !== null && Math.abs(ground - target.y) < onFootWithin) pos.y = easeHeight(y, ground, ahead, dt);
}

function chooseClip(player: RemotePlayer, avatar: HeroModel, dt: number): void {
  // Either sign is enough: a speed above 0.1, or a gap still to close. So the legs keep going
  // after a told stop until he has nearly arrived.
  const moving = player.vel.lengthSq() > 0.01 || player.pos.distanceTo(player.target) > restGap;
  // A running motion has the body to itself; moving is still kept up to date, so that a swap of
  // bodies meanwhile picks the right clip.
  if (player.motion?.active) {
    player.motion.step(dt);
    player.moving = moving;
    return;
  }
  if (player.ko) return;
  // For a walking race a last speed of 5 walks and 6 runs; 0 means that no speed has been told
  // yet, and he runs.
  const walks = walkingRaces.has(player.race) && player.runSeen > 0 && player.runSeen <= walkingSpeed;
  const clip = !moving ? "root" : walks ? "walk" : "run";
  const now = avatar.action?.getClip().name;
  // Catches a change between walking and running while he stays in motion, which moving alone
  // wouldn't show. Clips other than these two are left to play.
  const wrongGait = moving && (now === "run" || now === "walk") && now !== clip;
  // Starting the same clip again in each frame would keep it at its beginning, so play is called
  // only on a change.
  if (moving === player.moving && !wrongGait) return;
  avatar.play(clip);
  player.moving = moving;
}
