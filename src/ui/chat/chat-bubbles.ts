// Shows what players say around them as speech bubbles over their heads.

import { type Object3D, Vector3 } from "three";
import { openPicture } from "../../core/assets/pictures";
import { pageClock } from "../../core/clock";
import { Settings } from "../../core/settings";
import { tagGap } from "../../world/labels/nametags";
import { addOverlayLayer, projectToScreen, type ScreenPoint } from "../../world/labels/overlay";
import { isLoaded, type PictureSheet } from "../../world/labels/picture-sheet";
import { type Ruler, TextPicture } from "../../world/labels/text-picture";
import { skinImage } from "../kit/skin";
import { splitWords } from "../kit/thai-words";

interface Speaker {
  readonly avatar: { readonly root: Object3D; readonly height: number } | null;
  /** The name over the head, which rises with a rider. */
  readonly label: Object3D | null;
}

/** Where the local player is: a town or a mission. */
interface BubblePlace {
  readonly player: Speaker;
  readonly remotes: { readonly byActor: ReadonlyMap<number, Speaker & { readonly name: string }> };
}

export interface BubbleContext {
  here(): BubblePlace | null | undefined;
  /** The own character's name. */
  me(): string | null | undefined;
}

/** Wide enough for about as many letters as the text has. */
interface Shape {
  readonly image: HTMLImageElement;
  /** Takes the picture's place while that is missing. */
  readonly plain: HTMLCanvasElement;
  readonly width: number;
}

interface Bubble {
  readonly text: string;
  readonly until: number;
  readonly shape: Shape;
  readonly writing: TextPicture;
}

const bubbleLayer = 1;
const life = 6;
const farthest = 12;
const usualHeight = 1.6;
const overHead = 0.35;
const longText = 20;
/** Sizes on a screen 1024 high. */
const design = { height: 64, margin: 28, font: 14, line: 16, thaiLine: 19, middle: 0.42 } as const;
/** On small screens the letters stay 10 pixels high. */
const smallestScale = 10 / design.font;

let context: BubbleContext | null = null;
let shapes: { readonly short: Shape; readonly long: Shape } | null = null;
const bubbles = new Map<string, Bubble>();

function loadShape(name: string, width: number): Shape {
  return { image: openPicture(skinImage(`chatbubble/chatbubble_${name}`)), plain: plainBubble(width), width };
}

export function installChatBubbles(next: BubbleContext): void {
  context = next;
  if (shapes) return;
  shapes = { short: loadShape("short", 200), long: loadShape("long", 284) };
  addOverlayLayer(bubbleLayer, drawChatBubbles);
}

/** Shows a text over its speaker; a newer one takes its place. */
export function addChatBubble(speaker: string, text: string): void {
  if (!context || !shapes || !text || text.startsWith("/")) return;
  bubbles.set(speaker, {
    text,
    until: pageClock.now() / 1000 + life,
    shape: text.length > longText ? shapes.long : shapes.short,
    writing: new TextPicture(),
  });
}

function speakerCalled(name: string): Speaker | null {
  const here = context?.here();
  if (!here) return null;
  if (name === context?.me()) return here.player;
  for (const player of here.remotes.byActor.values()) if (player.name === name) return player;
  return null;
}

const anchor = new Vector3();
const place: ScreenPoint = { x: 0, y: 0, depth: 0 };

function drawChatBubbles(on: PictureSheet, width: number, height: number): void {
  if (!Settings.chatBubble || bubbles.size === 0) return;
  const scale = Math.max(height / 1024, smallestScale);
  const now = pageClock.now() / 1000;
  for (const [name, bubble] of bubbles) {
    if (now > bubble.until) {
      bubbles.delete(name);
      continue;
    }
    const { avatar, label } = speakerCalled(name) ?? {};
    if (!avatar?.root.visible) continue;
    const head = label ? label.position.y - tagGap : avatar.height || usualHeight;
    avatar.root.getWorldPosition(anchor).y += head + overHead;
    if (projectToScreen(anchor, width, height, place) && place.depth <= farthest)
      drawBubble(on, bubble, scale);
  }
}

function drawBubble(on: PictureSheet, bubble: Bubble, scale: number): void {
  const { image, plain, width } = bubble.shape;
  const top = place.y - design.height * scale;
  const left = place.x - (width / 2) * scale;
  on.draw(isLoaded(image) ? image : plain, left, top, width * scale, design.height * scale);
  bubble.writing.draw(on, bubble.text, place.x, top + design.middle * design.height * scale, {
    size: Math.round(design.font * scale),
    // The marks over one line would touch those below the other.
    step: (/[ก-๎]/.test(bubble.text) ? design.thaiLine : design.line) * scale,
    colour: "#2c2416",
    wrap: (ruler, text) => wrapBubbleText(ruler, text, (width - design.margin) * scale),
  });
}

/** The words are readable also without the picture. */
function plainBubble(width: number): HTMLCanvasElement {
  const canvas = document.createElement("canvas");
  Object.assign(canvas, { width, height: design.height });
  const pen = canvas.getContext("2d");
  if (!pen) return canvas;
  pen.fillStyle = "#fff3dc";
  pen.roundRect(0, 0, width, 2 * design.middle * design.height, 0.2 * design.height);
  pen.fill();
  return canvas;
}

const letters = new Intl.Segmenter("th", { granularity: "grapheme" });

/** What a reader sees as one letter: Thai vowels and tones stay with theirs. */
function lettersOf(text: string): string[] {
  const found: string[] = [];
  for (const { segment } of letters.segment(text)) {
    const last = found.at(-1) ?? "";
    // Somebody who laughs may write any number of them.
    const isTorn = /[เ-ไ]$/.test(last) || (/^[ะาำ]/.test(segment) && !/(^|[ะาำ])$/.test(last));
    if (isTorn) found.splice(-1, 1, last + segment);
    else found.push(segment);
  }
  return found;
}

/** Puts as many pieces into each line as fit. */
function fillLines(pieces: readonly string[], fits: (line: string) => boolean): string[] {
  const lines = [""];
  for (const piece of pieces) {
    const line = lines.at(-1) ?? "";
    if (line === "" || fits(line + piece)) lines.splice(-1, 1, line + piece);
    else lines.push(piece.trimStart());
  }
  return lines;
}

/** Breaks a text into at most two lines of a width; what doesn't fit ends in "…". */
export function wrapBubbleText(on: Ruler, text: string, maxWidth: number): string[] {
  const fits = (part: string): boolean => on.measureText(part).width <= maxWidth;
  const lines = fillLines(text.trim().split(/(\s+)/), fits);
  const cut = lines.flatMap((line) => cutLine(line.trimEnd(), fits));
  if (cut.length <= 2) return cut;
  return [
    cut[0] ?? "",
    `${lettersOf(cut[1] ?? "")
      .slice(0, -1)
      .join("")}…`,
  ];
}

/** Thai is written without blanks, so one piece may be longer than a line, and even one word. */
function cutLine(line: string, fits: (part: string) => boolean): string[] {
  if (fits(line)) return [line];
  return fillLines(
    splitWords(line).flatMap((word) => (fits(word) ? [word] : lettersOf(word))),
    fits,
  );
}
