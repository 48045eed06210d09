// Runs AI scripts and answers their calls. The stage's monsters have one host; whoever runs such a script on another
// body builds a second one, and may replace how it searches, how it plays clips and its static fields.

import { Object3D } from "three";
import { ownValue } from "../../../core/read";
import { runMethod, ScriptClasses, type ScriptModule, splitMemberName } from "../../../script/core/classes";
import { Coroutine } from "../../../script/core/coroutines";
import { toEngineVector } from "../../../script/core/maths";
import {
  builtInStatic,
  makeRuntime,
  type RuntimeDialect,
  type RuntimeOwner,
} from "../../../script/core/runtime";
import {
  deref,
  fieldOf,
  flag,
  isCell,
  isMissing,
  NullObject,
  num,
  type ScriptRecord,
  type ScriptValue,
  scriptQuaternion,
  scriptVector3,
  setField,
  tagOf,
  textOf,
  valueTypeDefaults,
  vectorOf,
  waitRecord,
} from "../../../script/core/values";
import { findNode } from "../../../world/scene/node-names";
import { inDisc } from "../../space/shapes";
import { clipFor } from "../brains/acts";
import type { Brain } from "../brains/types";
import { play } from "../clips";
import type { MonsterRecord } from "../record";
import { lowestLayerInPlay, playerAmong } from "../sides";
import type { Markers, MonsterWorld, PlayerEntry } from "../types";
import { aiCalls, type CallHost } from "./calls";
import { AiActorControl } from "./controls";
import { AiAnimation, AiGameObject, lastSegment, MonsterObject, NodeObject, PlayerObject } from "./objects";

/**
 * Shared by the runtime and by fieldDefaults below, so a type added to zeroedTypes also changes
 * the fields of new objects.
 */
const dialect: RuntimeDialect = {
  speaker: "AI",
  valueTypes: new Set(["Vector3", "Quaternion", "Color"]),
  zeroedTypes: new Set(["Vector3", "Quaternion"]),
  warnsOfNull: false,
  falsyPassesTests: true,
};

/**
 * Numbers, vectors and quaternions start zeroed. Color is a value type too but isn't among the
 * zeroed ones, so it gets no default here.
 */
const fieldDefaults = new Map(
  [...valueTypeDefaults].filter(([kind]) => kind === "num" || dialect.zeroedTypes.has(kind)),
);

export const aiClassesOf = (module: ScriptModule): ScriptClasses => new ScriptClasses(module, fieldDefaults);

/** One script at work on one body. */
export interface RunningScript {
  /** The script's main type. */
  readonly cls: string;
  /**
   * Read at each use, because a brain may swap it under a running script.
   */
  readonly classes: ScriptClasses;
  readonly m: MonsterRecord;
  /** What the script finds as its "CharacterControl", and as the component of its monster's class. */
  readonly cc: object;
  /**
   * invoke compares receivers with this very object, so it must not be replaced by a copy.
   */
  readonly mon: ScriptRecord;
  readonly coroutines: Coroutine[];
  /** The script has called "RPC_" and this name on `mon`. */
  startMove(move: string, args: readonly ScriptValue[]): ScriptValue;
  /** The script has a word for whoever steers the body. */
  say?(text: string): void;
}

/**
 * A monster may have another sort of brain that runs no script; the presence of startMove tells
 * them apart.
 */
const runningOn = ({ brain }: MonsterRecord): RunningScript | null =>
  brain && "startMove" in brain ? (brain as Brain & RunningScript) : null;

const movePrefix = "RPC_";
/**
 * Serves "set_" as well, which is just as long.
 */
const accessorLength = "get_".length;
/**
 * Used when the script gives its ray no length.
 */
const usualRayLength = 100;
const noArguments: readonly ScriptValue[] = [];

/**
 * Links the script runtime with the monsters' world. The runtime turns to construct, invoke,
 * field, sget and sset; invoke looks among the script's own methods first, then among moves, then
 * in aiCalls and the object's members. Nearly all of it depends on `cur`, the script at work,
 * which call and runCoroutines set and put back.
 */
export abstract class AiHost implements RuntimeOwner, CallHost {
  readonly rt = makeRuntime(dialect, this);
  /** The script whose method runs. */
  cur: RunningScript | null = null;
  /**
   * Empty until the stage's markers have loaded, and left so if loading fails.
   */
  marks: Markers = {};
  /**
   * Left to the subclass, like the list of players: the world passed in supplies neither to this
   * class.
   */
  abstract readonly dt: number;
  abstract readonly players: readonly PlayerEntry[];

  /**
   * Found by scripts as the main camera. Its one message goes to the script at work, and is
   * dropped if that has no `say`.
   */
  readonly camera = {
    __t: "Camera",
    SendMessage: (message: ScriptValue, text: ScriptValue): void => {
      if (message === "newGameMessage") this.cur?.say?.(textOf(text));
    },
  };

  /**
   * What scripts have written, by "Type.field". All scripts on this host share it, so one
   * monster's write is seen by the others.
   */
  private readonly statics = new Map<string, ScriptValue>();
  /**
   * Held weakly, so the object goes when its monster's record does. Players are kept by number
   * instead, so one who comes back gets his old object again.
   */
  private readonly monsterObjects = new WeakMap<MonsterRecord, MonsterObject>();
  private readonly playerObjects = new Map<number, PlayerObject>();
  private readonly anims = new WeakMap<MonsterRecord, AiAnimation>();

  constructor(readonly monsters: MonsterWorld) {
    // The empty second handler keeps failed loading from surfacing as an unhandled rejection; the
    // host then works without markers.
    monsters.options.markers?.then(
      (marks) => {
        this.marks = marks;
      },
      () => {},
    );
  }

  get now(): number {
    return this.monsters.now;
  }

  warn(text: string): void {
    this.monsters.brains.warn(text);
  }

  // Running ---------------------------------------------------------------------------------------------------

  /** A method of the object's own type; one that the script lacks does nothing. */
  call(script: RunningScript, method: string, object: ScriptValue, args = noArguments): ScriptValue {
    // Goes by the object's tag and not by script.cls, so it also serves helper objects that the
    // script has made.
    const found = script.classes.method(tagOf(object), method);
    // Calls can nest, as when one script's method sets off another's. The former script is put
    // back even when the method throws; otherwise later calls would run against the wrong monster.
    const before = this.cur;
    this.cur = script;
    try {
      return found ? runMethod(found, this.rt, object, args) : null;
    } finally {
      this.cur = before;
    }
  }

  /** An object of a script's type, before its constructor. The main one is a component of the body. */
  newObject(type: string, { cls, classes, m }: Pick<RunningScript, "cls" | "classes" | "m">): ScriptRecord {
    // Only the record is made; construct runs ".ctor" afterwards. Helper types stay plain records
    // without a game object.
    const object = classes.newObject(type);
    return type === cls ? this.asComponent(object, m) : object;
  }

  /** Gives a record the members that every component of a monster has. */
  asComponent(record: ScriptRecord, monster: MonsterRecord): ScriptRecord {
    const gameObject = this.goOf(monster);
    Object.assign(record, { gameObject, transform: gameObject.transform, animation: gameObject.animation });
    // A getter, so each read asks the game object anew, where Object.assign would have stored the
    // collider of this moment.
    return Object.defineProperty(record, "collider", { get: () => gameObject.collider });
  }

  /**
   * The first step runs at once, within the call that starts it; later ones come from
   * runCoroutines. Needs a script at work, and a "Move" record is passed over because startMove
   * has already begun it.
   */
  startCoroutine(iterator: ScriptValue): ScriptValue {
    if (!this.cur || isMissing(iterator) || iterator === NullObject || tagOf(iterator) === "Move")
      return null;
    const coroutine = new Coroutine(iterator);
    // Entered before its first step, so it stands ahead of any coroutine which that step starts.
    this.cur.coroutines.push(coroutine);
    coroutine.step(this.cur.classes, this.rt);
    // Unlike a mission's, it cannot be waited for.
    return { __t: "Coroutine" };
  }

  /** Those that are started meanwhile wait for the next frame. */
  runCoroutines(script: RunningScript): void {
    const { coroutines } = script;
    // Runs backwards, since splice shifts what follows: going forwards, the entry after a removed
    // one would be skipped.
    for (let i = coroutines.length - 1; i >= 0; i -= 1) if (coroutines[i].done) coroutines.splice(i, 1);
    const before = this.cur;
    this.cur = script;
    try {
      // The count is taken before the first step. If the first of two starts a third, the loop
      // still ends after the second. Nothing is removed within the loop, so the indexes hold.
      for (let i = 0, count = coroutines.length; i < count; i += 1)
        if (coroutines[i].due(this.dt)) coroutines[i].step(script.classes, this.rt);
    } finally {
      this.cur = before;
    }
  }

  // What the runtime asks -------------------------------------------------------------------------------------

  field(object: ScriptValue, name: string): ScriptValue {
    return fieldOf(object, name) ?? null;
  }

  /**
   * A value that a script has written wins over the built-in one, also for the fields of "Game".
   */
  sget(type: string, field: string): ScriptValue {
    const key = `${type}.${field}`;
    if (this.statics.has(key)) return this.statics.get(key);
    if (type !== "Game") return builtInStatic(type, field);
    // Without options the game has code 0 and stage 1.
    const { code = 0, stage = 1, advance } = this.monsters.options;
    const game = { mGameState: 4, mGameCode: code, mNextGameCode: code, mGameStage: stage, mGameType: 2 };
    // An unknown field of "Game" reads as 0, so a script that tests it goes on.
    return field === "useAdvanceMode" ? flag(advance) : (ownValue(game, field) ?? 0);
  }

  sset(type: string, field: string, value: ScriptValue): void {
    this.statics.set(`${type}.${field}`, value);
  }

  /**
   * Engine types come first, then the types of the script at work. An unknown type only warns and
   * gives a bare record with its tag, so the script isn't stopped.
   */
  construct(type: string, _signature: string, args: readonly ScriptValue[]): ScriptValue {
    const [first] = args;
    if (type === "Vector3") return scriptVector3(...args.map(num));
    if (type === "Quaternion") return scriptQuaternion(...args.map(num));
    if (type === "WaitForSeconds") return waitRecord(num(first));
    if (type === "RaycastHit") return rayHit(0, 0, 0);
    if (type === "Array") {
      // A single number is a size, and lists grow by themselves: new Array(5) gives an empty list,
      // not one with five holes.
      if (args.length === 1 && typeof first === "number") return [];
      // A single list is copied, so later changes don't reach the original; otherwise the
      // arguments become the items.
      return [...(args.length === 1 && Array.isArray(first) ? first : args)];
    }
    if (!this.cur?.classes.has(type)) {
      this.warn(`new ${type}`);
      return { __t: type };
    }
    // Made in two steps, as the constructor must find the fields and, for the main type, the
    // component members already in place.
    const object = this.newObject(type, this.cur);
    this.call(this.cur, ".ctor", object, args);
    return object;
  }

  /**
   * The first that answers wins: a method of the named type, one of the receiver's own type, a
   * move or event of a monster's record, then the engine's calls. A script can thus replace an
   * engine call by defining its method.
   */
  invoke(name: string, signature: string, receiver: ScriptValue, args: readonly ScriptValue[]): ScriptValue {
    const { type, member } = splitMemberName(name);
    const { cur } = this;
    const self = deref(receiver);
    // Constructors aren't looked up on the receiver: for a base type that the script lacks, this
    // would find the constructor already running and call it without end.
    const own =
      cur?.classes.method(type, member) ??
      (member === ".ctor" ? null : cur?.classes.method(tagOf(self), member));
    if (own) return runMethod(own, this.rt, self, args);
    // Only the monster's own record takes moves: "RPC_Bite" on it becomes startMove("Bite"). Other
    // components of the same body go on to extern.
    const viewed = this.scriptOf(fieldOf(self, "gameObject"));
    if (viewed && viewed.mon === self) {
      if (member.startsWith(movePrefix)) return viewed.startMove(member.slice(movePrefix.length), args);
      if (member === "ActionEvent") return null;
    }
    return this.extern(name, signature, self, args) ?? null;
  }

  /**
   * Tries the table, then accessors, then a method on the object itself, which is how scripts
   * reach the controllers' methods such as addHate. What is left warns and gives null.
   */
  private extern(
    name: string,
    signature: string,
    self: ScriptValue,
    args: readonly ScriptValue[],
  ): ScriptValue {
    const listed = aiCalls.get(name);
    if (listed) return listed(args, self, this, signature);
    const { member } = splitMemberName(name);
    if (member.startsWith("get_")) {
      // Reading from a missing object gives null without a warning. A field that doesn't exist is
      // undefined, and falls through to the method and the warning below.
      const value = isMissing(self) ? null : fieldOf(self, member.slice(accessorLength));
      if (value !== undefined) return value;
    } else if (member.startsWith("set_") && !isMissing(self)) {
      // "set_hp" writes the field hp, and so runs the setter where the object has one.
      setField(self, member.slice(accessorLength), this.rt.cp(args[0]));
      return null;
    }
    const method = fieldOf(self, member);
    // The object is passed as `this`, on which the controllers' methods rely.
    if (typeof method === "function") return Reflect.apply(method, self, args);
    this.warn(isMissing(self) ? `extern ${name}` : `extern ${name} on ${tagOf(self) ?? typeof self}`);
    return null;
  }

  // Objects ---------------------------------------------------------------------------------------------------

  goOf(monster: MonsterRecord): MonsterObject {
    // One object per monster for as long as its record lives; scripts compare objects by identity,
    // so a second one would count as another monster.
    const object = this.monsterObjects.get(monster) ?? new MonsterObject(this, monster);
    this.monsterObjects.set(monster, object);
    return object;
  }

  /** Also of a player who isn't listed now: it counts as destroyed until he is. */
  goOfPlayer(actor: number): PlayerObject {
    const object = this.playerObjects.get(actor) ?? new PlayerObject(this, actor);
    this.playerObjects.set(actor, object);
    return object;
  }

  goOfActor(actor: number | null): AiGameObject | null {
    // The hate functions give null when they find nobody, and it passes through. Monsters are
    // looked up before players, and a player must be listed to be found.
    if (actor === null) return null;
    const monster = this.monsters.byActor.get(actor);
    return monster ? this.goOf(monster) : this.playerOf(actor) && this.goOfPlayer(actor);
  }

  playerOf(actor: number): PlayerEntry | null {
    return playerAmong(this.players, actor);
  }

  private scriptOf(object: ScriptValue): RunningScript | null {
    if (!(object instanceof MonsterObject)) return null;
    // The script at work comes first for its own body, since a script run on another body need not
    // be that record's brain.
    return this.cur?.m === object.monster ? this.cur : runningOn(object.monster);
  }

  /**
   * A monster with a script gives its full controller, so others see its live state. All else gets
   * the plainer one, made at the first request and kept on the object.
   */
  ccOf(object: AiGameObject): object {
    const script = this.scriptOf(object);
    if (script) return script.cc;
    object.control ??= new AiActorControl(this, object);
    return object.control;
  }

  animOf(monster: MonsterRecord): AiAnimation {
    // The clip goes through playClip at the time of playing, so a subclass that overrides it is
    // obeyed.
    const animation =
      this.anims.get(monster) ?? new AiAnimation(monster, (clip) => this.playClip(monster, clip));
    this.anims.set(monster, animation);
    return animation;
  }

  protected playClip(monster: MonsterRecord, clip: string): void {
    // A running act owns the animation, and clips asked for by the script are ignored until it
    // ends.
    if (!monster.act) play(monster, clipFor(monster, clip));
  }

  /**
   * The owner may be a game object or any of its components, as long as it leads to a gameObject;
   * otherwise the answer is null.
   */
  component(owner: ScriptValue, type: string): ScriptValue {
    const object = fieldOf(owner, "gameObject");
    if (!(object instanceof AiGameObject)) return null;
    if (type === "CharacterControl") return this.ccOf(object);
    if (type === "Transform") return object.transform;
    if (type === "Animation") return object.animation;
    if (type === "Collider" || type === "CharacterController") return object.collider;
    // The last choice is the monster's own class, matched by name against the tag of `mon`.
    const view = this.scriptOf(object)?.mon;
    return view?.__t === type ? view : null;
  }

  // Searches --------------------------------------------------------------------------------------------------

  find(point: ScriptValue, range: number, layer: number, friends: boolean): AiGameObject[] {
    // Script vectors are turned into engine ones once, as the stored positions of players and
    // monsters are the engine's.
    const centre = toEngineVector(point);
    const found: AiGameObject[] = [];
    for (const { actor, pos } of this.players)
      if (inDisc(pos, centre, range)) found.push(this.goOfPlayer(actor));
    for (const monster of this.monsters.byActor.values())
      if (!monster.dead && inDisc(monster.pos, centre, range)) found.push(this.goOf(monster));
    // Layers below the lowest in play are dropped either way. For layer 9, `friends` keeps those
    // on 9, and without it those on any other layer in play.
    return found.filter((one) => one.layer >= lowestLayerInPlay && (one.layer === layer) === friends);
  }

  findByTag(tag: string): AiGameObject[] {
    // Knows two tags; any other gives an empty list. Dead and friendly monsters are left out of
    // "Enemy".
    if (tag === "Player") return this.players.map(({ actor }) => this.goOfPlayer(actor));
    const all = tag === "Enemy" ? [...this.monsters.byActor.values()] : [];
    return all.filter(({ dead, friendly }) => !dead && !friendly).map((monster) => this.goOf(monster));
  }

  findByName(path: ScriptValue): NodeObject | null {
    // Only the end of the path is used, so nodes need distinct names. The scene's own node wins
    // over a marker of the same name.
    const name = lastSegment(path);
    const node =
      findNode(this.monsters.options.map.root, name) ?? markerNode(name, ownValue(this.marks, name));
    return node && new NodeObject(node);
  }

  /** Scripts only ever look for the ground. */
  raycast([origin, direction, ...rest]: readonly ScriptValue[]): number {
    // Rays that don't point clearly down hit nothing. The test is written the negative way round
    // so that NaN is refused too.
    if (!(vectorOf(direction).y < -0.5)) return 0;
    const { x, y, z } = vectorOf(origin);
    // The first plain number after origin and direction is the length; the cell for the hit may
    // stand on either side of it.
    const length = rest.find((value) => typeof value === "number") ?? usualRayLength;
    // z changes its sign on the way to the engine; the hit keeps the script's own x and z and
    // takes only the height from the ground.
    const ground = this.monsters.nav.surfaceAt(x, -z, y, length);
    // A miss leaves the cell as it was, so scripts must look at the result before the hit.
    if (ground !== null) rest.find(isCell)?.set(rayHit(x, ground, z));
    return flag(ground !== null);
  }
}

/**
 * The ground counts as level: the normal points straight up whatever the slope.
 */
const rayHit = (x: number, y: number, z: number) => ({
  __t: "RaycastHit",
  point: scriptVector3(x, y, z),
  normal: scriptVector3(0, 1, 0),
});

/**
 * Gives a bare node outside the scene, so the marks are taken as they stand. A name without a mark
 * gives null.
 */
function markerNode(name: string, mark: readonly number[] | undefined): Object3D | null {
  if (!mark) return null;
  const node = Object.assign(new Object3D(), { name });
  node.position.fromArray(mark);
  // Seven numbers hold a place and a turn: items 0 to 2 are the position, and the quaternion is
  // read from item 3 on. With fewer the node keeps no rotation.
  if (mark.length >= 7) node.quaternion.fromArray([...mark], 3);
  return node;
}
