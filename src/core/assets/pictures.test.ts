import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { watchFetches } from "./fetch-watch";
import { keepAsking, loadPicture } from "./pictures";

/** Seconds for which the network is down, and the pictures that the server has. */
let downFor: number;
let there: string[];
let asked: string[];

const begun = { at: 0 };
const isDown = (): boolean => Date.now() - begun.at < downFor * 1000;

/** Loads like an image element, and tells as little of a failure. */
class FakeImage extends EventTarget {
  shown = false;
  private address = "";
  get src(): string {
    return this.address || "https://x/";
  }
  getAttribute(): string {
    return this.address;
  }
  set src(address: string) {
    this.address = address;
    this.shown = !isDown() && there.includes(address);
    queueMicrotask(() => this.dispatchEvent(new Event(this.shown ? "load" : "error")));
  }
  async decode(): Promise<void> {
    if (!this.shown) throw new Error("nothing to decode");
  }
}

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(console, "warn").mockImplementation(() => {});
  begun.at = Date.now();
  there = ["a.webp", "b.webp"];
  asked = [];
  vi.stubGlobal("Image", FakeImage);
  vi.stubGlobal("fetch", async (address: string) => {
    asked.push(address);
    if (isDown()) throw new TypeError("Failed to fetch");
    return new Response(null, { status: there.includes(address) ? 200 : 404 });
  });
  watchFetches();
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

const open = (address: string): FakeImage => {
  const image = new FakeImage();
  keepAsking(image as unknown as HTMLImageElement).src = address;
  return image;
};

it("brings the pictures of all elements back with one question for each file, and leaves what isn't there", async () => {
  downFor = 2;
  const [one, other, moved, none] = ["a.webp", "a.webp", "a.webp", "none.webp", ""].map(open);
  await vi.advanceTimersByTimeAsync(500);
  moved.src = "b.webp";
  await vi.advanceTimersByTimeAsync(10_000);
  expect([one, other, moved, none].map(({ src, shown }) => [src, shown])).toEqual([
    ["a.webp", true],
    ["a.webp", true],
    ["b.webp", true],
    ["none.webp", false],
  ]);
  expect(asked.filter((address) => address === "a.webp")).toHaveLength(2);
  await vi.advanceTimersByTimeAsync(600_000);
  expect(new Set(asked)).toEqual(new Set(["a.webp", "b.webp", "none.webp"]));
  expect(asked.filter((address) => address === "none.webp")).toHaveLength(2);
});

it("hands a picture out as soon as it can be had, and says at once that there is none", async () => {
  downFor = 2;
  const late = loadPicture("b.webp");
  await vi.advanceTimersByTimeAsync(4000);
  expect((await late).src).toBe("b.webp");
  await expect(loadPicture("none.webp")).rejects.toThrow("404");
});
