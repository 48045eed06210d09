// A mission script expects a server to create its players and monsters. The client has done that already; this file
// tells the script so, in the calls and in the order that it expects.
import { Vector3 } from "three";
import type { MonsterRecord } from "../../combat/bodies";
import { type Random, random, seededRandom } from "../../core/random";
import { mapOr } from "../../core/read";
import { monstersTeam } from "../../game/rules/sides";
import { toEngineVector } from "../core/maths";
import { hasPlace, isMissing, num, type ScriptValue, textOf } from "../core/values";
import { commonCause } from "./cause";
import type { ScriptGameObject } from "./game-object";
import type { ScriptHost } from "./host";
import { gameStates } from "./statics";

/** The keys of the maps that scripts are handed, and hand back. */
// biome-ignore format: a line for each group
export const dataKeys = {
  actor: 9, payload: 42, causer: 43,
  cid: 71, name: 72, race: 73, skin: 74, team: 75, level: 76, uid: 81, user: 82, guild: 83, equipment: 116,
  x: 122, y: 123, z: 124, facingX: 126, facingY: 127, facingZ: 128,
} as const;

/** Scripts count positions in those maps in these parts of a metre, whatever the wire does. */
export const scriptPositionScale = 50;
const scriptFacingScale = 200;

/** What the script would do in these, the client does by itself. */
// biome-ignore format: a line for each group
const swallowed: ReadonlySet<string> = new Set([
  "onInitGame", "onGameSetup", "onGameReadyEvent", "onCreatePlayer", "onGameComplete",
  "LeaveGame", "onLeaveGame", "ReturnToTown", "ReturnToGuild", "ReturnToCamp", "JoinTown", "onJoinTown",
  "onPlayerRelease", "onDestroyPlayer", "ChangePlayer", "onChangePlayer",
]);

const startMethods = ["StartGame", "StartEvent", "onStartGame"] as const;

export class MissionLife {
  begun = false;
  /** The script has let the game go on at least once. */
  hasOpened = false;
  /** During `SetupActors`, `onCreatePlayer` and `onCreateActor`. */
  inSetup = false;
  creating = false;
  creatingActor = false;
  /** During the set-up the script has asked for a monster that the map doesn't place. */
  private setupSwap = false;
  private readonly seenActors = new WeakSet<MonsterRecord>();

  constructor(private readonly host: ScriptHost) {}

  /** What the script asks for until its opening scene is over belongs to what the stage begins with. */
  get opening(): boolean {
    return !this.begun || !(this.hasOpened || this.host.ctx.pvp);
  }

  /** All pages pick the same monsters, and the same once more after a reload. */
  private partyDice(part: number): Random {
    const { ctx, statics } = this.host;
    return seededRandom(1000 * (ctx.gameId ?? 0) + 100 * part + num(statics.Game["mGameStage"]));
  }

  /** Once, when the behaviours and the scene's fields are in place. */
  begin(): void {
    const { host } = this;
    // In a match chance may also place the players, and nobody comes back.
    const dice = host.ctx.pvp ? random : this.partyDice(1);
    host.dice = dice;
    host.camera.startOnRig();
    host.send("Awake");
    host.send("Start");
    for (const behaviour of [...host.behaviours]) host.behave(behaviour, "Awake");
    for (const behaviour of host.behaviours) if (behaviour.enabled) host.startBehaviour(behaviour);
    this.inSetup = true;
    host.dice = this.partyDice(0);
    host.call("SetupActors");
    host.dice = dice;
    this.inSetup = false;
    // Elsewhere that method only does what the client has done, such as creating the player.
    const ready = host.classes.method(host.cls, "onGameReadyEvent");
    if (ready && (host.ctx.pvp || String(ready).includes("sendMissionEvent")))
      this.runItself("onGameReadyEvent");
    host.state = gameStates.setUp;
    if (host.has("onCreatePlayer")) this.createPlayer();
    else {
      const start = startMethods.find((method) => host.has(method));
      if (start) host.send(start);
    }
    const { state } = host;
    const waiting =
      state === gameStates.started || (state === gameStates.setUp && !host.has("StartObserver"));
    if (waiting && !host.hasCoroutines) host.state = gameStates.running;
    host.dice = random;
    this.begun = true;
  }

  /** The player goes on as another character, which the context has by now. */
  changedPlayer(): void {
    const { host } = this;
    const { playerGO } = host.objects;
    host.statics.takeCharacter();
    playerGO.name = host.ctx.charName;
    playerGO.components.delete("CharacterControl");
    this.createPlayer();
    host.life.later(1, () => {
      if (host.state === gameStates.changingPlayer) host.state = gameStates.running;
    });
  }

  /** What a script has sent through the server, on this page or another. */
  gameEvent(event: ReadonlyMap<unknown, unknown>): void {
    const causer = event.get(dataKeys.causer) ?? mapOr(event.get(dataKeys.payload)).get(dataKeys.causer);
    const by = isMissing(causer) ? null : textOf(causer);
    this.host.as({ ...commonCause, by }, () => this.host.send("onGameEvent", event));
  }

  actorDead(monster: MonsterRecord): void {
    this.host.send("onActorDead", this.host.objects.monsterGO(monster));
  }

  actorKo(monster: MonsterRecord): void {
    this.host.send("onActorKo", this.host.objects.monsterGO(monster));
  }

  /** Tells the script of each monster once. */
  actorsCreated(): void {
    const { host } = this;
    if (!host.has("onCreateActor")) return;
    for (const monster of host.objects.director?.byActor.values() ?? []) {
      if (monster.extern || this.seenActors.has(monster)) continue;
      this.seenActors.add(monster);
      const data = new Map<number, ScriptValue>([
        [dataKeys.actor, monster.nr],
        [dataKeys.race, monster.name],
        [dataKeys.team, monster.team || 0],
      ]);
      this.creatingActor = true;
      host.send("onCreateActor", Object.assign(data, { __t: "CreateData", monster }));
      this.creatingActor = false;
    }
  }

  /** True when the main class's own method of that name must not run; what happens instead has happened then. */
  override(method: string, args: readonly ScriptValue[]): boolean {
    switch (method) {
      case "createActor":
        this.createActor(args);
        return true;
      case "CreatePlayer":
        this.placePlayer(args[2]);
        return true;
      case "onCreateActor":
        return !this.creatingActor;
      case "onCreatePeer":
        return !this.host.ctx.pvp;
      default:
        return swallowed.has(method);
    }
  }

  /** A script that asks for a replacement and destroys the marker's monster gets only the replacement. */
  dropReplacedMarker(go: ScriptGameObject): void {
    const { objects } = this.host;
    const { director } = objects;
    if (!this.setupSwap || !director || go.markerName === undefined) return;
    const replaced = director.placed.find((marker) => objects.markerOf(marker) === go.node);
    if (replaced) director.unplace(replaced);
    this.setupSwap = false;
  }

  private createActor([given, team, position, direction]: readonly ScriptValue[]): void {
    const { ctx, objects } = this.host;
    const name = textOf(given);
    if (this.inSetup) {
      const placed = objects.director?.placed;
      if (!placed) return;
      // The director spawns by itself what the map places.
      this.setupSwap = !placed.some((marker) => marker.name === name);
      if (!this.setupSwap) return;
    }
    ctx.spawn?.(
      name,
      num(team) || monstersTeam,
      hasPlace(position) ? toEngineVector(position) : ctx.player.pos.clone(),
      hasPlace(direction) ? toEngineVector(direction) : new Vector3(0, 0, 1),
    );
  }

  private placePlayer(position: ScriptValue): void {
    const { ctx, objects, life } = this.host;
    if (!ctx.pvp || !hasPlace(position)) return;
    objects.playerGO.destroyed = false;
    ctx.placePlayer?.(toEngineVector(position), this.begun);
    if (this.begun) life.later(0, () => this.createPlayer());
  }

  private createPlayer(): void {
    const { host } = this;
    const { ctx } = host;
    const { x, y, z } = host.objects.playerGO.position;
    const key = dataKeys;
    // biome-ignore format: a line for each group
    const data = new Map<number, ScriptValue>([
      [key.actor, ctx.myActor], [key.uid, ctx.uid], [key.name, ctx.charName], [key.user, ctx.charName],
      [key.race, ctx.raceCode ?? "wlf"], [key.skin, ctx.skin ?? 100], [key.level, ctx.level ?? 1],
      [key.team, 0], [key.guild, "none"], [key.equipment, ctx.equipment ?? ""],
      [key.x, x * scriptPositionScale], [key.y, y * scriptPositionScale], [key.z, z * scriptPositionScale],
      [key.facingX, 0], [key.facingY, 0], [key.facingZ, scriptFacingScale],
    ]);
    this.creating = true;
    const result = this.runItself("onCreatePlayer", data);
    if (host.classes.isIterator(result)) host.start(result);
    this.creating = false;
  }

  /** Runs a method that a call by name would find swallowed. */
  private runItself(method: string, ...args: ScriptValue[]): ScriptValue {
    const { host } = this;
    return host.warnOfFailure(`${method} `, () =>
      host.classes.method(host.cls, method)?.(host.rt, host.self, ...args),
    );
  }
}
