// Keeps the code that the phone app runs up to date.
import type { CodeUpdater } from "../../core/app-bridge";
import { isTyping } from "../kit/key-stack";
import { readCodeBundle } from "./update-files";

export interface CodeUpdateOptions {
  code: CodeUpdater;
  updateBase: string;
  build: () => Promise<number>;
  inPlay: () => boolean;
}

/** The hash in the file name of the page's main module; empty while developing. */
export function runningBundleVersion(): string {
  const script = document.querySelector<HTMLScriptElement>('script[type="module"][src*="index-"]');
  return /index-([\w-]+)\.[^/]*$/.exec(script?.src ?? "")?.[1] ?? "";
}

export class CodeUpdate {
  private pending: Promise<void> | null = null;
  /** A bundle that waits for the next start isn't downloaded again. */
  private downloaded: { version: string; id: string } | null = null;

  constructor(private readonly options: CodeUpdateOptions) {}

  /** One check at a time: whoever asks meanwhile waits for the same one. */
  check(): Promise<void> {
    this.pending ??= this.update()
      .catch((error: unknown) =>
        console.warn("[app] code update", error instanceof Error ? error.message : error),
      )
      .finally(() => {
        this.pending = null;
      });
    return this.pending;
  }

  private async update(): Promise<void> {
    const { code, updateBase, build, inPlay } = this.options;
    const bundle = await readCodeBundle(updateBase);
    // A bundle for a newer app waits until the app has been updated.
    if (!bundle || bundle.version === runningBundleVersion() || (await build()) < bundle.native) return;
    const { version, file } = bundle;
    if (this.downloaded?.version !== version) {
      const id = await code.download({ url: file.url, version, checksum: file.sha256 });
      this.downloaded = { version, id };
    }
    const { id } = this.downloaded;
    // Loading the page again would end a running game and lose a half-typed text.
    if (inPlay() || isTyping(document.activeElement)) await code.useAtNextStart(id);
    else await code.useNow(id);
  }
}
