// Raw touches, several at once, which the browser can't tell from a real screen's.
import type { Page } from "playwright-core";
import { vi } from "vitest";

export interface Spot {
  readonly x: number;
  readonly y: number;
}

/** Spots are the page's own, also while it is turned on the screen. */
export async function fingersOn(page: Page) {
  const browser = await page.context().newCDPSession(page);
  const held = new Map<number, Spot>();
  /** Touches carry the time of a clock of their own, so that a busy machine can't make a hold of a tap. */
  let time = Date.now();

  const onScreen = (spot: Spot): Promise<Spot> =>
    page.evaluate(({ x, y }) => {
      const { deg = 0, W = 0, H = 0 } = window.__rotate?.state ?? {};
      if (deg === 0) return { x, y };
      return deg === 90 ? { x: W - y, y: x } : { x: y, y: H - x };
    }, spot);

  async function send(type: "touchStart" | "touchMove" | "touchEnd", ids: Iterable<number>): Promise<void> {
    const touchPoints = [...ids].flatMap((id) => {
      const spot = held.get(id);
      return spot ? { id, ...spot } : [];
    });
    time += 10;
    await browser.send("Input.dispatchTouchEvent", { type, touchPoints, timestamp: time / 1000 });
  }

  /** Waits, as a player would, until the element shows, stands still and has nothing over it. */
  async function middleOf(selector: string): Promise<Spot> {
    const look = () =>
      page
        .locator(selector)
        .first()
        .evaluate(async (element) => {
          const middle = () => {
            const { left, top, width, height } = element.getBoundingClientRect();
            return { x: left + width / 2, y: top + height / 2, width };
          };
          const before = middle();
          for (const _ of [1, 2]) await new Promise(requestAnimationFrame);
          const { x, y, width } = middle();
          const top = document.elementFromPoint(x, y);
          // The stick is only a picture; the touch goes to what lies under it.
          const isPicture = width > 0 && getComputedStyle(element).pointerEvents === "none";
          if (!isPicture && !element.contains(top)) throw new Error(`A finger meets ${top?.className}.`);
          if (x !== before.x || y !== before.y) throw new Error("It moves.");
          return { x, y };
        });
    return vi.waitFor(look, { timeout: 90_000 });
  }

  async function down(id: number, at: Spot | string): Promise<Spot> {
    const spot = typeof at === "string" ? await middleOf(at) : at;
    if (held.size === 0) time = Math.max(time, Date.now());
    held.set(id, await onScreen(spot));
    await send("touchStart", held.keys());
    return spot;
  }

  async function move(id: number, to: Spot, steps = 4): Promise<void> {
    const end = await onScreen(to);
    const from = held.get(id) ?? end;
    for (let step = 1; step <= steps; step++) {
      const part = step / steps;
      held.set(id, { x: from.x + (end.x - from.x) * part, y: from.y + (end.y - from.y) * part });
      await send("touchMove", held.keys());
    }
  }

  async function up(id: number): Promise<void> {
    await send("touchEnd", [id]);
    held.delete(id);
  }

  return {
    middleOf,
    down,
    move,
    up,
    async rest(ms: number): Promise<void> {
      time += ms;
      await page.waitForTimeout(ms);
    },
    async tap(at: Spot | string, id = 9): Promise<void> {
      await down(id, at);
      await up(id);
    },
  };
}
