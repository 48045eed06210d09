// Makes the sample content in out/; only what changed since the last run. `--check` reads it all again and looks for gaps.
import { buildContent } from "../stand-in/content/build";
import { checkContent } from "../stand-in/content/check";
import { checkFishing } from "./check-fishing";

const words = process.argv.slice(2);
await buildContent({ only: words.filter((word) => !word.startsWith("--")) });
if (words.includes("--check")) {
  const faults = [...checkContent(), ...(await checkFishing())];
  for (const fault of faults) console.error(fault);
  if (faults.length > 0) process.exit(1);
  console.log("The sample content holds what it promises.");
}
