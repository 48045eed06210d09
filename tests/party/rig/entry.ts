// What `main.ts` is to the real page.
import { watchDownloads } from "../../../src/core/assets/stall-watch";
import { loadTexts } from "../../../src/core/text";
import { countLoad } from "../../../src/game/flow/page/load-progress";

watchDownloads(countLoad);
await loadTexts();
await import("./start");
