/*
 * Sets up the Vite build for a given mode: it writes a stamp and a script key into the code as
 * string literals, each with a fallback when unset, and lets startChunkOf name the chunk for each
 * module.
 */
import { defineConfig, loadEnv } from "vite";
import { preloadStart, startChunkOf } from "./scripts/start-chunk.ts";
import { sampleScriptKey } from "./stand-in/content/sign-scripts.ts";

export default defineConfig(({ mode }) => ({
  plugins: [preloadStart()],
  define: {
    "import.meta.env.VITE_BUILD_STAMP": JSON.stringify(
      process.env["VITE_BUILD_STAMP"] ?? Date.now().toString(36),
    ),
    "import.meta.env.VITE_SCRIPT_KEY": JSON.stringify(
      loadEnv(mode, ".")["VITE_SCRIPT_KEY"] ?? sampleScriptKey(),
    ),
  },
  build: {
    target: "es2022",
    chunkSizeWarningLimit: 1500,
    rolldownOptions: {
      output: {
        codeSplitting: {
          groups: [{ name: startChunkOf, debugName: "start", includeDependenciesRecursively: false }],
        },
      },
    },
  },
}));
