// The typefaces that the style sheets name. The browser never asks again for one that has failed.
import { realClock } from "../clock";
import { askOnce } from "./download";
import { keepLoading } from "./load-retry";

/** A rule that is laid anew is a typeface that nobody has asked for yet. */
function layAgain(sheet: CSSStyleSheet): void {
  for (const [index, rule] of [...sheet.cssRules].entries()) {
    if (!(rule instanceof CSSFontFaceRule)) continue;
    sheet.deleteRule(index);
    sheet.insertRule(rule.cssText, index);
  }
}

export function keepAskingForTypefaces(): void {
  // Grows, since one may be gone for good.
  let pause = 1000;
  document.fonts?.addEventListener("loadingerror", async () => {
    await realClock.wait(pause);
    pause *= 2;
    await keepLoading(() => askOnce(location.href, { method: "HEAD", cache: "no-store" }));
    for (const sheet of document.styleSheets) layAgain(sheet);
  });
}
