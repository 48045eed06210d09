// Keeps the graphics quality where the machine draws smoothly, as long as the player leaves the choice to the page.
import { realClock, wallTime } from "../../core/clock";
import { numberOr, recordOr, textOr } from "../../core/read";
import { Settings } from "../../core/settings";
import { safeLocalStorage } from "../../core/storage";
import type { RenderEngine } from "../engine/engine";
import { gpuRendererName, guessQualityLevel, isMobileDevice } from "../engine/quality-guess";
import { autoQualityLevel, changeAutoLevel, qualityLevelNames, startAutoLevel } from "./quality";

const levelKey = "brm.gfxAuto";
const rememberedFor = 14 * 24 * 3_600_000;
const highestLevel = qualityLevelNames.length - 1;

const windowLength = 3000;
const holdOff = 2500;
/** A frame this long tells of loading, not of drawing. */
const hiccup = 250;
const fewestSamples = 20;
const slowAbove = 1.32;
const slowWindows = 2;
const fastBelow = 1.08;
const fastWindows = 10;
/** A level that was too much is not tried again so soon. */
const avoidedFor = 600_000;

/** The milliseconds that a frame should take, by the frame cap and the display's refresh interval (0 if unknown). */
export function targetFrameTime(fpsCap: number, vsync: number): number {
  const base = 1000 / (fpsCap > 0 ? Math.min(fpsCap, 60) : 60);
  const capped = 1000 / fpsCap - 2;
  if (fpsCap <= 0 || vsync <= 0 || vsync >= capped) return base;
  // A capped frame waits for the next refresh.
  return Math.max(base, Math.ceil(capped / vsync) * vsync);
}

/** Judges frame times in windows of a few seconds. Times are in milliseconds. */
export class FrameJudge {
  private samples: number[] = [];
  private windowStart: number | null = null;
  private before: number | null = null;
  private heldUntil = 0;
  private slow = 0;
  private fast = 0;

  reset(now: number, hold = 0): void {
    this.samples = [];
    this.windowStart = null;
    this.slow = this.fast = 0;
    this.heldUntil = Math.max(this.heldUntil, now + hold);
  }

  /** Takes a frame, and gives the step that the quality should make: -1, 0 or 1. */
  frame(now: number, target: number, counts: boolean): number {
    const took = now - (this.before ?? now);
    this.before = now;
    if (!counts) this.reset(now);
    else if (took > hiccup) this.reset(now, holdOff);
    else if (now >= this.heldUntil) return this.sample(now, took, target);
    return 0;
  }

  private sample(now: number, took: number, target: number): number {
    this.windowStart ??= now;
    this.samples.push(took);
    if (now - this.windowStart < windowLength) return 0;
    const samples = this.samples.sort((a, b) => a - b);
    this.samples = [];
    this.windowStart = now;
    return samples.length < fewestSamples ? 0 : this.judge(samples, target);
  }

  private judge(sorted: readonly number[], target: number): number {
    const rank = (share: number): number => sorted[Math.floor(share * sorted.length)] ?? 0;
    if (rank(0.5) > slowAbove * target) {
      this.fast = 0;
      this.slow += 1;
      return this.slow >= slowWindows ? -1 : 0;
    }
    this.slow = 0;
    this.fast = rank(0.9) > fastBelow * target ? 0 : this.fast + 1;
    if (this.fast < fastWindows) return 0;
    this.fast = 0;
    return 1;
  }
}

function rememberedLevel(gpu: string): number | null {
  try {
    const { level, at, gpu: of } = recordOr(JSON.parse(safeLocalStorage.get(levelKey) ?? "null"));
    const known = numberOr(level, -1);
    const fresh = wallTime() - numberOr(at) < rememberedFor;
    return textOr(of) === gpu && fresh && Number.isInteger(known) && known >= 0 && known <= highestLevel
      ? known
      : null;
  } catch {
    return null;
  }
}

/** Lives as long as the page. `inPlay` tells whether the player is in a town or a mission. */
export function installQualityTuner(engine: RenderEngine, inPlay: () => boolean): void {
  const gpu = gpuRendererName(engine.renderer.getContext());
  const { deviceMemory } = navigator as { deviceMemory?: number };
  const device = { mem: deviceMemory ?? 0, mobile: isMobileDevice() };
  startAutoLevel(rememberedLevel(gpu) ?? autoQualityLevel() ?? guessQualityLevel(gpu, device));

  const judge = new FrameJudge();
  const leftAt = new Map<number, number>();
  let lost = false;
  const rest = (): void => judge.reset(realClock.now(), holdOff);
  engine.canvas.addEventListener("webglcontextlost", () => {
    lost = true;
  });
  engine.canvas.addEventListener("webglcontextrestored", () => {
    lost = false;
    rest();
  });
  document.addEventListener("visibilitychange", rest);

  engine.onRender(() => {
    const now = realClock.now();
    const counts = Settings.quality === "auto" && !Settings.lowPower && !document.hidden && !lost && inPlay();
    const step = judge.frame(now, targetFrameTime(Settings.fps, engine.vsync), counts);
    const level = autoQualityLevel() ?? 0;
    const next = level + step;
    if (step === 0 || next < 0 || next > highestLevel) return;
    if (step > 0 && now - (leftAt.get(next) ?? Number.NEGATIVE_INFINITY) < avoidedFor) return;
    if (step < 0) leftAt.set(level, now);
    rest();
    safeLocalStorage.set(levelKey, JSON.stringify({ level: next, at: wallTime(), gpu }));
    console.info(`[graphics] auto: ${qualityLevelNames[level]} -> ${qualityLevelNames[next]}`);
    changeAutoLevel(next);
  });
}
