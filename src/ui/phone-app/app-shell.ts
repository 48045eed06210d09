// Ties the page to the phone app around it: back button, haptics, version line, updates.
// A browser never loads this file.
import { type AppBridge, appBridge } from "../../core/app-bridge";
import { config } from "../../core/config";
import { fakeKeyTap } from "../input/fake-keys";
import { AppUpdate } from "./app-update";
import { CodeUpdate, runningBundleVersion } from "./code-update";

declare global {
  interface Window {
    /** Lets the phone tick; there only in the phone app. */
    __buzz?: (strength: number) => void;
  }
}

export interface AppShellOptions {
  /** Whether the player is in a town or a mission. */
  inPlay: () => boolean;
  bridge?: AppBridge;
  updateBase?: string;
  fallbackBuild?: number;
}

export interface AppShell {
  checkVersion(): Promise<void>;
  checkCode(): Promise<void>;
}

/** The log-in screen only knows the page's version; the app knows its own. */
function patchVersionLine({ build, version }: { build: number; version: string }): void {
  const line = document.querySelector("#login .lgver");
  if (!line) return;
  let text = (line.textContent ?? "").replace(/(\S )\d+$/, (_, word: string) => word + build);
  if (version) text = text.replace(/v[\d.]+/, () => `v${version}`);
  const bundle = runningBundleVersion();
  line.textContent = bundle ? `${text} · ${bundle.slice(0, 8)}` : text;
}

export function installApp({
  inPlay,
  bridge = appBridge(),
  updateBase = config.updateBase,
  fallbackBuild = config.fallbackBuild,
}: AppShellOptions): AppShell {
  const { platform, code, apk = null } = bridge;
  const info = bridge.info().then(
    ({ build, version }) => ({ build: Number(build) > 0 ? Number(build) : fallbackBuild, version }),
    () => ({ build: fallbackBuild, version: "" }),
  );
  const build = async (): Promise<number> => (await info).build;
  const appUpdate = new AppUpdate({ platform, apk, updateBase, build, inPlay });
  const codeUpdate = new CodeUpdate({ code, updateBase, build, inPlay });
  const check = (): void => {
    void appUpdate.check();
    void codeUpdate.check();
  };

  code.started().catch(() => undefined);
  // It closes the top window, or opens the menu.
  bridge.onBackButton(() => fakeKeyTap("Escape"));
  window.__buzz = (strength) => {
    bridge.impact(strength > 10 ? "medium" : "light").catch(() => undefined);
  };
  void info.then(patchVersionLine);
  check();
  bridge.onResume(check);
  return { checkVersion: () => appUpdate.check(), checkCode: () => codeUpdate.check() };
}
