// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from "vitest";
import { GameWindow } from "../../../ui/windows/shared/game-window";
import type { Client } from "../client";
import { makeWindowFlow } from "./windows";

/** By window, what brings its code. */
const coming = vi.hoisted(() => new Map<string, () => void>());
vi.mock("./table", () => {
  const row = (name: string) => () =>
    new Promise((done) => coming.set(name, () => done(() => name === "character" || new GameWindow(name))));
  return {
    windowTable: Object.fromEntries(["shop", "mailWriter", "character"].map((name) => [name, row(name)])),
  };
});

const { openWindow } = makeWindowFlow({} as Client);
beforeEach(() => {
  GameWindow.current?.close();
  coming.clear();
});

/** Names alone are pressed; with a sign, their code comes, or a window closes. */
test.each([
  [
    "one that comes late leaves the one that was opened since",
    "shop mailWriter +mailWriter +shop",
    "mailWriter",
  ],
  ["the latest wish counts", "shop mailWriter +shop +mailWriter", "mailWriter"],
  ["what was opened since has closed again", "shop dialog -dialog +shop", "shop"],
  ["a dialog has come since", "shop dialog +shop", "dialog"],
  ["the bag lies beside it", "shop character +character +shop", "shop"],
])("%s", async (_, steps, open) => {
  for (const step of steps.split(" ")) {
    if (step === "dialog") new GameWindow(step);
    else if (step.startsWith("-")) GameWindow.current?.close();
    else if (step.startsWith("+")) coming.get(step.slice(1))?.();
    else void openWindow(step as "rankings");
    await new Promise((done) => setTimeout(done));
  }
  expect((GameWindow.current as GameWindow | null)?.titleEl.textContent).toBe(open);
});
