// Pictures in elements. An element tells nothing of why its picture didn't come, and never asks again by itself.
import { realClock } from "../clock";
import { askOnce } from "./download";
import { unlessStalled } from "./fetch-watch";
import { isRetryableLoadError, keepLoading, loadOnce, retryLoad } from "./load-retry";

const firstPause = 1000;
const longestPause = 60_000;

interface Lost {
  /** Before the next question; grows for as long as the picture doesn't show. */
  pause: number;
  /** Whether it can be had again; null while nobody asks. */
  back: Promise<boolean> | null;
}

/** By address: however many elements want a picture, one question is asked for all. */
const lost = new Map<string, Lost>();

async function comesBack(address: string, state: Lost): Promise<boolean> {
  for (;;) {
    await realClock.wait(state.pause);
    state.pause = Math.min(2 * state.pause, longestPause);
    try {
      await askOnce(address, { method: "HEAD" });
      return true;
    } catch (error) {
      if (!isRetryableLoadError(error)) return false;
    }
  }
}

/** From now on the element gets its picture as soon as the network gives it, whatever its address is by then. */
export function keepAsking<Picture extends HTMLImageElement>(image: Picture): Picture {
  image.addEventListener("error", async () => {
    // An empty one reads as the page's own address.
    const address = image.getAttribute("src");
    if (!address) return;
    const state = lost.get(address) ?? { pause: firstPause, back: null };
    lost.set(address, state);
    state.back ??= comesBack(address, state).finally(() => {
      state.back = null;
    });
    if (!(await state.back) || image.getAttribute("src") !== address) return;
    image.addEventListener("load", () => lost.delete(address), { once: true });
    image.src = address;
  });
  return image;
}

/** The picture of a file, asked for in the way that WebGL wants. */
export function openPicture(address: string): HTMLImageElement {
  const image = keepAsking(new Image());
  image.crossOrigin = "anonymous";
  image.src = address;
  return image;
}

/** By the pictures' own addresses. */
const copies = new Map<string, Promise<string>>();

/**
 * Names a picture in an element's style as soon as it has come. A style never asks again for one that has failed, and may
 * lose one that it had when it asks whether that is still the newest; so it gets the address of a copy.
 */
export function paintWith({ style }: HTMLElement, property: string, address: string): void {
  style.setProperty(property, "none");
  // Most are for later screens, and would hold up the first one.
  const load = async (): Promise<Blob> => (await askOnce(address, { priority: "low" })).blob();
  loadOnce(copies, address, async () => URL.createObjectURL(await keepLoading(load))).then(
    (copy) => style.setProperty(property, `url("${copy}")`),
    () => {},
  );
}

async function decoded(address: string): Promise<HTMLImageElement> {
  const image = new Image();
  image.crossOrigin = "anonymous";
  image.src = address;
  // The "load" event may come after half of the picture, too.
  await unlessStalled(image.decode());
  return image;
}

/** For whoever can't go on without the picture; fails when it doesn't come. */
export const loadPicture = (address: string): Promise<HTMLImageElement> =>
  retryLoad(() =>
    decoded(address).catch(async () => {
      // An element doesn't tell whether there is such a file at all, and may keep what broke off.
      const copy = URL.createObjectURL(await (await askOnce(address)).blob());
      return decoded(copy).finally(() => URL.revokeObjectURL(copy));
    }),
  );
