// One short game each in Firefox and WebKit, where they are installed: iPhones have no other browser than WebKit.
import { type ChildProcess, spawn } from "node:child_process";
import { once } from "node:events";
import { cpSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { createServer, type Server } from "node:http";
import type { AddressInfo } from "node:net";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { text } from "node:stream/consumers";
import { expect, onTestFinished, test, vi } from "vitest";
import { onPath } from "../scripts/chromium";
import { wholeWords } from "../src/ui/kit/thai-words";
import { cutWords } from "./cut-words";
import { builtPage, serveGame } from "./kit";

/** A program that ends with the test, together with whatever it has started. */
function start(program: string, words: readonly string[], env: NodeJS.ProcessEnv = {}): ChildProcess {
  const child = spawn(program, words, {
    env: { ...process.env, ...env },
    detached: true,
    stdio: ["ignore", "pipe", "ignore"],
  });
  onTestFinished(() => {
    if (child.pid && child.exitCode === null) process.kill(-child.pid, "SIGKILL");
  });
  return child;
}

async function portOf(server: Server): Promise<number> {
  await once(server.listen(0, "127.0.0.1"), "listening");
  return (server.address() as AddressInfo).port;
}

type Opener = (program: string, address: string, folder: string, env: NodeJS.ProcessEnv) => Promise<void>;

const openFirefox: Opener = async (program, address, folder, env) => {
  const profile = join(folder, "profile");
  const settings = {
    "webgl.force-enabled": true,
    "browser.preonboarding.enabled": false,
    "datareporting.policy.dataSubmissionEnabled": false,
  };
  mkdirSync(profile);
  writeFileSync(
    join(profile, "user.js"),
    Object.entries(settings)
      .map(([name, value]) => `user_pref("${name}", ${value});\n`)
      .join(""),
  );
  start(program, ["--no-remote", "--profile", profile, "--width", "640", "--height", "480", address], env);
};

const openWebKit: Opener = async (program, url, _folder, env) => {
  const spare = createServer();
  const port = await portOf(spare);
  await once(spare.close(), "close");
  start(program, [`--port=${port}`], env);
  const ask = async (path: string, body: object): Promise<{ value: { sessionId?: string } }> =>
    (
      await fetch(`http://127.0.0.1:${port}/session${path}`, { method: "POST", body: JSON.stringify(body) })
    ).json();
  const { value } = await vi.waitFor(() => ask("", { capabilities: {} }), {
    timeout: 120_000,
    interval: 200,
  });
  await ask(`/${value.sessionId}/window/rect`, { width: 640, height: 480 });
  await ask(`/${value.sessionId}/url`, { url });
};

const browsers = [
  ["Firefox", onPath(["firefox-esr", "firefox"]), openFirefox],
  ["WebKit", onPath(["WebKitWebDriver"]), openWebKit],
] as const;

for (const [name, program, open] of browsers)
  test(`${name} shows the ground, decodes a sound and fights without an error`, async ({ skip }) => {
    const screen = onPath(["Xvfb"]);
    if (!program || !screen) return skip(`${name} or Xvfb isn't installed`);
    const folder = mkdtempSync(join(tmpdir(), "brindlemoor-"));
    onTestFinished(() => rmSync(folder, { recursive: true, force: true, maxRetries: 5 }));
    const listener = createServer(async (request, response) => {
      const news = JSON.parse(await text(request));
      response.end();
      if (news.inTown) game.command("game 101 main");
      else listener.emit("played", news);
    });
    const first = `window.reportTo = "http://127.0.0.1:${await portOf(listener)}/";
      window.cutWords = ${cutWords};
      window.thaiWords = ${JSON.stringify([...wholeWords])};
      ${readFileSync("tests/pages/self-play.js")}`;
    const page = join(folder, "page");
    cpSync(builtPage, page, { recursive: true });
    const html = readFileSync(join(page, "index.html"), "utf8");
    writeFileSync(
      join(page, "index.html"),
      html.replace("<head>", () => `<head><script>${first}</script>`),
    );
    const game = await serveGame({ page });
    onTestFinished(() => game.close().then(() => void listener.close()));

    const { stdout } = start(screen, ["-displayfd", "1", "-screen", "0", "800x600x24", "-nolisten", "tcp"]);
    const [display] = stdout ? await once(stdout, "data") : [];
    const played = once(listener, "played");
    const env = { DISPLAY: `:${String(display).trim()}`, LIBGL_ALWAYS_SOFTWARE: "1", HOME: folder };
    await open(program, `${game.url}/${game.command("link main")}`, folder, env);
    const [seen] = await played;
    expect(seen.errors).toEqual([]);
    for (const ground of [seen.townGround, seen.missionGround])
      expect(Math.max(...ground)).toBeGreaterThan(60);
    const helped = seen.helpedGround.map((part: number, i: number) => Math.abs(part - seen.townGround[i]));
    expect(Math.max(...helped)).toBeGreaterThan(4);
    expect(seen.sound).toBeGreaterThan(0.05);
    expect(seen.cut).toEqual([]);
    // These colours belong to Firefox alone: in WebKit they would take the place of the drawn bars.
    expect(/^rgb/.test(seen.scrollBars)).toBe(name === "Firefox");
  });
