// Raw touches, several at once, which the browser can't tell from a real screen's.
import type { Page } from "playwright-core";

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

  const middleOf = (selector: string): Promise<Spot> =>
    page
      .locator(selector)
      .first()
      .evaluate((element) => {
        const { left, top, width, height } = element.getBoundingClientRect();
        return { x: left + width / 2, y: top + height / 2 };
      });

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
