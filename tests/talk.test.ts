// Meeting the people of a town: the prompt in front of them, talking by key, button and click, and what they answer.
import type { Camera, Vector3 } from "three";
import { afterAll, describe, expect, it } from "vitest";
import { enterTown, openBrowser, serveGame } from "./kit";
import { shared } from "./shared";

declare const __brm: {
  readonly engine: {
    readonly camera: Camera;
    readonly canvas: HTMLCanvasElement;
    onRender(fn: () => void): () => void;
  };
  readonly state: {
    readonly town: {
      readonly player: {
        readonly pos: Vector3;
        readonly camera: { readonly yaw: number };
        target: Vector3 | null;
      };
      readonly interact: { readonly npcs: readonly { readonly name: string; readonly at: Vector3 }[] };
    };
  };
};

const game = await shared(serveGame());
const browser = await shared(openBrowser());
const { page, errors } = await enterTown(browser, game, "main");
afterAll(() => expect(errors).toEqual([]));

// A greeting and a farewell go by themselves after a second or two, which on a busy machine is before the test's next step.
await page.evaluate(() => {
  const { setTimeout } = window;
  const patient = (fn: () => void, ms?: number) => {
    const endsLine = (ms === 1000 || ms === 2000) && document.querySelector(".storybox:not([hidden])");
    return setTimeout(fn, endsLine ? 600_000 : ms);
  };
  Object.assign(window, { setTimeout: patient });
});

/** Puts the player so many metres south of somebody. */
const goTo = (name: string, metres: number) =>
  page.evaluate(
    ([who, away]) => {
      const { player, interact } = __brm.state.town;
      const npc = interact.npcs.find((one) => one.name === who);
      if (npc) player.pos.set(npc.at.x, npc.at.y, npc.at.z + away);
    },
    [name, metres] as const,
  );

/** All that keepers say. A line that is still being typed may end like a whole one. */
const keepersLines = await page.evaluate(async () => {
  const lines: Record<string, Record<string, string[]>> = await (
    await fetch("/assets/data/guiLines.json")
  ).json();
  return Object.values(lines).flatMap((keeper) => Object.values(keeper).map(([, english]) => english ?? ""));
});

/** Waits until somebody has said all that he has to say. */
const hear = async (name: string) => {
  await page.locator(".sname", { hasText: name }).waitFor();
  await page.waitForFunction(
    (lines) => lines.includes(document.querySelector(".stext")?.textContent ?? ""),
    keepersLines,
  );
  // The box hears no press in a line's first 0.3 seconds, and the shortest line is whole before that.
  await page.waitForTimeout(300);
};

const waitForSilence = () => page.locator(".storybox:visible").waitFor({ state: "hidden" });

/** The shop follows the greeting, and a farewell follows the shop. */
async function leaveShop(): Promise<void> {
  await page.locator(".npcgui").waitFor();
  await page.keyboard.press("Escape");
  await hear("Linlin");
  await page.keyboard.press("Escape");
  await waitForSilence();
}

/** Waits until the camera has come after the player and stands still from one drawn frame to the next. */
const waitForCamera = () =>
  page.evaluate(
    () =>
      new Promise<void>((done) => {
        const { engine, state } = __brm;
        const { position } = engine.camera;
        const before = position.clone();
        const stop = engine.onRender(() => {
          const moved = position.distanceTo(before);
          before.copy(position);
          if (moved > 0.005 || position.distanceTo(state.town.player.pos) > 8) return;
          stop();
          done();
        });
      }),
  );

/** Clicks on the view where somebody is seen. */
async function clickOn(name: string): Promise<void> {
  const place = await page.evaluate((who) => {
    const { camera, canvas } = __brm.engine;
    const npc = __brm.state.town.interact.npcs.find((one) => one.name === who);
    const point = npc?.at.clone();
    if (!point) return null;
    point.y += 1.2;
    point.project(camera);
    return { x: ((point.x + 1) / 2) * canvas.clientWidth, y: ((1 - point.y) / 2) * canvas.clientHeight };
  }, name);
  if (place) await page.mouse.click(place.x, place.y);
}

const view = () => page.evaluate(() => __brm.state.town.player.camera.yaw);

describe("the keeper of a shop", () => {
  it("is talked to by key and by the prompt, unless the key is typed into the chat", async () => {
    const prompt = page.locator("#prompt");
    await goTo("Owl2", 2.5);
    await prompt.filter({ hasText: "[F] Talk to Linlin · Shop" }).waitFor();
    const ownView = await view();
    await page.keyboard.press("f");
    await hear("Linlin");
    // The player's back would hide her.
    expect(await view()).not.toBe(ownView);
    await page.keyboard.press("Space");
    await leaveShop();
    await expect.poll(view).toBe(ownView);
    await page.keyboard.press("Enter");
    await page.keyboard.type("ff");
    expect(await page.locator(".storybox:visible").isVisible()).toBe(false);
    await page.keyboard.press("Escape");
    await prompt.click();
    await hear("Linlin");
    await page.keyboard.press("Escape");
    await waitForSilence();
    await goTo("Owl2", 9);
    await prompt.waitFor({ state: "hidden" });
  });

  it("is walked to by a click from afar, and talked to by one from nearby", async () => {
    await goTo("Owl2", 5);
    await waitForCamera();
    await clickOn("Owl2");
    await page.locator("#prompt", { hasText: "Linlin" }).waitFor();
    expect(await page.locator(".storybox:visible").isVisible()).toBe(false);
    await waitForCamera();
    await clickOn("Owl2");
    await hear("Linlin");
  });

  it("is listened to standing still, until a press on the town ends it", async () => {
    const pressGround = async () => {
      await page.mouse.click(310, 170);
      return page.evaluate(() => __brm.state.town.player.target);
    };
    expect(await pressGround()).toBeNull();
    await leaveShop();
    // The player is let go by the next frame.
    await waitForCamera();
    expect(await pressGround()).not.toBeNull();
  });
});
