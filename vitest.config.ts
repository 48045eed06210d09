import { defineConfig } from "vitest/config";

/** No test measures real time; these limits only end a run that hangs. */
const patience = { testTimeout: 600_000, hookTimeout: 600_000, expect: { poll: { timeout: 90_000 } } };

export default defineConfig({
  test: {
    projects: [
      {
        test: {
          name: "unit",
          ...patience,
          include: ["src/**/*.test.ts", "stand-in/**/*.test.ts", "scripts/**/*.test.ts"],
        },
      },
      {
        test: {
          name: "party",
          ...patience,
          include: ["tests/party/**/*.test.ts"],
        },
      },
      {
        test: {
          name: "browser",
          ...patience,
          include: ["tests/*.test.ts"],
          // Each browser draws on several cores.
          maxWorkers: 3,
          sequence: { groupOrder: 1 },
        },
      },
    ],
  },
});
