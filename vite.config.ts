import { defineConfig } from "vite";
import { serveAssets } from "./scripts/serve-assets.ts";

// With a local game server the page's own address leads to everything; without one, the sample content is served as it is.
const server = process.env["BRINDLEMOOR_SERVER"];

export default defineConfig({
  define: {
    "import.meta.env.VITE_BUILD_STAMP": JSON.stringify(
      process.env["VITE_BUILD_STAMP"] ?? Date.now().toString(36),
    ),
  },
  plugins: server ? [] : [serveAssets()],
  server: {
    watch: { ignored: ["**/out/**", "**/stand-in/**"] },
    ...(server && {
      proxy: {
        "/socket": { target: server, ws: true },
        "/assets": { target: server },
        "/site": { target: server },
      },
    }),
  },
  build: {
    target: "es2022",
    chunkSizeWarningLimit: 1500,
    // Shared code runs before the entry's own, so what the page must run first needs a file for itself.
    rolldownOptions: {
      output: { codeSplitting: { groups: [{ name: "first", test: /core.rotation.rotation\.ts$/ }] } },
    },
  },
});
