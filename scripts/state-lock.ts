// One game for each file of accounts: a second one would write over what the first has saved.
import { appendFileSync, readFileSync, rmSync } from "node:fs";
import { takeLock } from "../stand-in/files";

/** Takes the accounts until this program ends, or ends it. The answer notes where the game can be played. */
export function holdState(state: string): (address: string) => void {
  const file = `${state}.lock`;
  if (!takeLock(file)) {
    const [, address] = readFileSync(file, "utf8").split("\n");
    console.error(`The game runs already${address ? `: ${address}` : ", or is about to start"}
For a second one with accounts of its own: --state FILE`);
    process.exit(1);
  }
  process.on("exit", () => rmSync(file, { force: true }));
  return (address) => appendFileSync(file, `\n${address}`);
}
