// What the phone app offers to the page in its web view. The app puts an object of this shape on the window
// before the page loads; a browser has none.

interface AppInfo {
  /** The app's own build number, as a number or as text. */
  build: number | string;
  version: string;
}

/** Replaces the page's own code by a newer bundle. */
export interface CodeUpdater {
  /** Says that the running bundle has started well; without it the app goes back to the last good one. */
  started(): Promise<void>;
  /**
   * Gives the id of the downloaded bundle. Fails, and keeps nothing, when the archive's SHA-256 digest
   * is not the checksum.
   */
  download(bundle: { url: string; version: string; checksum: string }): Promise<string>;
  /** Loads the page again with that bundle. */
  useNow(id: string): Promise<void>;
  useAtNextStart(id: string): Promise<void>;
}

/** Installs a newer version of the app itself; only Android has one. */
export interface ApkInstaller {
  canInstall(): Promise<{ allowed: boolean }>;
  /** Opens the system's page that lets this app install packages. */
  openInstallSettings(): Promise<void>;
  /** Fails when the file's SHA-256 digest is another one. */
  download(file: { url: string; sha256: string; name: string }): Promise<{ path: string }>;
  /** Calls fn while a download runs; gives back what ends that. */
  onProgress(fn: (progress: { loaded: number; total: number }) => void): () => void;
  install(file: { path: string }): Promise<void>;
}

export interface AppBridge {
  /** "ios", "android" or another. */
  readonly platform: string;
  info(): Promise<AppInfo>;
  onBackButton(fn: () => void): void;
  /** The app has come back to the foreground. */
  onResume(fn: () => void): void;
  impact(strength: "light" | "medium"): Promise<void>;
  readonly code: CodeUpdater;
  readonly apk?: ApkInstaller;
}

declare global {
  interface Window {
    brindlemoorApp?: AppBridge;
  }
}

export function appBridge(): AppBridge {
  const bridge = window.brindlemoorApp;
  if (!bridge) throw new Error("the app offers no bridge");
  return bridge;
}
