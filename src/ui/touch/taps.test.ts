// @vitest-environment happy-dom
import { beforeEach, expect, it, vi } from "vitest";
import { setTouchUi } from "../../core/device";
import { onMenuPress } from "../input/menu-press";
import { watchTaps } from "./taps";

/** Left, top, width and height. What stands later in the page lies on top. */
const page = `
  <div id="view" data-box="0 0 400 300"><canvas id="ground" data-box="0 0 400 300"></canvas></div>
  <div id="hud"><div class="tzone" data-box="0 200 100 100"></div>
    <div class="tpad"><button id="slot" data-box="300 200 60 60"></button></div></div>
  <div id="shop" data-box="100 0 200 200" style="cursor: auto">
    <button id="buy" data-box="110 10 80 50"></button>
    <button id="small" data-box="210 10 10 10"></button>
    <div id="item" data-box="110 80 60 50"></div>
    <label data-box="110 150 150 20"><input id="box" type="checkbox" data-box="110 150 18 18">
      <span id="words" data-box="130 150 130 20"></span></label></div>`;
const question = `<div id="question" data-box="0 0 400 300"><button id="yes" data-box="110 10 80 50"></button></div>`;

const boxOf = (element: Element): DOMRect =>
  new DOMRect(...((element as HTMLElement).dataset["box"] ?? "0 0 0 0").split(" ").map(Number));
const topAt = (x: number, y: number): Element => {
  const hit = [...document.querySelectorAll("[data-box]")].filter((element) => {
    const { left, right, top, bottom } = boxOf(element);
    return x >= left && x < right && y >= top && y < bottom;
  });
  return hit.at(-1) ?? document.body;
};
const open = (): void => document.body.insertAdjacentHTML("beforeend", question);
const close = (): void => document.getElementById("question")?.remove();

let pressed: string[] = [];
let clock = 0;

/** The browser, as Chromium and Safari have it: a click only for a finger that was alone and kept still. */
class Fingers {
  private readonly held = new Map<number, { target: Element; x: number; y: number; clicks: boolean }>();

  /** The element to which the browser moves the click, since it thinks that this was meant. */
  guess: string | null = null;

  constructor(private readonly pointerType = "touch") {}

  down(id: number, at: string | [number, number]): void {
    const box = typeof at === "string" ? boxOf(document.getElementById(at) as Element) : null;
    const [x, y] = box ? [box.x + box.width / 2, box.y + box.height / 2] : (at as [number, number]);
    for (const other of this.held.values()) other.clicks = false;
    this.held.set(id, { target: topAt(x, y), x, y, clicks: this.held.size === 0 });
    this.send("pointerdown", id);
  }

  move(id: number, dx: number, dy: number): void {
    const finger = this.held.get(id);
    if (!finger) return;
    finger.x += dx;
    finger.y += dy;
    finger.clicks &&= Math.hypot(dx, dy) <= 15;
    this.send("pointermove", id);
  }

  rest(time: number): void {
    clock += time;
    vi.advanceTimersByTime(time);
  }

  up(id: number, after = 50): void {
    const finger = this.held.get(id);
    if (!finger) return;
    const { target, x, y } = finger;
    this.rest(after);
    this.send("pointerup", id);
    this.held.delete(id);
    if (!target.dispatchEvent(new Event("touchend", { bubbles: true, cancelable: true })) || !finger.clicks)
      return;
    const under = (this.guess && document.getElementById(this.guess)) || topAt(x, y);
    if (!click(under, x, y)) return;
    const box = under.closest("label")?.querySelector("input");
    if (box && box !== under) click(box, x, y);
  }

  tap(at: string | [number, number]): void {
    this.down(2, at);
    this.up(2);
  }

  private send(type: string, pointerId: number): void {
    const { target, x, y } = this.held.get(pointerId) ?? { target: document.body, x: 0, y: 0 };
    const { pointerType } = this;
    const how = { pointerId, pointerType, clientX: x, clientY: y, bubbles: true, cancelable: true };
    trusted(target.isConnected ? target : topAt(x, y), new PointerEvent(type, how));
  }
}

function trusted(target: Element, event: Event): boolean {
  Object.defineProperties(event, { isTrusted: { value: true }, timeStamp: { value: clock } });
  return target.dispatchEvent(event);
}
const click = (target: Element, clientX: number, clientY: number, detail = 1): boolean =>
  trusted(target, new MouseEvent("click", { clientX, clientY, detail, bubbles: true, cancelable: true }));

setTouchUi(true);
watchTaps();
document.addEventListener("click", ({ target }) => pressed.push((target as Element).id));
Element.prototype.getBoundingClientRect = function (this: Element) {
  return boxOf(this);
};
document.elementFromPoint = topAt;
// Passes its clicks on at the wrong moment; the browser above does it.
HTMLLabelElement.prototype.dispatchEvent = EventTarget.prototype.dispatchEvent;

beforeEach(() => {
  vi.useFakeTimers();
  document.body.innerHTML = page;
  pressed = [];
  // So that no tap follows one of the test before.
  clock += 1000;
  onMenuPress(document.getElementById("item") as HTMLElement, () => pressed.push("menu"));
});

const cases: readonly (readonly [string, (finger: Fingers) => void, string[]])[] = [
  ["a tap", (finger) => finger.tap("buy"), ["buy"]],
  ["a tap beside a small button", (finger) => finger.tap([225, 20]), ["small"]],
  ["a tap on a check box's words", (finger) => finger.tap("words"), ["words", "box"]],
  [
    "a tap on a check box's words that the browser takes for one on a link nearby",
    (finger) => {
      finger.guess = "small";
      finger.tap("words");
    },
    ["words"],
  ],
  ["a mouse beside a small button", () => new Fingers("mouse").tap([225, 20]), ["shop"]],
  [
    "a thumb that rolls off its button",
    (finger) => {
      finger.down(1, "slot");
      finger.move(1, 25, 10);
      finger.move(1, 12, 0);
      finger.up(1);
    },
    ["slot"],
  ],
  [
    "taps while the other thumb steers, and in quick turns",
    (finger) => {
      finger.down(1, [50, 250]);
      finger.move(1, 30, 0);
      finger.tap("slot");
      finger.tap("words");
      finger.up(1);
      finger.down(1, "buy");
      finger.down(2, "slot");
      finger.up(1);
      finger.up(2);
    },
    ["slot", "words", "buy", "slot"],
  ],
  [
    "a drag that ends over a button, and a tap in the middle of it",
    (finger) => {
      finger.down(1, "item");
      finger.move(1, 0, -70);
      finger.tap("words");
      finger.up(1);
    },
    [],
  ],
  [
    "a finger that rests on what has a menu, and on what has none",
    (finger) => {
      for (const at of ["item", "buy"]) {
        finger.down(1, at);
        finger.rest(700);
        finger.up(1);
      }
    },
    ["menu", "buy"],
  ],
  [
    "a question that closes as the finger comes down, over the HUD and over a window",
    (finger) => {
      addEventListener("pointerdown", close);
      for (const at of ["slot", "buy"]) {
        open();
        finger.tap(at);
      }
      removeEventListener("pointerdown", close);
    },
    [],
  ],
  [
    "a question that opens under a resting finger, alone and beside another",
    (finger) => {
      for (const at of ["buy", "slot"]) {
        finger.down(1, at);
        open();
        finger.up(1);
        close();
      }
      finger.down(1, [50, 250]);
      finger.down(2, "buy");
      open();
      finger.up(2);
    },
    [],
  ],
  [
    "a window that draws its button anew during the tap",
    (finger) => {
      finger.down(1, "buy");
      const old = document.getElementById("buy");
      old?.replaceWith(old.cloneNode());
      finger.up(1);
    },
    ["buy"],
  ],
  [
    "a second quick tap on what the first has brought there, or uncovered, and a later one",
    (finger) => {
      const ground = document.getElementById("ground");
      ground?.addEventListener("pointerdown", () => pressed.push("walk"));
      document.addEventListener("click", open, { once: true });
      for (const pause of [150, 400, 0]) {
        finger.tap([150, 30]);
        finger.rest(pause);
      }
      document.addEventListener("click", close, { once: true });
      for (const pause of [0, 150, 400]) {
        finger.rest(pause);
        finger.tap([20, 20]);
      }
    },
    ["buy", "yes", "question", "walk", "ground"],
  ],
  [
    "quick taps on a button that its window draws anew with their count",
    (finger) => {
      for (const count of [1, 2, 3]) {
        const old = document.getElementById("buy");
        old?.replaceWith(Object.assign(old.cloneNode(), { textContent: `${count} of 9` }));
        finger.tap("buy");
      }
    },
    ["buy", "buy", "buy"],
  ],
  [
    "a second quick tap on a sign in whose place the first has brought another one",
    (finger) => {
      for (const title of ["Take it", "Give it up"]) {
        const old = document.getElementById("buy");
        old?.replaceWith(Object.assign(old.cloneNode(), { title }));
        finger.tap("buy");
      }
    },
    ["buy"],
  ],
  [
    "a tap on what has a menu, on a page that has stalled: its timer comes first, and then the finger's lift",
    (finger) => {
      finger.down(1, "item");
      vi.advanceTimersToNextTimer();
      finger.up(1, 0);
    },
    ["item"],
  ],
  [
    "a key's click after a finger that has pressed nothing",
    (finger) => {
      finger.down(1, "item");
      finger.rest(700);
      finger.up(1);
      click(document.getElementById("buy") as Element, 0, 0, 0);
    },
    ["menu", "buy"],
  ],
];

it.each(cases)("knows whose is %s", (_, play, expected) => {
  play(new Fingers());
  expect(pressed).toEqual(expected);
});
