// Makes a script's source into a file that the page may run: one module without imports. The build signs it.
import { fileURLToPath } from "node:url";
import { build } from "esbuild";
import type { Output } from "../recipe";

/** Name each source by `new URL` with its path and `import.meta.url`, so that a change in it is noticed. */
export async function writeScripts(
  out: Output,
  folder: "missions" | "components" | "quests" | "ai" | "control",
  sources: Readonly<Record<string, URL>>,
  /** What a text that serves many finds in its constant `given`. */
  given: object = {},
): Promise<void> {
  for (const [name, source] of Object.entries(sources)) {
    const { outputFiles } = await build({
      entryPoints: [fileURLToPath(source)],
      absWorkingDir: fileURLToPath(new URL("./", import.meta.url)),
      bundle: true,
      format: "esm",
      target: "es2022",
      charset: "utf8",
      // The host knows classes and methods by names that are texts, so these stay.
      minify: true,
      // For a source that serves several stages.
      define: { scriptFile: JSON.stringify(name), given: JSON.stringify(given) },
      write: false,
    });
    out.write(`assets/scripts/${folder}/${name}.js`, outputFiles[0].contents);
  }
}
