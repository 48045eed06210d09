// @vitest-environment happy-dom
import { expect, it, vi } from "vitest";
import { QuickItemSheet } from "./quick-item-sheet";
import type { QuickItem } from "./types";
import { actionLabel } from "./window-picks";

it("uses a quick item only when it is ready and still lies in its slot", () => {
  const item = (name: string, left = 0): QuickItem => ({ key: 3, name, icon: `${name}.png`, count: 2, left });
  let bag = [item("juice", 0.2)];
  const [useQuick, gameMessage] = [vi.fn(), vi.fn()];
  const tap = () => document.querySelector<HTMLElement>(".tqi-i")?.click();
  QuickItemSheet({ quickItems: () => bag, useQuick, hud: { gameMessage } });
  expect(document.querySelector(".tqi-t")?.textContent).toBe("1");
  tap();
  expect(gameMessage).toHaveBeenCalledOnce();
  bag = [item("bomb")];
  tap();
  expect(useQuick).not.toHaveBeenCalled();
  expect(document.querySelector(".tqi-n")?.textContent).toBe("bomb");
  tap();
  expect(useQuick.mock.calls).toEqual([[3]]);
  expect(document.querySelector(".tqi")).toBeNull();
});

it.each([
  [["ATK +7", "คลิกเพื่อใส่เป็นแฟชั่น (เปลี่ยนแค่รูปลักษณ์)"], "ใส่เป็นแฟชั่น"],
  [["คลิกขวาเพื่อเรียน\nMP 5"], "เรียน"],
  [["แตะเพื่อใช้"], "ใช้"],
  [["คลิกขวา: เมนูไอเทม"], "ใช้"],
])("names the action button of %j", (lines, label) => expect(actionLabel(lines)).toBe(label));

it.each([
  ["iPhone MicroMessenger/8", "WeChat", 1],
  ["Android Instagram FBAV/4", "Facebook", 2],
  ["Android 14; wv) Mobile", "แอป", 2],
  ["Android Outline/2 Mobile", null, 0],
])("shows the way out of %s", async (userAgent, app, buttons) => {
  vi.resetModules();
  vi.spyOn(navigator, "userAgent", "get").mockReturnValue(userAgent);
  const screen = document.createElement("div");
  (await import("./in-app-browser")).showInAppBrowserBar(screen);
  expect(/ของ (\S+)/.exec(screen.textContent)?.[1] ?? null).toBe(app);
  expect(screen.querySelectorAll(".ia-btn")).toHaveLength(buttons);
});
