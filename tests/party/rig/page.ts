// One player's browser tab on the rig: the real page, with a document, storage, timers and dice of its own.

import { resolveObjectURL } from "node:buffer";
import { readFileSync } from "node:fs";
import { createRequire } from "node:module";
import { format } from "node:util";
import { GlobalWindow } from "happy-dom";
import { WebSocket } from "ws";
import type { TimerId } from "../../../src/core/clock";
import { type Random, seededRandom } from "../../../src/core/random";
import type { ScriptedClock } from "../../../src/core/scripted-clock";
import type { DebugHook } from "../../../src/game/flow/debug-hook";
import type { MissionHandle } from "../../../src/game/mission/handle";
import { blankGlobals, blankPictures } from "./blanks";
import { type PageCode, pageGlobals } from "./bundle";
import type { Inside } from "./start";
import { withSturdyFoes } from "./sturdy-foes";
import { waitFor } from "./traffic";

export interface PageWorld {
  readonly code: PageCode;
  readonly clock: ScriptedClock;
  /** Where the server is. */
  readonly url: string;
  readonly asPlayed: boolean;
  wallTime(): number;
  /** For how many seconds a file is held back. */
  fileDelay(path: string, page: RigPage): number;
  /** Whether the network keeps a file from a page now. */
  isLost(path: string, page: RigPage): boolean;
}

export type Stored = Record<string, string>;
export type ScreenName = "login" | "chars" | "create" | "loading" | "hud" | "down";

const html = readFileSync("index.html", "utf8").replace(/<script[\s\S]*?<\/script>/g, "");
const view = { width: 960, height: 540 };
/** Node's own `import`, which the test runner would otherwise take over. */
const importModule: (address: string) => Promise<unknown> = createRequire(import.meta.url)("./import.cjs");
let loads = 0;

const contentOf = (store: Storage): Stored =>
  Object.fromEntries(Object.keys(store).map((key) => [key, store.getItem(key) ?? ""]));

/** What ends with one load of the page. */
interface Load {
  readonly window: Window & typeof globalThis & { __brm: DebugHook; inside: Inside };
  readonly timers: Set<TimerId>;
  /** Each with what ends the wait for its connection. */
  readonly sockets: Map<WebSocket, () => void>;
  readonly listeners: { target: object; type: string; fn: unknown; capture: boolean }[];
  frames: Map<number, FrameRequestCallback>;
  ended: boolean;
}

export class RigPage {
  /** What the page has logged as an error, or thrown. A test fails on those that it doesn't take away. */
  readonly errors: string[] = [];
  readonly warnings: string[] = [];
  private readonly random: Random;
  private load: Load;

  constructor(
    private readonly world: PageWorld,
    /** The account's id. */
    readonly id: string,
    start: { hash: string; seed: number; stored: Stored },
  ) {
    this.random = seededRandom(start.seed);
    this.load = this.open(start.hash, start.stored, {});
  }

  get window(): Load["window"] {
    return this.load.window;
  }

  /** The page's `window.__brm`. */
  get hook(): DebugHook {
    return this.window.__brm;
  }

  /** The mission that the page is in. */
  get mission(): MissionHandle {
    const { mission } = this.hook.state;
    if (!mission) throw new Error(`${this.id} is in no mission`);
    return mission;
  }

  /** That mission's modules. */
  get run(): MissionHandle["modules"] {
    return this.mission.modules;
  }

  get inside(): Inside {
    return this.window.inside;
  }

  get closed(): boolean {
    return this.load.ended;
  }

  shows(screen: ScreenName): boolean {
    return this.window.document.getElementById(screen)?.hidden === false;
  }

  /**
   * The elements that aren't hidden by an attribute, nor part of a keeper's window that is still on its way; with a
   * text, those that hold it. There are no style sheets here.
   */
  all<T extends HTMLElement = HTMLElement>(selector: string, text: string | RegExp = ""): T[] {
    return [...this.window.document.querySelectorAll<T>(selector)].filter(
      (element) =>
        !element.closest("[hidden], .npcgui[inert]") &&
        (typeof text === "string" ? element.textContent.includes(text) : text.test(element.textContent)),
    );
  }

  /** The first of them; fails when there is none. */
  find<T extends HTMLElement = HTMLElement>(selector: string, text: string | RegExp = ""): T {
    const [first] = this.all<T>(selector, text);
    if (!first) throw new Error(`${this.id} sees no ${selector} ${text}`);
    return first;
  }

  text(selector: string): string {
    return this.all(selector)
      .map(({ textContent }) => textContent)
      .join("\n");
  }

  /** Presses and releases the mouse on an element. */
  click(target: string | HTMLElement, text: string | RegExp = ""): void {
    const element = typeof target === "string" ? this.find(target, text) : target;
    if (element.matches(":disabled") || element.closest("[inert]"))
      throw new Error(`${this.id} can't press ${element.outerHTML}`);
    const mouse = { bubbles: true, cancelable: true, button: 0, pointerType: "mouse", isPrimary: true };
    for (const type of ["pointerdown", "mousedown", "pointerup", "mouseup"])
      element.dispatchEvent(new this.window.PointerEvent(type, mouse));
    element.click();
  }

  /** Puts a text into a field, as typing would. */
  fill(target: string | HTMLInputElement, text: string): void {
    const field = typeof target === "string" ? this.find<HTMLInputElement>(target) : target;
    field.focus();
    field.value = text;
    for (const type of ["input", "change"])
      field.dispatchEvent(new this.window.Event(type, { bubbles: true }));
  }

  /** Keys go by their codes: "KeyW", "Digit1", "Space", "Escape". */
  key(type: "keydown" | "keyup", code: string, more: KeyboardEventInit = {}): void {
    const key = code === "Space" ? " " : code.replace(/^(?:Key|Digit)(.)$/, (_, sign) => sign.toLowerCase());
    const { activeElement, body } = this.window.document;
    const init = { code, key, bubbles: true, cancelable: true, ...more };
    (activeElement ?? body).dispatchEvent(new this.window.KeyboardEvent(type, init));
  }

  press(code: string, more?: KeyboardEventInit): void {
    this.key("keydown", code, more);
    this.key("keyup", code, more);
  }

  /** Takes away the errors that a test has caused on purpose; gives how many there were. */
  takeErrors(pattern: RegExp): number {
    const others = this.errors.filter((error) => !pattern.test(error));
    return this.errors.splice(0, this.errors.length, ...others).length - others.length;
  }

  /** What a town or a mission may leave behind, counted. Compare it before and after. */
  census() {
    const { engine, session } = this.hook;
    const heard = (session.net as unknown as { listeners: Map<unknown, unknown[]> }).listeners;
    return {
      timers: this.load.timers.size,
      pageListeners: this.load.listeners.map(({ type }) => type).sort(),
      serverListeners: [...heard.values()].flat().length,
      frameCallbacks: engine.updates.size + engine.afters.size,
      sceneChildren: engine.scene.children.length,
    };
  }

  /** Its line carries nothing to it any more, and it doesn't know. */
  deafen(): void {
    for (const socket of this.load.sockets.keys()) socket.removeAllListeners("message");
  }

  /** Loads the page again, with what it has stored. */
  reload(): void {
    if (!this.closed) this.close();
    const { localStorage, sessionStorage } = this.window;
    this.load = this.open("", contentOf(localStorage), contentOf(sessionStorage));
  }

  /** Closes the tab. */
  close(): void {
    const { load } = this;
    for (const type of ["beforeunload", "pagehide"]) load.window.dispatchEvent(new load.window.Event(type));
    load.ended = true;
    for (const timer of load.timers) this.world.clock.clearTimeout(timer);
    for (const [socket, stopWaiting] of load.sockets) {
      socket.removeAllListeners().on("error", () => {});
      socket.close();
      stopWaiting();
    }
  }

  /** Runs the callbacks of an animation frame. */
  frame(): void {
    const { load } = this;
    const wanted = load.frames;
    load.frames = new Map();
    for (const fn of wanted.values()) this.guard(load, () => fn(this.world.clock.now()));
  }

  private guard(load: Load, fn: () => void): void {
    try {
      if (!load.ended) fn();
    } catch (error) {
      this.errors.push(format(error));
    }
  }

  private open(hash: string, local: Stored, tab: Stored): Load {
    const dom = new GlobalWindow({
      url: `${this.world.url}/${hash}`,
      ...view,
      settings: { disableCSSFileLoading: true },
    });
    dom.document.write(html);
    blankPictures(dom, (address) => this.world.isLost(new URL(address, this.world.url).pathname, this));
    const window = dom as unknown as Load["window"];
    const load: Load = {
      window,
      timers: new Set(),
      sockets: new Map(),
      listeners: [],
      frames: new Map(),
      ended: false,
    };
    for (const [key, value] of Object.entries(local)) window.localStorage.setItem(key, value);
    for (const [key, value] of Object.entries(tab)) window.sessionStorage.setItem(key, value);
    Object.defineProperties(window.document.getElementById("view"), {
      clientWidth: { value: view.width },
      clientHeight: { value: view.height },
    });
    window.location.reload = () => void this.world.clock.setTimeout(() => this.reload(), 0);
    for (const target of [window, window.document]) countListeners(target, load);

    const own = { ...blankGlobals, ...this.timeGlobals(load), ...this.outsideGlobals(load) };
    for (const [name, value] of Object.entries(own))
      Object.defineProperty(window, name, { value, writable: true, configurable: true });
    const all = window as unknown as Record<string, unknown>;
    const globals = Object.fromEntries(
      pageGlobals.map((name) => {
        const value = all[name];
        return [name, typeof value === "function" && /^[a-z]/.test(name) ? value.bind(window) : value];
      }),
    );
    // The page puts its own layers round `fetch`.
    const fetchNow: typeof fetch = (input, options) => window.fetch(input, options);
    Object.assign(globals, { window, self: window, globalThis: window, fetch: fetchNow });
    waitFor(this.world.code(globals)).catch((error: unknown) => this.errors.push(format(error)));
    return load;
  }

  private timeGlobals(load: Load) {
    const { clock } = this.world;
    const keep = (timer: TimerId): TimerId => {
      load.timers.add(timer);
      return timer;
    };
    const clear = (timer: TimerId): void => {
      if (load.timers.delete(timer)) clock.clearTimeout(timer);
    };
    let frames = 0;
    return {
      setTimeout: (fn: () => void, ms = 0): TimerId => {
        const timer = clock.setTimeout(() => {
          load.timers.delete(timer);
          this.guard(load, fn);
        }, ms || 0);
        return keep(timer);
      },
      setInterval: (fn: () => void, ms = 0) => keep(clock.setInterval(() => this.guard(load, fn), ms || 1)),
      clearTimeout: clear,
      clearInterval: clear,
      requestAnimationFrame(fn: FrameRequestCallback): number {
        load.frames.set(++frames, fn);
        return frames;
      },
      cancelAnimationFrame: (frame: number) => load.frames.delete(frame),
      performance: { now: () => clock.now(), getEntriesByType: () => [] },
      __wallTime: this.world.wallTime,
      __random: this.random,
    };
  }

  private outsideGlobals(load: Load) {
    const { world } = this;
    const mark = `\n// Load ${++loads} has modules of its own.`;
    const note =
      (list: string[]) =>
      (...words: unknown[]): void => {
        if (!load.ended) list.push(format(...words));
      };
    const download = async (request: Request): Promise<Response> => {
      const reply = await fetch(request);
      if (!world.asPlayed && request.url.includes("/missionBalance.json"))
        return Response.json(withSturdyFoes(await reply.json()));
      return new Response(request.method === "HEAD" ? null : await reply.arrayBuffer(), reply);
    };
    const importScript = async (address: string): Promise<unknown> => {
      const source = await (resolveObjectURL(address) ?? (await fetch(new URL(address, world.url)))).text();
      return importModule(`data:text/javascript,${encodeURIComponent(source + mark)}`);
    };
    const subtle = new Proxy(crypto.subtle, {
      get:
        (real, name) =>
        (...args: unknown[]) =>
          waitFor(Reflect.get(real, name).apply(real, args)),
    });
    return {
      console: { ...console, error: note(this.errors), warn: note(this.warnings), info() {}, debug() {} },
      crypto: {
        subtle,
        getRandomValues: crypto.getRandomValues.bind(crypto),
        randomUUID: crypto.randomUUID.bind(crypto),
      },
      fetch: async (input: RequestInfo | URL, options?: RequestInit): Promise<Response> => {
        const request = new Request(input instanceof Request ? input : new URL(input, world.url), options);
        const { pathname } = new URL(request.url);
        if (world.isLost(pathname, this)) throw new TypeError("Failed to fetch");
        const delay = world.fileDelay(pathname, this);
        if (delay > 0) await world.clock.wait(delay * 1000);
        return load.ended ? new Promise(() => {}) : waitFor(download(request));
      },
      WebSocket: class extends WebSocket {
        constructor(address: string) {
          super(address);
          this.once("close", () => load.sockets.delete(this));
          const connected = new Promise<void>((done) => {
            load.sockets.set(this, done);
            this.once("open", done).once("error", done);
          });
          void waitFor(connected);
        }
      },
      __import: (address: string) => waitFor(importScript(address)),
    };
  }
}

/** Keeps a list of the listeners on the window or the document. */
function countListeners(target: EventTarget, { listeners }: Load): void {
  const add = target.addEventListener.bind(target);
  const remove = target.removeEventListener.bind(target);
  const captures = (options?: EventListenerOptions | boolean): boolean =>
    typeof options === "object" ? options.capture === true : options === true;
  const find = (type: string, fn: unknown, capture: boolean): number =>
    listeners.findIndex(
      (one) => one.target === target && one.type === type && one.fn === fn && one.capture === capture,
    );
  target.addEventListener = (type, fn, options) => {
    const capture = captures(options);
    const endsByItself = typeof options === "object" && (options.once || options.signal);
    if (!endsByItself && find(type, fn, capture) < 0) listeners.push({ target, type, fn, capture });
    add(type, fn, options);
  };
  target.removeEventListener = (type, fn, options) => {
    const index = find(type, fn, captures(options));
    if (index >= 0) listeners.splice(index, 1);
    remove(type, fn, options);
  };
}
