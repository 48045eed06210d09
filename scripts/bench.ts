// Runs the benches: all of them, or those named on the command line.
import { basename } from "node:path";
import { globSync } from "tinyglobby";
import { buildContent } from "../stand-in/content/build";

await buildContent();
const wanted = process.argv.slice(2);
for (const file of globSync("bench/*.ts").sort()) {
  const name = basename(file, ".ts");
  if (wanted.length > 0 && !wanted.includes(name)) continue;
  console.log(`\n== ${name}`);
  const bench = (await import(`../${file}`)) as { default: () => Promise<void> | void };
  await bench.default();
}
process.exit(0);
