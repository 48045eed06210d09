import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { request } from "node:http";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll, beforeAll, expect, test } from "vitest";
import type { LocalServer } from "./index";
import { startTrial } from "./test-kit";

let server: LocalServer;
const folder = mkdtempSync(join(tmpdir(), "brindlemoor-"));

beforeAll(async () => {
  mkdirSync(join(folder, "assets", "maps"), { recursive: true });
  mkdirSync(join(folder, "page", "assets"), { recursive: true });
  writeFileSync(join(folder, "secret.txt"), "not for you");
  writeFileSync(join(folder, "assets", "maps", "town30.glb"), "glTF");
  writeFileSync(join(folder, "page", "index.html"), "<!doctype html>the page");
  writeFileSync(join(folder, "page", "assets", "main-1.js"), "export {};".repeat(50));
  server = await startTrial({ assets: join(folder, "assets"), page: join(folder, "page"), control: true });
});
afterAll(async () => {
  await server.close();
  rmSync(folder, { recursive: true });
});

test("sample content comes packed, with its size and date, for any page", async () => {
  const answer = await fetch(`${server.url}/assets/maps/town30.glb?v=2`);
  expect(await answer.text()).toBe("glTF");
  expect(Object.fromEntries(answer.headers)).toMatchObject({
    "access-control-allow-origin": "*",
    "access-control-expose-headers": "Last-Modified, X-File-Size",
    "content-encoding": "gzip",
    "x-file-size": "4",
    "content-type": "model/gltf-binary",
  });
  const since = { "If-Modified-Since": answer.headers.get("last-modified") ?? "" };
  expect((await fetch(`${server.url}/assets/maps/town30.glb`, { headers: since })).status).toBe(304);
  const plain = { method: "HEAD", headers: { "Accept-Encoding": "identity" } };
  const head = await fetch(`${server.url}/assets/maps/town30.glb`, plain);
  expect([head.status, head.headers.get("content-length"), await head.text()]).toEqual([200, "4", ""]);
});

test("the built page and the site answer with any query, and only what is there", async () => {
  const get = async (path: string) => (await fetch(server.url + path)).status;
  expect(await (await fetch(`${server.url}/?from=app`)).text()).toContain("the page");
  expect(await (await fetch(`${server.url}/assets/main-1.js`)).text()).toContain("export {}");
  expect(await get("/site/rules?from=app")).toBe(200);
  for (const path of [
    "/assets/none.glb",
    "/assets/",
    "/site/constructor",
    "/nothing",
    "/%ff",
    "/index.html/",
    "/assets/maps/town30.glb/x",
    `/${"long".repeat(500)}`,
  ])
    expect([path, await get(path)]).toEqual([path, 404]);
});

test("no path leads out of the folders", async () => {
  const { port } = server;
  for (const path of [
    "/assets/../secret.txt",
    "/assets/%2e%2e/secret.txt",
    "/..%2fsecret.txt",
    "/assets/..%5csecret.txt",
  ]) {
    // Fetch would tidy the path up before it is sent.
    const status = await new Promise((done) =>
      request({ port, path, host: "127.0.0.1" }, (answer) => done(answer.resume().statusCode)).end(),
    );
    expect([path, status]).toEqual([path, 404]);
  }
});

test("assets fail as often as a trial wants", async () => {
  const post = (line: string) => fetch(`${server.url}/control`, { method: "POST", body: line });
  expect(await (await post("fail /assets/maps 2 503")).text()).toBe("Will fail");
  const statuses = [];
  for (let i = 0; i < 3; i++) statuses.push((await fetch(`${server.url}/assets/maps/town30.glb`)).status);
  expect(statuses).toEqual([503, 503, 200]);
  const foreign = { method: "POST", body: "queue 9", headers: { Origin: "https://elsewhere.example" } };
  expect((await fetch(`${server.url}/control`, foreign)).status).toBe(405);
  expect(await (await post("nonsense")).text()).toContain("fail PATH");
});

test("who asks for a map that is still in the making gets it when it is there", async () => {
  let finish = (): void => {};
  const maps = new Promise<void>((done) => {
    finish = done;
  });
  const early = await startTrial({ assets: join(folder, "assets"), maps });
  try {
    const get = (name: string) => fetch(`${early.url}/assets/maps/${name}`);
    const [late, never] = [get("late.glb"), get("never.glb")];
    expect((await fetch(`${early.url}/assets/none.json`)).status).toBe(404);
    writeFileSync(join(folder, "assets", "maps", "late.glb"), "glTF 2");
    expect(await (await late).text()).toBe("glTF 2");
    finish();
    expect((await never).status).toBe(404);
  } finally {
    await early.close();
  }
});
