// The controllers that a brain's script asks about characters: its own monster's, and a plainer one for all others.
import { toScriptVector } from "../../../script/core/maths";
import { flag, num, type ScriptValue, type ScriptVector3, textOf, truthy } from "../../../script/core/values";
import { SeenCharacter, statusRecord } from "../brains/character";
import { CombatControl } from "../brains/control";
import { setHp } from "../hit-points";
import type { MonsterRecord } from "../record";
import { refuses } from "../stats";
import type { MonsterWorld } from "../types";
import type { AiGameObject, MonsterObject, ObjectHost } from "./objects";

/**
 * The own monster's controller also has to turn actor numbers from the hate list into objects; the
 * plainer one doesn't.
 */
interface ControlHost extends ObjectHost {
  goOfActor(actor: number | null): AiGameObject | null;
}

/**
 * For monsters whose stats name no run speed.
 */
const usualRunSpeed = 5;

/**
 * A hidden monster is never a target. One with parts is a target even if it refuses to be one
 * itself.
 */
const canBeTarget = (world: MonsterWorld, monster: MonsterRecord): number =>
  flag(!monster.hidden && (monster.parts || !refuses(world, monster, "target")));

/** Any other character, as a brain's script sees him. */
export class AiActorControl extends SeenCharacter {
  constructor(
    private readonly host: ObjectHost,
    readonly gameObject: AiGameObject,
  ) {
    super();
  }

  /**
   * A dead monster shows 0 whatever its record still holds. For anyone without a monster record
   * only presence is known: 1 while there, 0 once destroyed.
   */
  get hp(): number {
    const { monster, destroyed } = this.gameObject;
    if (monster) return monster.dead ? 0 : monster.hp;
    return flag(!destroyed);
  }

  /**
   * The 1 fits the 1 or 0 that hp gives without a monster, so hp / mhp stays a share between 0 and
   * 1 there.
   */
  get mhp(): number {
    return this.gameObject.monster?.maxHp ?? 1;
  }

  get ActorNr(): number | null {
    return this.gameObject.actor;
  }

  /**
   * A player who isn't listed counts as race 1.
   */
  get Race(): number {
    const { monster, actor } = this.gameObject;
    return monster ? this.host.monsters.brains.raceOf(monster) : (this.host.playerOf(actor ?? 0)?.race ?? 1);
  }

  get Type(): string {
    return this.gameObject.name;
  }

  get isPlayer(): number {
    return flag(this.gameObject.tag === "Player");
  }

  /**
   * Needs both marks: a friendly monster that isn't `extern` gives 0.
   */
  get isSummon(): number {
    const { monster } = this.gameObject;
    return flag(monster?.friendly && monster.extern);
  }

  /**
   * Whatever isn't a monster can always be chosen.
   */
  get recieveTarget(): number {
    const { monster } = this.gameObject;
    return monster ? canBeTarget(this.host.monsters, monster) : 1;
  }

  /**
   * Comes from the brain of the other monster; one without a brain, or a player, seems to stand
   * by.
   */
  get actionState(): string {
    return this.gameObject.monster?.brain?.cc.actionState ?? "standby";
  }

  /**
   * The result is empty, not a record, when there is no monster or no such status, so scripts can
   * test it for truth.
   */
  getStatus(name: ScriptValue) {
    const { monster } = this.gameObject;
    const status = monster && this.host.monsters.brains.statusOf(monster, textOf(name));
    return status && statusRecord(textOf(name), status.lv, status.value, status.left);
  }
}

/** The script's own monster, which it walks and lets strike. */
export class AiCharacterControl extends CombatControl {
  readonly isPlayer = 0;
  // Scripts keep their own notes in these, too.
  mOriginalPosition: ScriptVector3;
  /**
   * Set once when the controller is built and not updated here as the monster turns.
   */
  mOriginalDirection: ScriptVector3;
  nPosition: ScriptVector3;
  oPosition: ScriptVector3;
  nDirection: ScriptVector3;
  /**
   * This and the factors below start neutral, at 0 for the speed and 1 for what multiplies.
   */
  nSpeed = 0;
  rangeMod = 1;
  damageMod = 1;
  koMod = 1;
  hateMod = 1;
  forceMod = 1;

  private readonly m: MonsterRecord;
  private readonly world: MonsterWorld;
  /** The monster as others see it. */
  private readonly seen: AiActorControl;

  /**
   * Works with locals until super returns, since `this` can't be used before. The prefab and the
   * start values may both be missing, and are then passed on as undefined.
   */
  constructor(
    private readonly host: ControlHost,
    readonly gameObject: MonsterObject,
  ) {
    const { monster } = gameObject;
    const { brains } = host.monsters;
    const start = brains.data?.init.get(monster.moveCls ?? "");
    super(brains, monster.yaw, brains.prefabOf(monster.name, monster.moveCls)?.cc, start);
    this.m = monster;
    this.world = host.monsters;
    this.seen = new AiActorControl(host, gameObject);
    // The home, not the present place: a monster built away from home still gets its home here,
    // while nPosition and oPosition start where it stands.
    this.mOriginalPosition = toScriptVector(monster.home);
    this.nPosition = gameObject.posU;
    this.oPosition = gameObject.posU;
    this.mOriginalDirection = gameObject.fwdU;
    this.nDirection = gameObject.fwdU;
  }

  get hp(): number {
    return this.m.hp;
  }

  /**
   * Goes through setHp and not straight to the record, so a script's change takes the same path as
   * others that use it.
   */
  set hp(value: ScriptValue) {
    setHp(this.m, num(value));
  }

  get mhp(): number {
    return this.m.maxHp;
  }

  get runSpeed(): number {
    return this.m.stats.runSpeed ?? usualRunSpeed;
  }

  get ActorNr(): number {
    return this.m.nr;
  }

  /**
   * Asked of `seen`, as are recieveTarget and getStatus, so the script gets the same answer about
   * itself as others get about it.
   */
  get Race(): number {
    return this.seen.Race;
  }

  get Type(): string {
    return this.m.name;
  }

  get Lv(): number {
    return this.m.stats.lv;
  }

  get atk(): number {
    return this.m.stats.atk;
  }

  get def(): number {
    return this.m.stats.def;
  }

  get lck(): number {
    return this.m.stats.lck;
  }

  get mag(): number {
    return this.m.stats.mag ?? 0;
  }

  get recieveTarget(): number {
    return this.seen.recieveTarget;
  }

  // Hate

  get mHateList() {
    // Built anew at each read, so a script that changes this list leaves the monster's hate as it
    // was.
    return [...this.m.hate].map(([ID, hate]) => ({ __t: "hateClass", ID, hate }));
  }

  /**
   * The first hate also picks a target, through hated.
   */
  addHate(actor: ScriptValue, amount: ScriptValue): void {
    this.world.addHate(this.m, num(actor), num(amount));
    this.hated(actor);
  }

  /**
   * Keeps a target that is already set. An actor who can't be found leaves it null, and the next
   * one who is hated may take the place.
   */
  hated(actor: ScriptValue): void {
    if (!truthy(this.myAttackTarget)) this.myAttackTarget = this.host.goOfActor(num(actor));
  }

  getHate(actor: ScriptValue): number {
    // The list holds the moment at which hate runs out, so it fades without any update: an entry
    // of 130 read at 100 gives 30, and at 130 or later 0. An unknown actor gives 0 as well.
    return Math.max(0, (this.m.hate.get(num(actor)) ?? 0) - this.world.now);
  }

  clearHate(): void {
    this.m.hate.clear();
  }

  /**
   * The three ways to choose share this path: the brains pick an actor's number, and the host
   * turns it into an object or null.
   */
  private hateTarget(preferred: ScriptValue, range: ScriptValue, mode: "score" | "closest" | "random") {
    return this.host.goOfActor(this.world.brains.hateTarget(this.m, num(preferred), num(range), mode));
  }

  getHateTarget(preferred: ScriptValue, range: ScriptValue): AiGameObject | null {
    return this.hateTarget(preferred, range, "score");
  }

  getHateLevelTarget(preferred: ScriptValue, range: ScriptValue): AiGameObject | null {
    // Levels of hate aren't told apart here; the answer is that of getHateTarget.
    return this.getHateTarget(preferred, range);
  }

  getHateClosestTarget(range: ScriptValue): AiGameObject | null {
    // Passes 0 as the preferred actor, as the random choice does too.
    return this.hateTarget(0, range, "closest");
  }

  getRandomHateTarget(range: ScriptValue): AiGameObject | null {
    return this.hateTarget(0, range, "random");
  }

  // The rest

  getStatus(name: ScriptValue) {
    return this.seen.getStatus(name);
  }

  /**
   * A monster without the test has no skills: the answer is then 0.
   */
  hasSkill(id: ScriptValue): number {
    return flag(this.m.hasSkill?.(num(id)));
  }

  turnToPos(point: ScriptValue): void {
    this.transform.LookAt(point);
  }
}
