import { defineConfig, loadEnv } from "vite";
import { sampleScriptKey } from "./stand-in/content/sign-scripts";

export default defineConfig(({ mode }) => ({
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
    // Shared code runs before the entry's own, so what the page must run first needs a file for itself.
    rolldownOptions: {
      output: { codeSplitting: { groups: [{ name: "first", test: /core.rotation.rotation\.ts$/ }] } },
    },
  },
}));
