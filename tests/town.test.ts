// A living town: two players see each other, and a town that is left leaves nothing behind.
import type { Page } from "playwright-core";
import { afterAll, beforeAll, describe, expect, it, vi } from "vitest";
import type { Hook } from "./hook";
import { enterTown, openBrowser, serveGame } from "./kit";
import { shared } from "./shared";

declare const __brm: Hook;

const game = await shared(serveGame());
const browser = await shared(openBrowser());

describe("two players", () => {
  let tamsin: Page;
  let orla: Page;
  const errors: string[][] = [];
  beforeAll(async () => {
    const visits = [await enterTown(browser, game, "main"), await enterTown(browser, game, "mate")];
    [tamsin, orla] = visits.map(({ page }) => page) as [Page, Page];
    errors.push(...visits.map((visit) => visit.errors));
  });
  afterAll(async () => {
    await Promise.all([tamsin, orla].map((page) => page.context().close()));
    expect(errors.flat()).toEqual([]);
  });

  /** Waits until a page shows the other player as the check wants. */
  const sees = (page: Page, name: string, check: "standing" | "walking" | "unarmed" | "gone") =>
    page.waitForFunction(
      ([who, what]) => {
        const other = [...(__brm.state.town?.remotes.byActor.values() ?? [])].find((one) => one.name === who);
        if (!other?.avatar) return what === "gone" && !other;
        return what === "unarmed" ? !other.look.includes("w_") : other.moving === (what === "walking");
      },
      [name, check] as const,
    );

  it("read what the other says, in the chat and over his head", async () => {
    await sees(orla, "Tamsin", "standing");
    await orla.evaluate(() => {
      const { fillText } = CanvasRenderingContext2D.prototype;
      CanvasRenderingContext2D.prototype.fillText = function (this: CanvasRenderingContext2D, ...parameters) {
        document.body.dataset["drawn"] += parameters[0];
        fillText.apply(this, parameters);
      };
    });
    await tamsin.keyboard.press("Enter");
    await tamsin.keyboard.type("Nice hat");
    await tamsin.keyboard.press("Enter");
    await orla.locator("#gui", { hasText: "Nice hat" }).waitFor();
    await orla.waitForFunction(() => document.body.dataset["drawn"]?.includes("Nice hat"));
  });

  it("see each other arrive, walk and stop", async () => {
    for (const [walker, watcher, name] of [
      [tamsin, orla, "Tamsin"],
      [orla, tamsin, "Orla"],
    ] as const) {
      await sees(watcher, name, "standing");
      await walker.keyboard.down("KeyW");
      await sees(watcher, name, "walking");
      await walker.keyboard.up("KeyW");
      await sees(watcher, name, "standing");
    }
  });

  it("see the other's new gear", async () => {
    await tamsin.evaluate(() =>
      __brm.session.equip(
        __brm.game.ch.equipment
          .split(",")
          .filter((code) => !code.startsWith("w_"))
          .join(),
      ),
    );
    await sees(orla, "Tamsin", "unarmed");
  });

  it("lose sight of each other when one changes the channel", async () => {
    await tamsin.locator("#gui .chbtn").click();
    await tamsin.locator('#gui .chrow[data-channel="5"]').click();
    await sees(orla, "Tamsin", "gone");
    await tamsin.waitForFunction(() => __brm.session.channel === 5 && __brm.state.town);
  });
});

describe("thirty town changes", () => {
  it("leave no callbacks, objects, listeners and pictures behind", async () => {
    const { page, errors } = await enterTown(browser, game, "poor");
    const count = () =>
      page.evaluate(async () => {
        // What a town leaves is freed a moment later, and the new one is drawn with all it has, ducks out of view too.
        const { engine, session } = __brm;
        await new Promise((done) => setTimeout(done, 1500));
        engine.scene.traverse((node) => {
          node.frustumCulled = false;
        });
        await new Promise<void>((done) => {
          let frames = 0;
          const stop = engine.onRender(() => {
            frames += 1;
            if (frames < 10) return;
            stop();
            done();
          });
        });
        return {
          updates: engine.updates.size,
          children: engine.scene.children.length,
          listeners: [...session.net.listeners.values()].flat().length,
          ...engine.renderer.info.memory,
        };
      });
    const change = (times: number) =>
      page.evaluate(async (left) => {
        const towns = [52, 30];
        for (let i = 0; i < left; i++) {
          const from = __brm.state.town?.id ?? 30;
          await __brm.enterTown(__brm.game.ch, towns[i % 2] ?? 30, from);
        }
      }, times);
    await change(2);
    let before = await count();
    await vi.waitFor(
      async () => {
        const earlier = before;
        before = await count();
        expect(before).toEqual(earlier);
      },
      { timeout: 90_000 },
    );
    await change(30);
    await expect.poll(count).toEqual(before);
    expect(errors).toEqual([]);
    await page.context().close();
  });
});
