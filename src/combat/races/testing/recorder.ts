// For tests: a hero on a field of dummies, with a scripted clock and scripted dice, who writes down what race code does.
// Directions, shapes, rays, missiles and the life of a cast are the real ones. Questions are answered from the set-up.
// Everything else writes a line: "1.4 hit a 90 0 212 (0,0.5,0)". Vectors read (right, ahead, up), as spots do.
import { Object3D, Vector3 } from "three";
import { ScriptedClock } from "../../../core/scripted-clock";
import { Lifetime } from "../../../world/engine/lifetime";
import { directionApi, shapeApi } from "../../arena/aiming";
import { playerSize } from "../../arena/body-size";
import { missileApi } from "../../arena/missiles";
import { rayApi } from "../../arena/rays";
import { isMate, isMonster, type Stats } from "../../bodies";
import type { BuffRecord } from "../../buffs/types";
import { createCastContext } from "../../cast-life";
import type { Foe, HeldStatus, HeroApi, MaybeFoe, SkillFn } from "../../hero-api";
import { scalingApi } from "../../hero-scaling";
import { makeStatus } from "../../rules/status-record";
import { lives } from "../common";
import { RaceAttacks, RaceChannels, RaceHooks, RaceSkills } from "../registry";
import { bareAvatar, DummyField, type FieldPlan } from "./dummies";

/** With these, tal(x) is 2x, cha(x) 2.5x, debuff(t) 2t, agi(t) half, mag(t) 2 s less, and luck adds nothing. */
const roundStats: Stats = { atk: 100, def: 50, agi: 128, vit: 50, mag: 64, cha: 100, tal: 50, lck: 0 };

/**
 * What a test fixes beforehand. The recorder reads it as it builds its hero, and goes back to
 * parts of it with each question, such as `target`, `pas` and `learned`.
 */
export interface Setup extends FieldPlan {
  /**
   * Laid over the round stats one by one, so a test names just those that matter to it.
   */
  readonly stats?: Partial<Stats>;
  /**
   * Ids of learned skills, which answer `has`. An absent list means that he has learned none.
   */
  readonly learned?: readonly number[];
  /** Counts of passives by name. */
  readonly pas?: Readonly<Record<string, number>>;
  /** The hero's statuses, by level. They have 10 s to go. */
  readonly buffs?: Readonly<Record<string, number>>;
  /** A dummy's name, or "self". */
  readonly target?: string;
  /** From 0 to below 1, used up in order. Afterwards all rolls fail. */
  readonly dice?: readonly number[];
  /** How long a frame lasts, in seconds: 0.02 when absent. */
  readonly frame?: number;
  /** Values and answers in place of the usual ones: `{ weapon: "w_bsn59", mana: () => 8 }`. */
  readonly hero?: Partial<HeroApi>;
}

/**
 * How one cast starts. What is left out falls back in `run`: level 1 and a motion of 15 s, while
 * `fxLv` and `hits` go on to the cast as undefined.
 */
export interface CastPlan {
  readonly lv?: number;
  readonly fxLv?: number;
  readonly hits?: readonly number[];
  /** Of the motion, unless the skill holds it. */
  readonly dur?: number;
}

/**
 * One thing written down. `text` already begins with the verb. The verb is kept apart as well, so
 * that `log` can pick lines without parsing them.
 */
export interface Line {
  readonly time: number;
  readonly verb: string;
  readonly text: string;
}

/** These only write their line. */
// biome-ignore format: by concern
const noted = [
  "push", "thorns", "kill", "allyBlow", "selfHit", "recoil", "selfBlow", "selfRaw", "addDamage", "addHeal", "heal", "rise",
  "refund", "procs", "word", "healNumber", "afflictSelf", "markFoes", "moveBody", "nightmare", "holdMind", "takeMimic",
  "unlock", "toAllies", "giveAlly", "announce", "addHate", "fxTurned", "shotFx", "pose", "tell", "toOthers", "steer",
  "steady", "fallAgain", "releaseSelf", "autoZoom", "zoom", "shake", "blur", "ramp", "screenWarp", "say", "areaChat",
  "cooldown", "resetTimeouts", "nAttackTimeout", "comboWait", "castBar", "summon", "dropSummon", "illusion",
  "vanishCopies", "copyPose", "illusionsDown", "payGil", "gameAction", "faceCamera",
] as const;

/** Where a verb's argument is a direction or a push, not a place. */
// biome-ignore format: a table
const ways: Readonly<Record<string, number>> = {
  hit: 4, copyHit: 4, effect: 3, defHit: 3, allyBlow: 3, summonBlow: 3, selfBlow: 2, push: 1, shotFx: 2, carry: 2, told: 2,
  gameAction: 2,
};

/** The fields that are so, of an argument's. */
const offsets: ReadonlySet<string> = new Set(["spots"]);

/**
 * In seconds. It is also the finest step at which scheduled work can run, so a time between two
 * frames is served at the later one.
 */
const usualFrame = 0.02;
const statusTime = 10;
/**
 * Two decimals at most. The `|| 0` turns minus zero into plain zero: -0.001 becomes "-0.00", then
 * -0, then 0, so no line reads "-0".
 */
const rounded = (value: number): number => Number(value.toFixed(2)) || 0;

/**
 * Ties one hero, one field and one clock together. A test builds it, starts skills with `cast`,
 * moves time with `pass`, and reads `log` or `open`. Nothing that is scheduled runs until `pass`
 * is called. The field, the timers and the status ends share the same clock, so they cannot drift
 * apart.
 */
export class Recorder {
  readonly lines: Line[] = [];
  readonly field: DummyField;
  /**
   * The object that race code gets. Its answers read `state`, `field` and the status lists at the
   * moment of the call, so a change made between two calls shows at once.
   */
  readonly hero: HeroApi;
  /** Change them as a test goes on. */
  readonly state = { hp: 1000, sp: 50, mp: 100, down: false, wantsMove: false };
  /**
   * The same object that the scaling functions read, so a test may change a stat halfway.
   */
  readonly stats: Stats;
  /** What has been switched on or put up and not taken back. */
  readonly open = new Set<string | object>();

  private readonly clock = new ScriptedClock();
  /**
   * The clock need not begin at zero. Times in lines count from here, while the ends of statuses
   * are kept in the clock's own seconds.
   */
  private readonly began = this.clock.now();
  /**
   * Runs timers and frame callbacks when `pass` steps it. An error that it reports is thrown
   * again, so that a failing callback fails the test.
   */
  private readonly life = new Lifetime({
    clock: this.clock,
    onError: (error) => {
      throw error;
    },
  });
  /**
   * A copy, since each roll takes the first one off. The set-up's own list stays whole and can
   * serve another recorder.
   */
  private readonly dice: number[];
  /**
   * The hero's own statuses by name. Those on dummies are in `statuses`.
   */
  private readonly buffs = new Map<string, BuffRecord>();
  /**
   * Statuses on all dummies in one list, at most one of a name on each body. Ended ones may stay
   * in it, so a reader has to compare `until` with the clock.
   */
  private statuses: (HeldStatus & { value: number })[] = [];
  /**
   * The motion that plays now, or null. `hold` sets its end to infinity, and then just `endMove`,
   * `cut` or another run takes it away.
   */
  private motion: { readonly name: string; end: number } | null = null;
  /**
   * Frames run since the start, over all calls of `pass`. Frame times are multiples of this count,
   * so many short passes give the same frames as one long one.
   */
  private frames = 0;

  /**
   * The order matters: the field must stand before statuses can be put on its dummies, and the
   * hero comes last because building him reads the field and the stats.
   */
  constructor(
    readonly race: string,
    private readonly setup: Setup = {},
  ) {
    this.field = new DummyField(setup, this.life);
    this.stats = { ...roundStats, ...setup.stats };
    this.dice = [...(setup.dice ?? [])];
    for (const [name, lv] of Object.entries(setup.buffs ?? {})) this.buff(name, lv, statusTime, 0);
    for (const [body, { statuses = {} }] of this.field.dummies) {
      // Goes through `put`, so a dummy that is immune or not alive keeps none of the statuses
      // planned for it.
      for (const [name, lv] of Object.entries(statuses)) this.put(body, name, lv, statusTime);
      // A player tells his own.
      if (isMate(body)) body.statuses ??= this.statuses.filter(({ m }) => Object.is(m, body));
    }
    // Copies descriptors and not values. A getter in the set-up stays a getter, and a plain `hp`
    // can replace the built hero's getter, where a simple assignment would throw because that
    // getter has no setter.
    this.hero = Object.defineProperties(this.buildHero(), Object.getOwnPropertyDescriptors(setup.hero ?? {}));
  }

  /** Seconds since the start. */
  get time(): number {
    return (this.clock.now() - this.began) / 1000;
  }

  /** The race's hooks, which a test calls with `hero`. The tick is called by `pass`. */
  get hooks() {
    // A race without hooks gives an empty object, so `pass` can ask for its tick without a check.
    return RaceHooks.get(this.race) ?? {};
  }

  /** The lines of those verbs, or all. */
  log(...verbs: string[]): string[] {
    return this.lines
      .filter(({ verb }) => verbs.length === 0 || verbs.includes(verb))
      .map(({ time, text }) => `${time} ${text}`);
  }

  /** Starts a skill, a step of the normal attack or a channel's run. */
  cast(name: string, plan: CastPlan = {}): this {
    const { race } = this;
    // Looks among skills first, then attacks, then channels, so a name found in an earlier table
    // hides the same name in a later one.
    const skill =
      RaceSkills.get(race)?.get(name) ??
      RaceAttacks.get(race)?.get(name) ??
      RaceChannels.get(race)?.get(name)?.run;
    if (!skill) throw new Error(`${race} has no ${name}`);
    return this.run(name, skill, plan);
  }

  /**
   * Also takes a function that is in no table. With an undefined skill the motion still starts and
   * nothing else happens, which is how `perform` treats a name that the race has no skill for.
   */
  run(name: string, skill: SkillFn | undefined, { lv = 1, fxLv, hits, dur = 15 }: CastPlan = {}): this {
    // Set before the skill is called, because the skill may call `hold` or `endMove` at once and
    // must find its own motion there. Each run makes a new object, even for the same name.
    this.motion = { name, end: this.time + dur };
    const start = {
      sLv: lv,
      fxLv,
      hits,
      target: this.hero.lockedAny(),
      selfLock: this.setup.target === "self",
    };
    skill?.(
      createCastContext(this.hero, start, {
        // Asked anew each time, so `finish` or a change of `state.down` reaches casts that have
        // already begun.
        alive: () => !this.field.finished && !this.state.down,
        motion: () => this.motion,
        every: (fn) => this.life.every(fn),
      }),
    );
    return this;
  }

  /** Something else has taken the motion's place. */
  cut(): this {
    // Scheduled work is not removed here. The cast sees the missing motion through the `motion`
    // function that `run` gave it.
    this.motion = null;
    return this;
  }

  /** The mission has its result. */
  finish(): this {
    // Time can still pass afterwards, but callbacks of the hero's `later` and `every` are skipped
    // and the race's tick is no longer called.
    this.field.finished = true;
    return this;
  }

  /**
   * Runs each frame that falls within the span, then moves the clock over what is left. With
   * frames of 0.02, `pass(0.05)` runs those at 0.02 and 0.04 and stops at 0.05; a further
   * `pass(0.01)` runs the one at 0.06.
   */
  pass(seconds: number): this {
    const { frame = usualFrame } = this.setup;
    const end = this.time + seconds;
    // The small allowance keeps a frame that falls right on the end from being lost to
    // floating-point error.
    while ((this.frames + 1) * frame <= end + 1e-9) {
      this.advanceTo(++this.frames * frame);
      // Comes before the frame's work, so callbacks no longer see a motion that has run out. At
      // the exact moment of its end it still stands.
      if (this.motion && this.time > this.motion.end) this.motion = null;
      this.life.step(frame);
      // Checked after the step, since a callback in that step may have ended the mission.
      if (!this.field.finished) this.hooks.tick?.(this.hero);
    }
    // Moves the clock without a frame. Statuses can run out in this rest, but no callback is
    // called.
    this.advanceTo(end);
    return this;
  }

  private advanceTo(time: number): void {
    // Works from the time to be reached and not by adding frames, so rounding errors do not pile
    // up. The target is rounded to a thousandth of a millisecond: for 0.06 s with 40 ms gone, 60 -
    // 40 gives a step of 20 ms. It never steps backwards.
    this.clock.advance(Math.max(0, Math.round(1e6 * time) / 1000 - 1000 * this.time));
  }

  // Writing -----------------------------------------------------------------------------------------------

  private show(value: unknown, way = false): string {
    if (typeof value === "number") return String(rounded(value));
    if (typeof value === "function") return "fn";
    // Null and undefined both read "-", and strings and booleans read as they are.
    if (typeof value !== "object" || value === null)
      return value === undefined || value === null ? "-" : String(value);
    // With `way` the field's origin is not taken off. A push straight up by 1 reads (0,0,1), and
    // the hero's starting point, taken as a place, reads (0,0,0).
    if (value instanceof Vector3) return `(${this.field.spot(value, way).map((n = 0) => rounded(n))})`;
    if (Array.isArray(value)) return `[${value.map((item) => this.show(item, way))}]`;
    // Must come before the look at `pos`: a dummy has one too, and would be written as a place
    // instead of by its name.
    const name = this.field.dummies.get(value as Foe)?.name;
    if (name) return name;
    if ("pos" in value) return `@${this.show(value.pos)}`;
    // Fields that are undefined are left out, so a spec reads the same whether an option is
    // missing or given as undefined. A null field stays, as "-".
    const fields = Object.entries(value).filter(([, field]) => field !== undefined);
    return `{${fields.map(([key, field]) => `${key}:${this.show(field, offsets.has(key))}`)}}`;
  }

  private write(verb: string, ...args: unknown[]): void {
    // `ways` holds the index of the one argument to read as a direction. A verb that is not in the
    // table has none.
    const words = args.map((arg, at) => this.show(arg, ways[verb] === at));
    // Empty arguments are dropped at the end alone. One in the middle keeps its "-", so that later
    // words stay in their places.
    while (words.at(-1) === "-") words.pop();
    this.lines.push({ time: Number(this.time.toFixed(3)), verb, text: [verb, ...words].join(" ") });
  }

  /** A verb that writes its line and then acts. */
  private verb<Name extends keyof HeroApi>(name: Name, act: HeroApi[Name]): Pick<HeroApi, Name> {
    // Writes first. The line shows the arguments as they were before `act` could change them, and
    // lines that `act` causes, such as those of a performed skill, come after it.
    const noting = (...args: unknown[]): unknown => {
      this.write(name, ...args);
      return (act as (...args: unknown[]) => unknown)(...args);
    };
    return { [name]: noting } as Pick<HeroApi, Name>;
  }

  private switchable(name: string): (on: unknown) => void {
    // Kept by name, so switching on twice still needs just one switching off.
    return (on) => void (on ? this.open.add(name) : this.open.delete(name));
  }

  /** Gives what takes a thing down again, which writes a line the first time. */
  private putUp(ending: string, name: string): () => void {
    // A fresh object for each call, so two things of one name are counted apart in `open`.
    const thing = { name };
    this.open.add(thing);
    // `delete` tells whether the thing was still there, so a second call writes nothing.
    return () => void (this.open.delete(thing) && this.write(ending, name));
  }

  // Statuses ----------------------------------------------------------------------------------------------

  private buff(name: string, lv: number, time: number, value: number): void {
    // A buff of the same name is replaced whole, with the new level and time, even when the old
    // one was higher.
    const status = makeStatus(name, lv, time, value);
    const until = this.clock.now() / 1000 + time;
    this.buffs.set(name, { ...status, src: null, until, left: 0, hits: 0, reversed: 0, next: 0 });
  }

  private takes(body: MaybeFoe): body is Foe {
    // The gate for damage and statuses alike: the body must be alive and its dummy not immune.
    return lives(body) && !this.field.dummies.get(body)?.immune;
  }

  private drop(body: MaybeFoe, name: string): void {
    // Makes a new list instead of changing the old one, so a loop over the old one is not
    // disturbed.
    this.statuses = this.statuses.filter((one) => one.m !== body || one.name !== name);
  }

  /**
   * Gives false, and changes nothing, for a body that takes no status. Otherwise the new status
   * replaces the one of that name on that body.
   */
  private put(body: MaybeFoe, name: string, lv: number, time: number, value = 0): boolean {
    if (!this.takes(body)) return false;
    this.drop(body, name);
    // Players' are kept alike, to answer `statusOn`.
    const m = body as HeldStatus["m"];
    this.statuses.push({ m, name, lv, value, until: this.clock.now() / 1000 + time });
    return true;
  }

  // The hero ----------------------------------------------------------------------------------------------

  private buildHero(): HeroApi {
    const { field, setup, state, stats, life } = this;
    // The clock's seconds, which `until` is measured in. This is not `time`, which counts from the
    // start.
    const now = (): number => this.clock.now() / 1000;
    const dummy = (body: MaybeFoe) => (body ? field.dummies.get(body) : undefined);
    // What a blow would deal, in whole numbers. It is only returned: no dummy loses life by it, so
    // a test that needs a wounded or dead foe sets that on the record.
    const dealt = (body: MaybeFoe, amount: number): number =>
      this.takes(body) ? Math.max(0, Math.floor(amount)) : 0;
    // A blow that lands deals at least 1: an amount of 0.4 gives 1 here and 0 through `dealt`. A
    // body that takes no damage gives 0 in both.
    const blow = (body: MaybeFoe, amount: number): number => dealt(body, Math.max(1, amount));
    // A status counts as over at the very moment of its end.
    const on = (body: MaybeFoe) => this.statuses.filter((one) => one.m === body && one.until > now());
    const levelOn = (body: MaybeFoe, name: string): number =>
      on(body).find((one) => one.name === name)?.lv ?? 0;
    const mineBuff = (name: string): BuffRecord | null => {
      const buff = this.buffs.get(name);
      return buff && buff.until > now() ? buff : null;
    };
    // Throws for a target that is not on the field, so a misspelt name shows at once. "self" gives
    // null here; `run` passes it on as `selfLock`.
    const lockedAny = (): Foe | null =>
      setup.target && setup.target !== "self" ? field.foe(setup.target) : null;
    const ally = (body: MaybeFoe): boolean => isMate(body) && field.isAlly(body);
    // Looks at `finished` when the time comes, not when the work is scheduled.
    const later: HeroApi["later"] = (seconds, fn) => void life.later(seconds, () => field.finished || fn());
    const noEffect = async () => null;
    const avatar = bareAvatar();
    // What a few verbs leave behind for later questions: `markGrand`, `setCage` and `swallow` set
    // it, and `grand`, `cage` and `swallowed` read it.
    const marks: {
      grand: HeroApi["grand"];
      cage: HeroApi["cage"];
      cageEnd: number;
      held: ReturnType<HeroApi["swallowed"]>;
    } = {
      grand: null,
      cage: null,
      cageEnd: 0,
      held: null,
    };
    const notes = Object.fromEntries(
      noted.map((name) => [name, (...args: unknown[]) => this.write(name, ...args)]),
    );

    // biome-ignore format: one answer a line, or a few short ones
    return {
      ...(notes as Record<(typeof noted)[number], () => void>),
      ...scalingApi(() => stats, () => this.dice.shift() ?? 0.999),
      ...directionApi(field), ...shapeApi(field), ...rayApi(field),
      ...missileApi(field, { race: () => this.race, caster: null, tell: (action, [from]) => this.write("launch", action, from) }),

      mem: {}, cid: 1, level: 40, weapon: null, mhp: 1000, s: stats, rm: 1, skin: 100, team: 1, gil: 0, jil: 0, weight: 20,
      avatar, nav: field.nav,
      // Getters, because a plain value would be fixed when the hero is built and miss later
      // changes to `state` and `marks`.
      get hp() { return state.hp; },
      get grand() { return marks.grand; },
      get cage() { return marks.cageEnd > now() ? marks.cage : null; },

      now, later, every: (fn) => void life.every((dt) => !field.finished && fn(dt)),
      myAvatar: () => avatar, myActor: () => 1, myHeight: () => avatar.height,
      has: (id) => !!setup.learned?.includes(id), pas: (name) => setup.pas?.[name] ?? 0, baseStat: (key) => stats[key],
      worn: () => ({ weapon: this.hero.weapon }), bag: () => [], skillMp: () => null,
      curSp: () => state.sp, restSp: () => 20, mana: () => state.mp, down: () => state.down, wantsMove: () => state.wantsMove,
      charging: () => false, chargeMove: () => null, command: () => this.motion?.name ?? "none", castNow: () => null,
      statsOf: (body) => (isMonster(body) ? body.stats : {}), weightOf: (body) => dummy(body)?.weight ?? 0,
      raceOf: (body) => dummy(body)?.race ?? (isMonster(body) ? 3 : 1),
      bodyHeight: (body) => (body ? field.sizeOf(body) : playerSize).height, bodyRadius: (body) => (body ? field.sizeOf(body) : playerSize).girth,
      idle: (body) => !dummy(body)?.busy, running: (body) => !!body?.moving, there: (body) => !!dummy(body),
      ally, lockedAny, locked: () => (ally(lockedAny()) ? null : lockedAny()),
      forceAdj: (force) => force.clone(), pointing: () => false, mouseGround: () => null, onScreen: () => true,
      axis: () => ({ v: 0, h: 0 }), keyDir: () => null, camDist: () => 10, weaponPoint: () => null,
      handPoint: () => field.point([0.3, 0.4, 0.8]),
      crit: (dmg) => dmg, extraHit: () => 0, refuseTake: () => null, spendHate: () => 0, hateOf: (body) => dummy(body)?.hate ?? 0,
      ownSummon: () => null, illusions: () => [], noForce: (body) => !!dummy(body)?.noForce, swallowed: () => marks.held,
      vitals: (body) => (isMonster(body) ? { hp: body.hp, maxHp: body.maxHp, at: Number.POSITIVE_INFINITY } : isMate(body) ? (body.vitals ?? null) : null),
      mineBuff, mine: (name) => mineBuff(name)?.lv ?? 0,
      statusLv: levelOn, statusOn: levelOn, asleep: (body) => levelOn(body, "sleep") > 0,
      statusesOn: (body) => new Map(on(body).map(({ name, lv }) => [name, lv])),
      // A player gives none, a monster gives its own, and no body at all means the hero's buffs.
      // `until` becomes the time left: one of 10 s asked about after 3 s reads 7.
      statusesOf: (body) => (isMate(body) ? [] : body ? on(body) : [...this.buffs.values()].filter(({ until }) => until > now()))
        .map(({ name, lv = 1, until, value = 0 }) => ({ name, lv, time: until - now(), value })),
      held: (name) => this.statuses.filter((one) => one.name === name && one.until > now() && lives(one.m)),
      slide: (pos, step) => field.nav.move(pos, step),
      // The height is always written, as 1.5 when absent. A source that is the target itself
      // counts as none and drops off the line.
      hitFx: (name, target, h = 1.5, from) => this.write("hitFx", name, target, h, from === target ? null : from),

      ...this.verb("hit", blow), ...this.verb("copyHit", blow), ...this.verb("defHit", blow),
      ...this.verb("effect", dealt), ...this.verb("raw", dealt), ...this.verb("summonBlow", dealt),
      ...this.verb("sp", (amount) => { state.sp += amount; }),
      ...this.verb("useMana", (amount) => { state.mp -= amount; }),
      ...this.verb("status", (...args) => this.put(...args)), ...this.verb("afflict", (...args) => void this.put(...args)),
      ...this.verb("dot", (body, name, lv, time) => isMonster(body) && this.put(body, name, lv, time)),
      ...this.verb("undot", (body, name) => this.drop(body, name)), ...this.verb("endStatus", (body, name) => this.drop(body, name)),
      ...this.verb("buffSelf", ({ status, lv = 1, time = 1, value = 0 }) => this.buff(status, lv, time, value)),
      ...this.verb("unbuff", (name) => void this.buffs.delete(name)),
      ...this.verb("field", (spec) => ({ spec, pos: (spec.at ?? field.hero.pos).clone(), until: now() + spec.time, gone: false })),
      ...this.verb("swallow", (monster) => { marks.held = monster; }), ...this.verb("spit", () => { marks.held = null; }),
      ...this.verb("markGrand", (pos, lv) => { marks.grand = { pos: pos.clone(), lv }; }),
      ...this.verb("unmarkGrand", () => { marks.grand = null; }),
      ...this.verb("setCage", (pos, secs) => void Object.assign(marks, { cage: { pos: pos.clone() }, cageEnd: now() + secs })),
      ...this.verb("fxAt", noEffect), ...this.verb("fxOn", noEffect), ...this.verb("fxOf", noEffect),
      ...this.verb("wall", (_, pos) => pos.clone()), ...this.verb("summonMove", () => true),
      ...this.verb("awaitAction", (_, secs, fn) => later(secs, () => fn(null))),
      ...this.verb("ghost", this.switchable("ghost")), ...this.verb("vanish", this.switchable("vanish")),
      ...this.verb("camLock", this.switchable("camLock")),
      ...this.verb("warp", (point) => void field.hero.pos.copy(point)),
      ...this.verb("hold", () => { if (this.motion) this.motion.end = Number.POSITIVE_INFINITY; }),
      ...this.verb("endMove", () => void this.cut()),
      ...this.verb("perform", (name, lv) => void this.run(name, RaceSkills.get(this.race)?.get(name), { lv })),
      ...this.verb("place", (name, pos, { life: seconds = 60 } = {}) => {
        // Removed by the caller or after its time, 60 s when not given. `gone` lets just the first
        // of the two write "unplace".
        const placed = {
          at: pos.clone(), gone: false, clip: (clip: string) => this.write("clip", name, clip),
          remove: () => { if (!placed.gone) this.write("unplace", name); placed.gone = true; },
        };
        later(seconds, placed.remove);
        return placed;
      }),
      ...this.verb("carry", (name, from) => {
        // Its own vector, so moving the carried thing leaves the caller's point as it was.
        const pos = from.clone();
        return { pos, move: (step) => void field.nav.move(pos, step), remove: this.putUp("uncarry", name) };
      }),
      ...this.verb("carryFx", (_, name, pos) => {
        // `copy` returns the node's position itself, so whoever changes the returned `pos` moves
        // the node.
        const node = new Object3D();
        return { node, pos: node.position.copy(pos), aim: () => {}, end: this.putUp("endFx", name) };
      }),
      ...this.verb("told", (name) => ({ tell: () => {}, end: this.putUp("untold", name) })),
      ...this.verb("weaponTo", (name) => ({ back: this.putUp("weaponBack", name) })),
    };
  }
}
