// Makes the sample content in out/; only what changed since the last run.
import { buildContent } from "../stand-in/content/build";

await buildContent();
