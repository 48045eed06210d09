// What a real page works in each frame while its hero fights 60 monsters, with HUD, sounds and shadows, beside a page of
// three.js that draws the same map and as many moving bodies. Only what the pages' main threads have worked counts, and
// each frame is a 60th second of the game however long it takes, so that other programs have little say in it.
import { mkdirSync, readFileSync, writeFileSync } from "node:fs";
import { SourceMap } from "node:module";
import { basename } from "node:path";
import type { Browser, CDPSession, Page } from "playwright-core";
import { build } from "vite";
import type { DebugHook } from "../src/game/flow/debug-hook";
import { type LocalServer, startServer } from "../stand-in/server/index";
import { openBrowser, openPage, waitForScreen } from "../tests/kit";

declare const __brm: DebugHook;

const work = "out/bench";
const built = `${work}/fight`;
const monsters = 60;
const rounds = 5;
/** The hero goes through all his blows once. */
const framesEach = 600;
const quality = 3;
const windowSize = { width: 480, height: 270 };

/** Of everything that a page draws, only one triangle is, in one pixel: in software, whole pictures would take too long. */
function drawLittle(): void {
  const { viewport, drawElements, drawArrays, drawElementsInstanced } = WebGL2RenderingContext.prototype;
  Object.assign(WebGL2RenderingContext.prototype, {
    viewport(this: WebGL2RenderingContext) {
      viewport.call(this, 0, 0, 1, 1);
    },
    drawElements(this: WebGL2RenderingContext, mode: number, count: number, type: number, offset: number) {
      drawElements.call(this, mode, Math.min(count, 3), type, offset);
    },
    drawArrays(this: WebGL2RenderingContext, mode: number, first: number, count: number) {
      drawArrays.call(this, mode, first, Math.min(count, 3));
    },
    drawElementsInstanced(
      this: WebGL2RenderingContext,
      mode: number,
      count: number,
      type: number,
      offset: number,
    ) {
      drawElementsInstanced.call(this, mode, Math.min(count, 3), type, offset, 1);
    },
  });
}

/** Lets the page's clock and timers go by its frames, as soon as `byFrames` is set. While it `rests`, it has no frames. */
function countTimeInFrames(): void {
  const page = window as unknown as { byFrames?: boolean; rests?: boolean };
  const realNow = performance.now.bind(performance);
  const wall = Date.now() - realNow();
  const anyFrame = window.requestAnimationFrame.bind(window);
  const nextFrame = (run: () => void): number => anyFrame(() => (page.rests ? nextFrame(run) : run()));
  const timers = new Map<number, { due: number; readonly every: number; readonly run: () => void }>();
  let now = realNow();
  let last = 0;
  const read = (): number => (page.byFrames ? now : realNow());
  const add =
    (repeats: boolean) =>
    (run: () => void, ms = 0): number => {
      last += 1;
      timers.set(last, { due: read() + ms, every: repeats ? Math.max(1, ms) : 0, run });
      return last;
    };
  const clear = (timer?: number): void => void timers.delete(timer ?? 0);
  const step = (): void => {
    nextFrame(step);
    now = page.byFrames ? now + 1000 / 60 : realNow();
    for (const [id, timer] of timers) {
      if (timer.due > now) continue;
      if (timer.every > 0) timer.due += timer.every;
      else timers.delete(id);
      timer.run();
    }
  };
  nextFrame(step);
  // A worker would keep a beat of its own.
  Reflect.deleteProperty(window, "Worker");
  performance.now = read;
  Date.now = () => wall + read();
  Object.assign(window, {
    setTimeout: add(false),
    setInterval: add(true),
    clearTimeout: clear,
    clearInterval: clear,
    requestAnimationFrame: (draw: FrameRequestCallback) => nextFrame(() => draw(read())),
  });
}

async function prepare(page: Page): Promise<void> {
  // Functions that are sent to the page call this helper of their compiler.
  await page.addInitScript("window.__name = (named) => named");
  await page.addInitScript(drawLittle);
  await page.addInitScript(countTimeInFrames);
}

const plainPage = `<!doctype html><meta charset="utf-8"><title>Plain</title><style>body { margin: 0 }</style><body>
<script type="module">
  import { AnimationMixer, DirectionalLight, HemisphereLight, PerspectiveCamera, Scene, WebGLRenderer } from "three";
  import { GLTFLoader } from "three/addons/loaders/GLTFLoader.js";
  import { clone } from "three/addons/utils/SkeletonUtils.js";
  const load = (path) => new GLTFLoader().loadAsync("/assets/" + path + ".glb");
  const [map, ...kinds] = await Promise.all(["maps/m101", "monsters/Pebblit", "monsters/Thornling"].map(load));
  map.scene.traverse((node) => { if (node.userData.collider) node.visible = false; });
  const { hero, eye, turn, fov } = JSON.parse(decodeURIComponent(location.hash.slice(1)));
  const scene = new Scene().add(new HemisphereLight(), new DirectionalLight(), map.scene);
  const mixers = Array.from({ length: ${monsters} }, (_, i) => {
    const { scene: file, animations } = kinds[i % 2];
    const body = clone(file);
    body.position.set(hero.x + (i % 10) * 2 - 9, hero.y, hero.z - 6 - i / 5);
    scene.add(body);
    const mixer = new AnimationMixer(body);
    mixer.clipAction(animations.find(({ name }) => name.endsWith("|run"))).play();
    return mixer;
  });
  const renderer = new WebGLRenderer();
  const camera = new PerspectiveCamera(fov, innerWidth / innerHeight, 0.1, 1500);
  camera.position.copy(eye);
  camera.rotation.fromArray(turn);
  renderer.setSize(innerWidth, innerHeight);
  document.body.append(renderer.domElement);
  window.frames = 0;
  renderer.setAnimationLoop(() => {
    for (const mixer of mixers) mixer.update(1 / 60);
    renderer.render(scene, camera);
    window.frames += 1;
  });
</script>`;

/** What a function's time counts as, by the innermost of its callers whose file is listed. */
const parts: readonly (readonly [name: string, files: RegExp])[] = [
  ["names and numbers", /src\/world\/labels|damage-numbers/],
  ["page elements", /src\/ui\//],
  ["effects", /src\/world\/fx|src\/combat\/view/],
  ["drawing and poses", /three\/|src\/world\/(body|engine\/draw)/],
  ["sound", /src\/world\/sound/],
  ["messages", /src\/net\//],
  ["the rest of the game", /src\//],
];

export interface Profile {
  readonly nodes: readonly {
    readonly id: number;
    readonly callFrame: {
      readonly functionName: string;
      readonly url: string;
      readonly lineNumber: number;
      readonly columnNumber: number;
    };
    readonly children?: readonly number[];
  }[];
  readonly samples?: readonly number[];
  readonly timeDeltas?: readonly number[];
}

const maps = new Map<string, SourceMap>();

/** The source of a place in the built code, as "file:line". */
export function sourceOf(url: string, line: number, column: number): string {
  const file = basename(url);
  if (!file.endsWith(".js")) return "";
  let map = maps.get(file);
  if (!map) {
    map = new SourceMap(JSON.parse(readFileSync(`${built}/assets/${file}.map`, "utf8")));
    maps.set(file, map);
  }
  const entry = map.findEntry(line, column);
  return "originalSource" in entry ? `${entry.originalSource}:${entry.originalLine + 1}` : "";
}

/** Seconds by part. */
function sharesOf({ nodes, samples = [], timeDeltas = [] }: Profile): Map<string, number> {
  const partOf = new Map<number, string>();
  const byId = new Map(nodes.map((node) => [node.id, node]));
  const visit = (id: number, inherited: string): void => {
    const node = byId.get(id);
    if (!node) return;
    const { functionName, url, lineNumber, columnNumber } = node.callFrame;
    const source = sourceOf(url, lineNumber, columnNumber);
    const found = parts.find(([, files]) => files.test(source))?.[0];
    // Whatever a message sets off is its doing, unless it is shown.
    const own = found === "the rest of the game" && inherited === "messages" ? inherited : found;
    const part = functionName.startsWith("(garbage") ? "garbage" : (own ?? inherited);
    partOf.set(id, functionName === "(idle)" ? "" : part);
    for (const child of node.children ?? []) visit(child, part);
  };
  visit(nodes[0]?.id ?? 0, "the browser itself");
  const shares = new Map<string, number>();
  samples.forEach((id, i) => {
    const part = partOf.get(id);
    if (part) shares.set(part, (shares.get(part) ?? 0) + (timeDeltas[i] ?? 0) / 1e6);
  });
  return shares;
}

export interface Meter {
  readonly page: Page;
  readonly line: CDPSession;
  /** What the page counts its frames in. */
  readonly frames: "drawn" | "frames";
}

async function meterOf(page: Page, frames: Meter["frames"]): Promise<Meter> {
  const line = await page.context().newCDPSession(page);
  // Time that the thread has worked, not time that has passed.
  await line.send("Performance.enable", { timeDomain: "threadTicks" });
  await line.send("Profiler.enable");
  await line.send("Profiler.setSamplingInterval", { interval: 500 });
  await page.evaluate("window.rests = true");
  return { page, line, frames };
}

/** Lets the page go on for some frames. */
export const run = ({ page, frames }: Meter, count: number): Promise<void> =>
  page.evaluate(`new Promise((done) => {
    const end = ${frames} + ${count};
    const look = () => {
      rests = ${frames} >= end;
      if (rests) done();
      else requestAnimationFrame(look);
    };
    rests = false;
    look();
  })`);

/** Milliseconds of a frame. */
export interface Cost {
  readonly all: number;
  readonly layout: number;
}

export async function measure(meter: Meter): Promise<Cost> {
  const read = async () => {
    const { metrics } = await meter.line.send("Performance.getMetrics");
    const seconds = Object.fromEntries(metrics.map(({ name, value }) => [name, value]));
    return {
      all: seconds["TaskDuration"] ?? 0,
      layout: (seconds["LayoutDuration"] ?? 0) + (seconds["RecalcStyleDuration"] ?? 0),
    };
  };
  const before = await read();
  await run(meter, framesEach);
  const after = await read();
  const perFrame = 1000 / framesEach;
  return {
    all: perFrame * (after.all - before.all),
    layout: perFrame * (after.layout - before.layout),
  };
}

/** Which part has worked how much of the time. By itself, since the profiler costs time too. */
async function profile(meter: Meter): Promise<Map<string, number>> {
  await meter.line.send("Profiler.start");
  await run(meter, framesEach);
  const { profile } = await meter.line.send("Profiler.stop");
  const seconds = sharesOf(profile);
  const sum = [...seconds.values()].reduce((total, time) => total + time, 0);
  return new Map([...seconds].map(([part, time]) => [part, time / sum]));
}

export async function buildPages(): Promise<void> {
  mkdirSync(`${work}/plain`, { recursive: true });
  writeFileSync(`${work}/plain/index.html`, plainPage);
  // Readable, so that the profile can tell the functions apart.
  const how = { sourcemap: true, minify: false, emptyOutDir: true } as const;
  await build({ logLevel: "error", build: { ...how, outDir: built } });
  await build({
    root: `${work}/plain`,
    base: "./",
    configFile: false,
    logLevel: "error",
    build: { outDir: "../fight/plain", target: "es2022" },
  });
}

export async function openFight(browser: Browser, game: LocalServer): Promise<Meter> {
  const settings = JSON.stringify({ quality, fps: 60, showTutorial: false });
  const { page } = await openPage(browser, `${game.url}/${game.command("link main")}`, {
    viewport: windowSize,
    stored: { "brm.lang": "en", "brm.settings": settings },
    prepare,
  });
  await waitForScreen(page, "chars");
  await page.click("#play");
  await waitForScreen(page, "hud");
  game.command("game 101 main");
  await page.waitForFunction(() => __brm.state.mission?.monsters?.byActor.size, null, { polling: 100 });
  await waitForScreen(page, "hud");
  await page.evaluate(async (count) => {
    const run = __brm.state.mission?.modules;
    if (!run?.monsters) throw new Error("No stage");
    const { monsters: director, player, vitals, line } = run;
    const wanted = count - director.byActor.size;
    const places = Array.from({ length: wanted }, (_, i) =>
      player.pos.clone().add({ x: (i % 10) * 2 - 9, y: 0, z: -6 - i / 5 }),
    );
    places.forEach((place, i) => void director.spawnOne(i % 2 ? "Pebblit" : "Thornling", 5, place, 0));
    while (director.byActor.size < count) await new Promise((done) => setTimeout(done, 100));
    for (const monster of director.byActor.values()) {
      Object.assign(monster, { hp: 1e7, maxHp: 1e7 });
      director.addHate(monster, line.myActor, 1000);
    }
    const counted = window as unknown as { drawn: number };
    counted.drawn = 0;
    __brm.engine.onRender(() => {
      counted.drawn += 1;
      // Else he would soon lie on the ground, and lie there most of the time.
      vitals.setGod(true);
      __brm.state.mission?.attack();
    });
  }, monsters);
  await page.evaluate("window.byFrames = true");
  return meterOf(page, "drawn");
}

/** It looks at the same part of the map as the fight does. */
export async function openPlain(browser: Browser, game: LocalServer, fight: Meter): Promise<Meter> {
  const view = await fight.page.evaluate(() => {
    const { position: eye, rotation, fov } = __brm.engine.camera;
    return { hero: __brm.state.mission?.modules?.player.pos, eye, turn: rotation.toArray(), fov };
  });
  const { page } = await openPage(browser, `${game.url}/plain/#${encodeURIComponent(JSON.stringify(view))}`, {
    viewport: windowSize,
    prepare,
  });
  await page.waitForFunction("window.frames > 10");
  return meterOf(page, "frames");
}

const median = (numbers: readonly number[]): number =>
  [...numbers].sort((a, b) => a - b)[numbers.length >> 1] ?? 0;

export default async function benchPage(): Promise<void> {
  await buildPages();
  const game = await startServer({ port: 0, state: null, page: built, log: () => {} });
  const browser = await openBrowser();
  try {
    const fight = await openFight(browser, game);
    await run(fight, framesEach);
    const plain = await openPlain(browser, game, fight);
    await run(plain, framesEach);
    const costs: { readonly own: Cost; readonly library: Cost }[] = [];
    // They take turns, since the machine may be quicker at one time than at another.
    for (let i = 0; i < rounds; i += 1)
      costs.push({ own: await measure(fight), library: await measure(plain) });
    const shares = [await profile(fight), await profile(fight), await profile(fight)];

    const own = median(costs.map((round) => round.own.all));
    const row = (name: string, ms: number): void =>
      console.log(`${name.padEnd(44)} ${ms.toFixed(2)} ms a frame`);
    row(`A page that fights ${monsters} monsters`, own);
    row("  of this styles and layout", median(costs.map((round) => round.own.layout)));
    for (const part of new Set(shares.flatMap((share) => [...share.keys()])))
      row(`  ${part}`, own * median(shares.map((share) => share.get(part) ?? 0)));
    row("A plain page of three.js", median(costs.map((round) => round.library.all)));
    const ratio = median(costs.map((round) => round.own.all / round.library.all));
    console.log(`ratio ${ratio.toFixed(2)} (at most 2)`);
  } finally {
    await browser.close();
    await game.close();
  }
}
