// What `main.ts` is to the real page.
import { loadTexts } from "../../../src/core/text";

await loadTexts();
await import("./start");
