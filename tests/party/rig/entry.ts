// What `main.ts` is to the real page.
import { watchFetches } from "../../../src/core/assets/fetch-watch";
import { loadTexts } from "../../../src/core/text";
import { countLoad } from "../../../src/game/flow/page/load-progress";

watchFetches(countLoad);
await loadTexts();
await import("./start");
