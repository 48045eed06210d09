// What the rig's pages have instead of pictures and sound: things that take every call and do nothing.
import type { Window } from "happy-dom";

const nothing = (): void => {};

/** Has these members; any other is a function that does nothing. */
const blank = (members: Record<string | symbol, unknown> = {}): object =>
  new Proxy(members, { get: (known, key) => (key in known || key === "then" ? known[key] : nothing) });

const pixels = (width: number, height: number) => ({
  width,
  height,
  data: new Uint8ClampedArray(width * height * 4),
});

const makePen = (canvas: object): object =>
  blank({
    canvas,
    measureText: (text: string) => ({ width: text.length * 8 }),
    getImageData: (_x: number, _y: number, width: number, height: number) => pixels(width, height),
    createImageData: pixels,
    createLinearGradient: () => blank(),
    createRadialGradient: () => blank(),
  });

const makeSoundNode = (): object =>
  blank({ gain: blank(), pan: blank(), playbackRate: blank(), connect: (next: object) => next });

/** Globals that a page gets in place of the browser's. */
export const blankGlobals = {
  AudioContext: class {
    state = "running";
    currentTime = 0;
    destination = {};
    createGain = makeSoundNode;
    createBufferSource = makeSoundNode;
    createStereoPanner = makeSoundNode;
    decodeAudioData = async () => ({ duration: 1 });
    resume = async () => {};
    suspend = async () => {};
  },
  Worker: class {},
  Path2D: class {},
  PerformanceObserver: class {
    observe = nothing;
    disconnect = nothing;
  },
  createImageBitmap: async () => ({ width: 4, height: 4, close: nothing }),
};

const pens = new WeakMap<object, object>();
const done = new WeakSet<object>();

/** Whether the network keeps a picture from a window, by its document. */
const lossesOf = new WeakMap<object, (address: string) => boolean>();

/** Canvases take every stroke, every picture is there at once, and animations are over before they begin. */
export function blankPictures(window: Window, isLost: (address: string) => boolean): void {
  lossesOf.set(window.document, isLost);
  const picture = window.HTMLImageElement.prototype;
  if (done.has(picture)) return;
  done.add(picture);
  const isLostTo = (image: HTMLImageElement) => lossesOf.get(image.ownerDocument)?.(image.src) ?? false;
  picture.decode = async function (this: HTMLImageElement) {
    if (isLostTo(this)) throw new Error("nothing to decode");
  };
  Object.defineProperty(picture, "src", {
    get(this: HTMLImageElement) {
      return this.getAttribute("src") ?? "";
    },
    set(this: HTMLImageElement, address: string) {
      this.setAttribute("src", address);
      const type = isLostTo(this) ? "error" : "load";
      queueMicrotask(() => this.dispatchEvent(new window.Event(type) as unknown as Event));
    },
  });
  Object.assign(window.HTMLCanvasElement.prototype, {
    getContext(this: object) {
      const pen = pens.get(this) ?? makePen(this);
      pens.set(this, pen);
      return pen;
    },
    toDataURL: () => "data:image/png;base64,",
  });
  Object.assign(window.Element.prototype, {
    animate: () => blank({ finished: Promise.resolve() }),
    getAnimations: () => [],
    getClientRects(this: Element) {
      return this.isConnected && !this.closest("[hidden]") ? [this.getBoundingClientRect()] : [];
    },
  });
}
