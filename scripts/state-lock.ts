// One game for each file of accounts: a second one would write over what the first has saved.
import { appendFileSync, readFileSync } from "node:fs";
import { takeLock } from "../stand-in/lock.mjs";

/** Takes the accounts until this program ends, or ends it. The answer notes where the game can be played. */
export function holdState(state: string): (address: string) => void {
  const file = `${state}.lock`;
  if (!takeLock(file)) {
    const [id, address] = readFileSync(file, "utf8").split("\n");
    console.error(`The game runs already${address ? `: ${address}` : ", or is about to start"}
Process ${id} has its accounts. If that isn't the game, delete ${file}
For a second game with accounts of its own: --state FILE`);
    process.exit(1);
  }
  return (address) => appendFileSync(file, `\n${address}`);
}
