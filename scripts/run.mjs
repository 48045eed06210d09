// The way into every command. Whoever starts it with an old Node shall read so: that one must understand this file, too.
const [major, minor] = process.versions.node.split(".").map(Number);
if (major < 20 || (major === 20 && minor < 19)) {
  console.error(`Brindlemoor needs Node 20.19 or newer; this is ${process.versions.node}.`);
  process.exit(1);
}
import("./run-command.mjs");
