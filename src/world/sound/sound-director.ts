// Turns what happens in the game into sounds: cues of animation clips, positional loops, the ambience of a map.

import { type Camera, type Object3D, Vector3 } from "three";
import { keepLoading } from "../../core/assets/load-retry";
import { loadTableIfThere } from "../../core/assets/load-table";
import { realClock } from "../../core/clock";
import { random } from "../../core/random";
import { ownValue, recordOr } from "../../core/read";
import { Settings } from "../../core/settings";
import { isRaceCode, raceRow } from "../../game/rules/characters/races";
import type { UpdateCallback } from "../engine/frame-loop";
import { contentPoint } from "../space";
import { audioPlayer, type SoundIndex, type SoundLoop } from "./audio";
import { type CueTable, type Prefab, prefabOf, readCues, type SoundRange, type SoundSpec } from "./cue-table";

export interface CueOptions {
  /** Whose range, volume and named sounds count; the class itself when none is given. */
  readonly prefab?: string;
  /** Only the cues of this stretch of the clip, which starts now. */
  readonly span?: readonly [from: number, to: number];
  /** The local player's own body. */
  readonly local?: boolean;
  /** False for bodies whose voice isn't heard even in a mission. */
  readonly mate?: boolean;
  /** Where it sounds: a node, as it is when each cue plays, or a fixed point. */
  readonly obj?: Object3D | null;
  /**
   * Counts only without an `obj`. With neither, a cue plays at full volume in the middle and the
   * camera isn't shaken.
   */
  readonly pos?: Readonly<Vector3> | null;
}

export interface WatchedBody {
  readonly who: { readonly obj: Object3D | null; readonly local?: boolean; gone?(): boolean };
  readonly name: string;
  readonly cls?: string | null;
  /** The name of the clip that plays now, and its time. */
  clip(): string | null | undefined;
  time(): number | null | undefined;
}

export interface SoundingMonster {
  readonly name?: string | null;
  readonly cls?: string | null;
  readonly root?: Object3D | null;
}

export type CameraShaker = (strength: number) => void;

/**
 * A watched body with what `findEvents` looked up for it and how far `follow` has come in its
 * clip.
 */
interface Watch extends WatchedBody {
  /** Found once the table is there. */
  prefab?: string;
  cueClass?: string;
  events?: CueTable["events"][string];
  /**
   * The clip time up to which events have been dealt with; -1 lies before them all.
   */
  last: number;
  current: string | null;
  /** The events of that clip; most clips have none. */
  rows: CueTable["events"][string][string] | null;
}

interface Ambience {
  readonly loop: SoundLoop;
  readonly at: Vector3;
  readonly volume: number;
  readonly range: SoundRange;
}

const usualRange: SoundRange = [0, 50];
/**
 * For loops and effects; also fills in for a minimum or maximum that is 0 or left out.
 */
const loopRange: SoundRange = [1, 50];
const otherVoice = 0.75;
const cueGap = 0.03;
/**
 * A gain up to this isn't played at all; with the usual range that is from about 49.5 on.
 */
const faintest = 0.01;
const widestPan = 0.7;
/**
 * In seconds, as it is compared with summed frame times, while `loopBeat` is in milliseconds for
 * the timer.
 */
const listenEvery = 0.1;
const loopBeat = 200;
const shakeReach = 100;

const withoutDigits = (name: string): string => name.replace(/\d+$/, "");

/** Turns what happens in the game into sounds; the page has one, the `soundDirector`. */
export class SoundCues {
  /** Others' voices and battle cries are heard in missions only. */
  inMission = false;
  private table: CueTable = readCues({});
  /**
   * Tells a table that isn't there yet from one without events, so that `lookAt` doesn't drop
   * bodies too early.
   */
  private tableArrived = false;
  private listener: Camera | null = null;
  private shaker: CameraShaker | null = null;
  private readonly watches = new Map<unknown, Watch>();
  private ambience: Ambience[] = [];
  private map: string | null = null;
  private sinceListen = 0;

  /** Only the first call counts. */
  init(
    engine: { readonly camera: Camera; onUpdate(fn: UpdateCallback): unknown },
    { shake }: { shake?: CameraShaker | null } = {},
  ): void {
    if (this.listener) return;
    this.listener = engine.camera;
    this.shaker = shake ?? null;
    void this.load();
    engine.onUpdate((dt) => {
      // Events need a look on each frame to sound in time; the ambience changes slowly and is set
      // again only after more than 0.1 s.
      this.tick();
      this.sinceListen += dt;
      if (this.sinceListen <= listenEvery) return;
      this.sinceListen = 0;
      this.listen();
    });
  }

  setShaker(shake: CameraShaker | null): void {
    this.shaker = shake;
  }

  /** Plays the cues of a class's clip; false when it has none. */
  play(cls: string, clip: string, options: CueOptions = {}): boolean {
    // True says that the clip has cues, not that one was heard: flags, span or distance may still
    // silence them.
    const cues = this.cuesOf(cls, clip);
    if (!cues) return false;
    const { span, local = false } = options;
    const prefab = ownValue(this.table.prefabs, options.prefab ?? cls) ?? {};
    for (const [at, spec, cueVolume, flag] of cues) {
      // Both ends of the span count. Who hears a cue is settled here, not when its delay is over.
      if ((span && (at < span[0] || at > span[1])) || !this.isHeard(flag, options)) continue;
      const sound = pickSound(spec, prefab);
      if (!sound) continue;
      const volume = cueVolume * (prefab.v ?? 1) * (flag === "voice" && !local ? otherVoice : 1);
      // The place is looked up when the cue fires, so a delayed sound comes from where a moving
      // body is by then.
      const fire = () => this.playAt(sound, placeOf(options), volume, prefab.d ?? usualRange);
      const delay = span ? at - span[0] : at;
      if (delay > 0) realClock.setTimeout(fire, delay * 1000);
      else fire();
    }
    // Shakes at once, whatever the times of the cues, and by its own reach instead of the prefab's
    // range.
    if (ownValue(this.table.shake, cls)?.includes(clip)) this.shake(placeOf(options));
    return true;
  }

  /** A hero's clip; a race of "body:" and a class means a transform body. */
  hero(race: string, anim: string, options: CueOptions = {}): void {
    // For "nAttack2" the names tried are "RPC_nAttack2", "RPC_nAttack" and "nAttack2"; the first
    // with cues wins.
    const cls = heroClass(race);
    if (cls)
      this.playFirst(cls, [`RPC_${anim}`, `RPC_${withoutDigits(anim)}`, anim], { ...options, prefab: cls });
  }

  heroHit(race: string, anim: string, { local }: CueOptions, positions: readonly Readonly<Vector3>[]): void {
    const cls = heroClass(race);
    // One blow sounds once, at the first body it hits, however many there are.
    const [pos] = positions;
    if (!cls || !pos) return;
    this.playFirst(cls, [`RPC_${anim}_hit`, `RPC_${withoutDigits(anim)}_hit`], { local, pos, prefab: cls });
  }

  mount(prefab: string, clips: string | readonly string[], options: CueOptions = {}): void {
    const cls = ownValue(this.table.prefabs, prefab)?.cls;
    if (cls) this.playFirst(cls, typeof clips === "string" ? [clips] : clips, { ...options, prefab });
  }

  monster({ name, cls, root }: SoundingMonster, clip: string, pos: Readonly<Vector3> | null = null): void {
    if (!name) return;
    const prefab = prefabOf(name, this.table, cls);
    // The prefab's class goes before the given one here; in `findEvents` it is the other way
    // round.
    const cueClass = prefab?.cls ?? cls;
    if (cueClass) this.play(cueClass, clip, { prefab: prefab?.key, pos, obj: pos ? null : root });
  }

  /** Plays a body's sounds as its clips pass their events, until it is unwatched or gone. */
  watch(key: unknown, body: WatchedBody): void {
    // The copy is shallow: `who` stays the caller's object, so a getter for `obj` there keeps
    // giving the present body. Watching a key again starts it afresh.
    this.watches.set(key, { ...body, last: -1, current: null, rows: null });
  }

  unwatch(key: unknown): void {
    this.watches.delete(key);
  }

  /** Looks at all watched bodies once. */
  tick(): void {
    // `lookAt` may delete the entry it is given; a Map allows that during `forEach`.
    this.watches.forEach(this.lookAt);
  }

  private readonly lookAt = (watch: Watch, key: unknown): void => {
    // Before the table arrives a body just waits. Afterwards its events are sought once, and a
    // body without any is dropped.
    if (watch.who.gone?.() || (this.tableArrived && !watch.events && !this.findEvents(watch)))
      this.watches.delete(key);
    else if (watch.events) this.follow(watch, watch.events);
  };

  /** The sounds of an effect at a point; gives back what stops its loops. */
  effect(fxKey: string, name: string, pos: Readonly<Vector3>): () => void {
    const cues = ownValue(ownValue(this.table.effects, fxKey) ?? {}, name) ?? [];
    // A copy, since delayed sounds and loops read the point later, when the caller may have
    // changed its vector.
    const at = new Vector3().copy(pos);
    const stops = cues.map(([sound, volume, delay = 0, loop, min, max]) => {
      const range: SoundRange = [min || loopRange[0], max || loopRange[1]];
      // A loop starts right away, whatever its delay; only single sounds wait.
      if (loop) return this.runLoop(sound, volume, range, () => at);
      const fire = () => this.playAt(sound, at, volume, range);
      if (delay > 0) realClock.setTimeout(fire, delay * 1000);
      else fire();
      return null;
    });
    return () => {
      for (const stop of stops) stop?.();
    };
  }

  /** The loop that belongs to an object and follows it; gives back what stops it. */
  own(key: string, node: Object3D): () => void {
    // The caller may stop the loop before the table has arrived; then it must not start at all.
    let stopped = false;
    let stop: (() => void) | null = null;
    void this.load().then(() => {
      const row = ownValue(this.table.own, key);
      if (stopped || !row) return;
      const [sound, volume, , min, max] = row;
      const at = new Vector3();
      const range: SoundRange = [min || loopRange[0], max || loopRange[1]];
      stop = this.runLoop(sound, volume, range, () => node.getWorldPosition(at));
    });
    return () => {
      stopped = true;
      stop?.();
    };
  }

  /** Changes to the ambience of a map; null for none. */
  setMap(map: string | null): void {
    if (map === this.map) return;
    // Set before loading, because `stale` compares against it to tell whether this map is still
    // wanted.
    this.map = map;
    // `splice(0)` empties the list while handing over the old loops, so `listen` can't set a
    // stopped one.
    for (const { loop } of this.ambience.splice(0)) loop.stop();
    if (map === null) return;
    const load = () => audioPlayer.index();
    const stale = (): boolean => this.map !== map;
    const begin = ({ ambience }: SoundIndex): void => {
      if (stale()) return;
      this.ambience = (ownValue(ambience, map) ?? []).map(([sound, x, y, z, volume, min, max]) => ({
        loop: audioPlayer.loop(sound),
        at: contentPoint(x, y, z),
        volume,
        range: [min, max],
      }));
      // Gives the new loops their volume now instead of at the next round of `listen`.
      this.listen();
    };
    keepLoading(load, stale).then(begin, () => {});
  }

  /** Sets the ambience to where the camera is now. */
  listen(): void {
    for (const { loop, at, volume, range } of this.ambience)
      loop.set(volume * this.gainAt(at, range), this.panAt(at));
  }

  private load(): Promise<void> {
    return keepLoading(() => loadTableIfThere("audio/sounds.json", this.takeTable));
  }

  /**
   * An arrow function, so that `this` holds when it is handed to the loader.
   */
  private readonly takeTable = (file: unknown): void => {
    this.table = readCues(recordOr(file));
    this.tableArrived = true;
  };

  private cuesOf(cls: string, clip: string) {
    const cues = ownValue(ownValue(this.table.classes, cls) ?? {}, clip);
    // An empty list counts as no cues, so `playFirst` goes on to the next name.
    return cues && cues.length > 0 ? cues : null;
  }

  private playFirst(cls: string, clips: readonly string[], options: CueOptions): void {
    const clip = clips.find((name) => this.cuesOf(cls, name));
    if (clip) this.play(cls, clip, options);
  }

  private isHeard(flag: string | undefined, { local = false, mate }: CueOptions): boolean {
    if (flag === "me") return local;
    if (flag === "mission") return local || this.inMission;
    // The setting silences the player's own voice too. A `mate` left out counts as true.
    if (flag === "voice") return Settings.playerVoice && (local || (this.inMission && mate !== false));
    return true;
  }

  private playAt(sound: string, at: Readonly<Vector3> | null, volume: number, range: SoundRange): void {
    if (volume <= 0) return;
    const flat = audioPlayer.flat(sound);
    // Flat sounds ignore distance and direction: full gain, no pan.
    const gain = flat ? 1 : this.gainAt(at, range);
    if (gain > faintest)
      audioPlayer.play(sound, { volume: volume * gain, pan: flat ? 0 : this.panAt(at), gap: cueGap });
  }

  private runLoop(sound: string, volume: number, range: SoundRange, place: () => Vector3): () => void {
    const loop = audioPlayer.loop(sound);
    const follow = () => {
      const at = place();
      loop.set(volume * this.gainAt(at, range), this.panAt(at));
    };
    // Once now, or the loop would have to wait 200 ms for its first volume and pan.
    follow();
    const beat = realClock.setInterval(follow, loopBeat);
    return () => {
      realClock.clearInterval(beat);
      loop.stop();
    };
  }

  /**
   * Falls evenly from 1 at `min` to 0 at `max`: for [1, 20] a distance of 10 gives 1 - 9 / 19,
   * about 0.53.
   */
  private gainAt(at: Readonly<Vector3> | null, [min, max]: SoundRange): number {
    if (!at || !this.listener) return 1;
    const distance = ear.setFromMatrixPosition(this.listener.matrixWorld).distanceTo(at);
    // Without a stretch to fade over, the division would fail or turn around; the sound is then
    // simply on up to `max`.
    if (max <= min) return distance <= max ? 1 : 0;
    return 1 - Math.min(1, Math.max(0, (distance - min) / (max - min)));
  }

  private panAt(at: Readonly<Vector3> | null): number {
    if (!at || !this.listener) return 0;
    const { matrixWorld } = this.listener;
    // The vector from the ear to the sound. Its share along the camera's x axis, divided by the
    // distance, runs from -1 at the left to 1 at the right.
    const towards = ear.setFromMatrixPosition(matrixWorld).sub(at).negate();
    const distance = towards.length();
    if (distance <= 0.5) return 0;
    return (widestPan * towards.dot(right.setFromMatrixColumn(matrixWorld, 0).normalize())) / distance;
  }

  private shake(at: Readonly<Vector3> | null): void {
    if (!this.shaker || !this.listener || !at) return;
    const distance = ear.setFromMatrixPosition(this.listener.matrixWorld).distanceTo(at);
    // From 100 on nothing shakes. Nearer, 80 gives 0.2, while 30 is held at 0.4 and 95 raised to
    // 0.1.
    if (distance < shakeReach) this.shaker(Math.min(0.4, Math.max(0.1, 0.01 * (shakeReach - distance))));
  }

  private findEvents(watch: Watch): boolean {
    const prefab = prefabOf(watch.name, this.table, watch.cls);
    const { events } = this.table;
    // Events of the prefab found go first, then those under the body's own name.
    watch.events = (prefab && ownValue(events, prefab.key)) ?? ownValue(events, watch.name);
    watch.prefab = prefab?.key ?? watch.name;
    watch.cueClass = watch.cls ?? prefab?.cls ?? watch.name;
    return watch.events !== undefined;
  }

  private follow(watch: Watch, events: CueTable["events"][string]): void {
    const clip = watch.clip() ?? null;
    if (clip !== watch.current) {
      watch.current = clip;
      watch.rows = (clip !== null && ownValue(events, clip)) || null;
      // Just before the present time, so an event exactly now still plays while earlier ones of
      // the clip are skipped.
      watch.last = ((watch.rows && watch.time()) ?? 0) - 0.001;
    }
    const { rows } = watch;
    if (!rows) return;
    const time = watch.time() ?? null;
    if (time === null) {
      watch.last = -1;
      return;
    }
    // Time running backwards within the same clip means it started over. From 1.9 to 0.1, events
    // after 1.9 and those up to 0.1 are due.
    const looped = time < watch.last;
    for (const [at, cue] of rows) {
      // The old time is left out and the new one included, so an event on the border plays in one
      // frame only.
      if (looped ? at > watch.last || at <= time : at > watch.last && at <= time)
        this.play(watch.cueClass ?? watch.name, cue, { ...watch.who, prefab: watch.prefab });
    }
    watch.last = time;
  }
}

/**
 * Scratch vectors, overwritten by each `gainAt`, `panAt` and `shake`; no result may be kept in
 * them.
 */
const ear = new Vector3();
const right = new Vector3();

function heroClass(race: string): string | null {
  if (race.startsWith("body:")) return race.slice("body:".length);
  return isRaceCode(race) ? raceRow(race).name : null;
}

function placeOf({ obj, pos }: CueOptions): Readonly<Vector3> | null {
  // Needs a vector of its own: in `ear` the point would be overwritten before its distance is
  // measured.
  return obj ? obj.getWorldPosition(new Vector3()) : (pos ?? null);
}

function pickSound(spec: SoundSpec | undefined, prefab: Prefab): string | null {
  if (!spec) return null;
  if (typeof spec !== "string") return spec[Math.floor(random() * spec.length)] ?? null;
  return spec.startsWith("@") ? pickSound(ownValue(prefab.f ?? {}, spec.slice(1)), {}) : spec;
}

export const soundDirector = new SoundCues();
