// @vitest-environment happy-dom
import { expect, it } from "vitest";
import { closeTopWindow, touchWindowSelectors } from "./open-windows";

it("hides the quick list first, then sends Escape, but leaves a lone result window to its buttons", () => {
  document.body.innerHTML = `<div id="gui"><div><i class="on"></i><p class="quicklist"></p></div></div>
    <p class="win"></p><p class="rwin"></p>`;
  const rendered = new Set(document.querySelectorAll("p"));
  for (const element of rendered)
    element.getClientRects = () => ({ length: +rendered.has(element) }) as DOMRectList;
  const keys: string[] = [];
  addEventListener("keydown", ({ key }) => keys.push(key));

  expect([closeTopWindow(), keys.length, document.querySelector(".on")]).toEqual([true, 0, null]);
  expect([closeTopWindow(), keys]).toEqual([true, ["Escape"]]);
  for (const element of rendered) if (element.matches(".win")) rendered.delete(element);
  expect([closeTopWindow(touchWindowSelectors), keys.length]).toEqual([false, 1]);
  expect([closeTopWindow(undefined, true), keys.length]).toEqual([true, 2]);
});
