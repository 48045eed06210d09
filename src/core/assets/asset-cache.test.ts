import { beforeEach, expect, it, vi } from "vitest";

const base = "http://game.test/assets/";

interface ServerFile {
  status?: number;
  date?: string;
}

let files: Map<string, ServerFile>;
let stored: Map<string, Response>;
let requests: string[];
let online: boolean;

/** The answer of a small asset server to one request. */
async function serve(input: RequestInfo | URL, options?: RequestInit): Promise<Response> {
  const url = String(input instanceof Request ? input.url : input);
  const method = options?.method ?? "GET";
  requests.push(`${method} ${url.replace(base, "")}`);
  if (!online) throw new TypeError("offline");
  const { status = 200, date } = files.get(url.replace(base, "").split("?")[0] ?? "") ?? { status: 404 };
  const headers = date ? { "last-modified": date } : undefined;
  return new Response(method === "HEAD" || status === 304 ? null : "12345", { status, headers });
}

const fakeStore = {
  match: async (key: string | Request) => stored.get(typeof key === "string" ? key : key.url)?.clone(),
  put: async (key: string, response: Response) => void stored.set(key, response),
  keys: async () => [...stored.keys()].map((url) => new Request(url)),
};

/** A new page of the same browser: the store stays, what the page knew is gone. */
async function openPage() {
  vi.resetModules();
  vi.stubGlobal("fetch", serve);
  requests = [];
  const cache = await import("./asset-cache");
  return cache;
}

beforeEach(() => {
  vi.stubGlobal("location", { protocol: "http:", host: "game.test", href: "http://game.test/play" });
  vi.stubGlobal("caches", { open: async () => fakeStore, delete: async () => stored.clear() });
  vi.stubGlobal("navigator", { storage: { persist: () => Promise.reject(new Error("refused")) } });
  files = new Map([["a.glb", { date: "monday" }]]);
  stored = new Map();
  online = true;
});

it("shares one copy between builds and checks it once in a page's life", async () => {
  const first = await openPage();
  expect(first.assetCacheOn()).toBe(false);
  expect([first.installAssetCache(), first.installAssetCache()]).toEqual([true, false]);
  await fetch(`${base}a.glb?v=1`);
  await fetch("/assets/a.glb?v=1");
  expect(requests).toEqual(["GET a.glb?v=1"]);

  (await openPage()).installAssetCache();
  const [one, two] = await Promise.all([fetch(`${base}a.glb?v=2`), fetch(new URL(`${base}a.glb?v=2`))]);
  expect(await one.text()).toBe("12345");
  expect(await two.text()).toBe("12345");
  expect(requests).toEqual(["HEAD a.glb"]);
});

it.each([
  ["the file has changed", () => files.set("a.glb", { date: "tuesday" }), true],
  ["the server gives no date", () => files.set("a.glb", {}), true],
  ["the file is gone", () => files.delete("a.glb"), true],
  ["the server has trouble", () => files.set("a.glb", { status: 503 }), false],
  [
    "the player is offline",
    () => {
      online = false;
    },
    false,
  ],
])("knows what to do when %s", async (_, change, asksAgain) => {
  (await openPage()).installAssetCache();
  await fetch(`${base}a.glb`);
  (await openPage()).installAssetCache();
  change();
  await fetch(`${base}a.glb`);
  expect(requests).toEqual(asksAgain ? ["HEAD a.glb", "GET a.glb"] : ["HEAD a.glb"]);
});

it("leaves everything else alone", async () => {
  files.set("part.glb", { status: 206 });
  let enabled = true;
  (await openPage()).installAssetCache({ enabled: () => enabled });
  await fetch(`${base}a.glb`, { method: "POST" });
  await fetch(`${base}a.glb`, { cache: "no-store" });
  await fetch("http://game.test/other");
  await fetch(`${base}part.glb`);
  enabled = false;
  await fetch(`${base}a.glb`);
  expect(stored.size).toBe(0);
  expect(requests).toHaveLength(5);
});

it("falls back to the network when the store fails", async () => {
  vi.stubGlobal("caches", { open: async () => Promise.reject(new Error("denied")) });
  const cache = await openPage();
  cache.installAssetCache();
  expect((await fetch(`${base}a.glb`)).status).toBe(200);
  expect(await cache.assetCacheSize()).toBe(0);
});

it("downloads each town's map once, counts it and clears it", async () => {
  const cache = await openPage();
  await cache.prefetchTownMaps();
  expect(requests).toEqual([]);

  cache.installAssetCache();
  files.set("maps/town30.glb", { date: "monday" });
  const seen: string[] = [];
  const running = cache.prefetchTownMaps(() => seen.push(cache.prefetchProgress.busy));
  await Promise.all([running, cache.prefetchTownMaps()]);
  expect(new Set(requests).size).toBe(requests.length);
  expect(seen[0]).toMatch(/^ดาวน์โหลดเมือง 0 \/ \d+$/);
  expect(seen.at(-1)).toBe("");
  expect(seen).toHaveLength(requests.length + 2);
  expect(await cache.assetCacheSize()).toBe(5);
  await cache.clearAssetCache();
  expect(await cache.assetCacheSize()).toBe(0);
});
