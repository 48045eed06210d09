// The page inside the phone app: updates of the app and of its code, back button, version line.
import { beforeAll, beforeEach, describe, expect, it } from "vitest";
import { openBrowser, serveTrialPages } from "./kit";
import type { Phone } from "./pages/app-shell";
import { shared } from "./shared";

/**
 * Sixteen digits four times over make 64, the length of a SHA-256 digest in hex.
 */
const sha256 = "0123456789abcdef".repeat(4);
const store = "https://play.google.com/store/apps/details?id=x";
/**
 * The phone that tests start from: build 10, no game running, installing allowed. Build numbers in
 * the tests are to be read against that 10.
 */
const phone: Phone = { platform: "android", build: 10, inPlay: false, allowed: true };

const pages = await shared(serveTrialPages());
const browser = await shared(openBrowser());
const address = pages.address("app-shell");
const page = await browser.newPage({ viewport: { width: 844, height: 390 } });
/** What the update service serves, by file name. */
let files: Record<string, unknown>;

beforeAll(async () => {
  // Answers from `files` by the last part of the address, looked up at the time of the request, so
  // a test may fill it after the page has loaded. A name that isn't there gives 404.
  await page.route(/\/(updates|download)\/[\w-]+\.json$/, (route) => {
    const file = files[route.request().url().split("/").pop() ?? ""];
    return file ? route.fulfill({ json: file }) : route.fulfill({ status: 404 });
  });
});

beforeEach(async () => {
  files = {};
  // Loading the page anew drops the lab's state and calls from the test before.
  await page.goto(address);
  await page.waitForFunction(() => window.lab);
});

/**
 * Starts the page on the usual phone with some changes, then waits for both checks, so a test can
 * look at the result straight away.
 */
async function start(change: Partial<Phone> = {}): Promise<void> {
  await page.evaluate(
    async (plan) => {
      window.lab.start(plan);
      await Promise.all([window.lab.shell?.checkVersion(), window.lab.shell?.checkCode()]);
    },
    { ...phone, ...change },
  );
}

const calls = () => page.evaluate(() => window.lab.calls.filter((call) => call !== "started"));
const buttons = () => page.locator(".appupdate button").allTextContents();
const text = () => page.locator(".appupdate .au-text").textContent();

describe("a newer app", () => {
  // The last column lists the banner's buttons: null means no banner, and an empty list a banner
  // without buttons, which blocks the game. Builds may come as text or as numbers: "10" is no
  // newer than 10, while "12" with a minimum of "11" shuts build 10 out. A minimum without a
  // latest build does nothing.
  it.each<[string, unknown, Partial<Phone>, string[] | null]>([
    ["nothing newer", { latest: "10", min: 3 }, {}, null],
    ["no newest build named", { min: 90 }, {}, null],
    ["a newer build in the store", { latest: 11, stores: { android: store } }, {}, ["อัปเดตแอป", "×"]],
    [
      "a newer build on a web page",
      { latest: 11, stores: { ios: "https://game.test/app" } },
      { platform: "ios" },
      ["ดาวน์โหลด", "×"],
    ],
    ["a build too old to play, and no link", { latest: "12", min: "11" }, {}, []],
    ["a link that would run code", { latest: 11, stores: { android: "javascript:alert(1)" } }, {}, ["×"]],
    ["an app that cannot tell its build", { latest: 7 }, { build: "?" }, null],
  ])("with %s", async (_, app, change, expected) => {
    files["app.json"] = app;
    await start(change);
    // An empty list is truthy, so a banner without buttons counts as 1 here.
    expect(await page.locator(".appupdate").count()).toBe(expected ? 1 : 0);
    expect(await buttons()).toEqual(expected ?? []);
    if (expected?.length === 0) {
      // Nothing behind the banner can be reached.
      expect(await page.evaluate(() => document.elementFromPoint(20, 20)?.className)).toBe("appupdate stop");
    }
  });

  it("is downloaded once and installed when no game runs", async () => {
    files["app.json"] = { latest: 11, stores: { android: store } };
    files["android.json"] = { file: "game-11.apk", sha256, build: 11 };
    // Calls the lab directly, because `start` would await the checks while this slow download
    // stays open until `finish`.
    await page.evaluate((plan) => window.lab.start(plan), { ...phone, slow: true, inPlay: true });
    await expect.poll(calls).toEqual(["download /brindlemoor/download/game-11.apk"]);
    await page.evaluate(() => window.lab.progress(100));
    expect(await text()).toBe("กำลังดาวน์โหลดแอปเวอร์ชันใหม่ 33%");

    await page.evaluate(async () => {
      // A second check in the middle of the download; the calls below still show one download.
      await window.lab.shell?.checkVersion();
      window.lab.finish();
    });
    await expect.poll(buttons).toEqual(["ติดตั้ง", "หน้าเว็บ", "×"]);
    // The package is there, but no install follows while a game is running.
    expect(await calls()).toEqual(["download /brindlemoor/download/game-11.apk", "progress ended"]);

    await page.evaluate(async () => {
      if (window.lab.phone) window.lab.phone.inPlay = false;
      // Coming back to the app with no game running is enough to install; no button is pressed.
      window.lab.signal("resume");
    });
    await expect
      .poll(async () => (await calls()).at(-1))
      .toBe("install: got game-11.apk as brindlemoor-11.apk");
    // Download, end of progress, install: the finished package was used without fetching it again.
    expect(await calls()).toHaveLength(3);
  });

  it("can be tried again, and asks for the right to install first", async () => {
    files["app.json"] = { latest: 11 };
    files["android.json"] = { file: "game-11.apk", sha256, build: 11 };
    await start({ broken: true, allowed: false });
    await page.getByText("อนุญาต", { exact: true }).click();
    // Without the right to install, the button opens the settings and nothing has been downloaded
    // yet.
    expect(await calls()).toEqual(["settings"]);

    // The order matters: the check runs with the right granted but the download still broken,
    // which brings up the button to try again. The download is mended after that, so the next
    // press succeeds.
    await page.evaluate(async () => {
      if (window.lab.phone) window.lab.phone.allowed = true;
      await window.lab.shell?.checkVersion();
      if (window.lab.phone) window.lab.phone.broken = false;
    });
    await page.getByText("ลองใหม่").click();
    await expect.poll(calls).toContain("install: got game-11.apk as brindlemoor-11.apk");
  });

  // In each case the package is turned down before any download and the store link takes its
  // place. Build 9 is below the installed 10, and "0123" is 4 digits instead of 64.
  it.each([
    ["a path in the file name", { file: "../../evil.apk", sha256, build: 11 }],
    ["no whole digest", { file: "game-11.apk", sha256: "0123", build: 11 }],
    ["an older build", { file: "game-9.apk", sha256, build: 9 }],
  ])("comes from the store when the package has %s", async (_, android) => {
    files["app.json"] = { latest: 11, stores: { android: store } };
    files["android.json"] = android;
    await start();
    expect(await buttons()).toEqual(["อัปเดตแอป", "×"]);
    expect(await calls()).toEqual([]);
  });
});

describe("newer code", () => {
  // `native` is the app build that the code needs: 10 fits the usual phone, and 11 in a case below
  // is too new for it.
  const bundle = { version: "abc", file: "abc.zip", sha256, native: 10 };

  // The last column is the full list of calls. With no game running the code is put to use at
  // once, and during one it is kept for the next start. A bundle that fails its digest is
  // downloaded but not used; the other refusals come before any download.
  it.each<[string, unknown, Partial<Phone>, string[]]>([
    ["at the log-in screen", bundle, {}, ["download /updates/app-bundle/abc.zip", "now: got abc.zip"]],
    [
      "in a town",
      bundle,
      { inPlay: true },
      ["download /updates/app-bundle/abc.zip", "next start: got abc.zip"],
    ],
    ["that already runs", { ...bundle, version: "Run_ning-1" }, {}, []],
    ["for a newer app", { ...bundle, native: 11 }, {}, []],
    ["without a digest", { ...bundle, sha256: undefined }, {}, []],
    ["with another digest than it says", bundle, { broken: true }, ["download /updates/app-bundle/abc.zip"]],
    ["from an address in the clear", bundle, { updateBase: "http://game.test/updates" }, []],
  ])("%s", async (_, manifest, change, expected) => {
    files["app-bundle.json"] = manifest;
    await start(change);
    expect(await calls()).toEqual(expected);
  });

  it("waits for a half-typed text, and isn't downloaded twice", async () => {
    files["app-bundle.json"] = bundle;
    // Filling the field also leaves it focused, and that holds the new code back until the blur
    // below.
    await page.locator("input").fill("mi");
    await start();
    await page.evaluate(async () => {
      (document.activeElement as HTMLElement).blur();
      // Two checks at the same time, yet one download and one "now" in the list: the bundle
      // fetched at the start is used again.
      await Promise.all([window.lab.shell?.checkCode(), window.lab.shell?.checkCode()]);
    });
    expect(await calls()).toEqual([
      "download /updates/app-bundle/abc.zip",
      "next start: got abc.zip",
      "now: got abc.zip",
    ]);
  });
});

it("ties back button, haptics and version line to the page", async () => {
  await start();
  const keys = await page.evaluate(() => {
    const heard: string[] = [];
    // Listening begins before the signal, since the key events may come as soon as it is given.
    for (const type of ["keydown", "keyup"] as const)
      addEventListener(type, (event) => heard.push(`${type} ${event.key}`));
    window.lab.signal("back");
    window.__buzz?.(10);
    // The step from light to medium lies between 10 and 11, so these two values pin the border.
    window.__buzz?.(11);
    return heard;
  });
  expect(keys).toEqual(["keydown Escape", "keyup Escape"]);
  expect(await calls()).toEqual(["impact light", "impact medium"]);
  expect(await page.locator(".lgver").textContent()).toBe(
    "Brindlemoor v2.5 · 2026-12-26 · แอป 10 · Run_ning",
  );
});
