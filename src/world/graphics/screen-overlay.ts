// Timed looks over the whole 3D view: colour ramps, a trail that smears the picture toward a point, and a warp that
// enlarges it. Each fades in, holds and fades out by itself.
import { Color, LinearSRGBColorSpace } from "three";
import { pageSeconds } from "../../core/clock";
import { clamp, clamp01 } from "../../core/numbers";
import { numberOr, ownValue } from "../../core/read";
import { Scope } from "../../core/scope";
import type { RenderEngine } from "../engine/engine";
import { canvasLooksOf } from "./canvas-looks";
import { type ColourLook, partialFilter } from "./colour-looks";
import { type ScreenRamp, screenPicture, screenRamps, screenTexture } from "./screen-ramps";

/** Seconds of delay, fading in, holding and fading out. */
export type Envelope = Readonly<Partial<Record<"x" | "y" | "z" | "w", number>>>;
type Mask = string | null | undefined;

const warpMasks: ReadonlySet<string> = new Set(["zoomMask"]);

class Fade {
  private start: number;
  private readonly rise: number;
  private readonly hold: number;
  private readonly fall: number;

  constructor({ x, y, z, w }: Envelope) {
    this.start = pageSeconds() + numberOr(x);
    this.rise = numberOr(y);
    this.hold = numberOr(z);
    this.fall = numberOr(w);
  }

  get over(): boolean {
    return pageSeconds() > this.start + this.rise + this.hold + this.fall;
  }

  /** From 0 to 1. */
  get level(): number {
    const age = pageSeconds() - this.start;
    if (age < this.rise) return clamp01(age / Math.max(0.001, this.rise));
    return clamp01(1 - (age - this.rise - this.hold) / Math.max(0.001, this.fall));
  }

  advance(seconds: number): void {
    this.start -= seconds;
  }
}

/** What a ramp looks like at a level from 0 to 1; nothing until its pictures have come. */
type Ramp = (level: number) => ColourLook | null;

const strongestTint = 0.75;

interface Trail {
  readonly front: HTMLCanvasElement;
  readonly back: HTMLCanvasElement;
  /** The front holds no picture yet. */
  fresh: boolean;
}

/** Right over another element, so that name tags, damage numbers and the HUD stay clear. */
function cover<Element extends HTMLElement>(element: Element, below: HTMLElement): Element {
  element.style.cssText = "position:fixed;inset:0;width:100%;height:100%;pointer-events:none;opacity:0";
  below.after(element);
  return element;
}

function setMask({ style }: HTMLElement, mask: Mask, mode: "luminance" | "alpha"): void {
  style.setProperty("mask-image", mask && mask !== "none" ? `url("${screenPicture(mask)}")` : "none");
  style.setProperty("mask-size", "100% 100%");
  style.setProperty("mask-mode", mode);
}

function rampLook(name: string, ramp: ScreenRamp, mask: Mask): Ramp {
  if (!mask || mask === "none") {
    const texture = screenTexture(name);
    const look = { ramp: texture, level: 0 };
    return (level) => (texture.image ? Object.assign(look, { level }) : null);
  }
  if ("filter" in ramp) return (level) => partialFilter(ramp.filter, level);
  const texture = screenTexture(mask);
  const { r, g, b } = new Color().setStyle(ramp.colour, LinearSRGBColorSpace);
  const look = {
    tint: [r, g, b] as const,
    blend: ramp.blend,
    mask: texture,
    byLight: mask === "zoomMask",
    level: 0,
  };
  return (level) => (texture.image ? Object.assign(look, { level: strongestTint * level }) : null);
}

export class ScreenOverlay {
  private readonly canvas: HTMLCanvasElement;
  private readonly scope = new Scope();
  private readonly layers = new Map<Fade, Ramp>();
  private readonly warps = new Map<Fade, number>();
  private trail: Trail | null = null;
  private smear = { fade: new Fade({}), amount: 0, scale: 1, x: 0.5, y: 0.5 };

  constructor(engine: Pick<RenderEngine, "canvas" | "onUpdate" | "onRender">) {
    this.canvas = engine.canvas;
    this.scope.add(engine.onUpdate(() => this.update()));
    this.scope.add(engine.onRender(() => this.blurFrame()));
  }

  add(rampName: string, mask: Mask, envelope: Envelope): void {
    const ramp = ownValue(screenRamps, rampName);
    if (ramp) this.layers.set(new Fade(envelope), rampLook(rampName, ramp, mask));
  }

  /** Takes the place of a running trail. The centre is in shares of the view, from its lower left. */
  blur(
    amount: number,
    scale: number,
    _extra: number,
    centre: { x: number; y: number } | null,
    mask: Mask,
    envelope: Envelope,
  ): void {
    const make = (): HTMLCanvasElement => document.createElement("canvas");
    this.trail ??= { front: cover(make(), this.canvas), back: make(), fresh: true };
    setMask(this.trail.front, mask, "luminance");
    this.smear = {
      fade: new Fade(envelope),
      amount: clamp(amount || 1, 1, 9) / 20 + 0.5,
      scale: 1 - clamp(scale || 0, -9, 9) / 100,
      x: centre?.x ?? 0.5,
      y: 1 - (centre?.y ?? 0.5),
    };
  }

  warp(amount: number, mask: string, _extra: number, envelope: Envelope): void {
    if (warpMasks.has(mask)) this.warps.set(new Fade(envelope), amount);
  }

  /** For a skipped cut scene: the ramps are that much further on. */
  advance(seconds: number): void {
    for (const fade of this.layers.keys()) fade.advance(seconds);
  }

  clear(): void {
    this.layers.clear();
    this.warps.clear();
    this.dropTrail();
    canvasLooksOf(this.canvas).setShare(this, [], 0);
  }

  dispose(): void {
    this.scope.dispose();
    this.clear();
  }

  update(): void {
    if (this.layers.size + this.warps.size === 0) return;
    let warp = 0;
    for (const [fade, amount] of this.warps) {
      if (fade.over) this.warps.delete(fade);
      else warp = Math.max(warp, amount * fade.level);
    }
    const looks: ColourLook[] = [];
    for (const [fade, ramp] of this.layers) {
      if (fade.over) {
        this.layers.delete(fade);
        continue;
      }
      const look = fade.level > 0 ? ramp(fade.level) : null;
      if (look) looks.push(look);
    }
    canvasLooksOf(this.canvas).setShare(this, looks, warp);
  }

  /** Lays the new picture thinly over the last trail, which is zoomed about the centre. It works at half size. */
  blurFrame(): void {
    const { trail, canvas } = this;
    if (!trail) return;
    const { fade, amount, scale, x, y } = this.smear;
    if (fade.over) {
      this.dropTrail();
      return;
    }
    const { front, back } = trail;
    const width = Math.max(1, Math.round(canvas.width / 2));
    const height = Math.max(1, Math.round(canvas.height / 2));
    if (front.width !== width || front.height !== height) {
      for (const sheet of [front, back]) Object.assign(sheet, { width, height });
      trail.fresh = true;
    }
    const work = back.getContext("2d");
    const shown = front.getContext("2d");
    if (!work || !shown) return;
    const strength = fade.level * amount;
    work.globalAlpha = 1;
    work.clearRect(0, 0, width, height);
    if (!trail.fresh && strength > 0) {
      const grown = 1 / scale;
      work.drawImage(front, x * width * (1 - grown), y * height * (1 - grown), width * grown, height * grown);
      work.globalAlpha = 1 - strength;
    }
    work.drawImage(canvas, 0, 0, width, height);
    trail.fresh = false;
    shown.clearRect(0, 0, width, height);
    shown.drawImage(back, 0, 0);
    // The copy knows nothing of the canvas's filters.
    if (front.style.filter !== canvas.style.filter) front.style.filter = canvas.style.filter;
    front.style.opacity = strength > 0 ? "1" : "0";
  }

  private dropTrail(): void {
    this.trail?.front.remove();
    this.trail = null;
  }
}
