// Downloads a newer version of the phone app and installs it, where the system lets an app do that: on Android.
import type { ApkInstaller } from "../../core/app-bridge";
import { translate } from "../../core/text";
import { type BannerButton, linkButton, showUpdateBanner } from "./update-banner";
import type { AndroidPackage } from "./update-files";

/** What the player must do, and where. */
export interface UpdateOffer {
  /** The running app is too old to play on. */
  readonly blocking: boolean;
  readonly link: string;
}

interface ApkUpdateOptions {
  readonly inPlay: () => boolean;
  /** The player wants another try after a download that failed. */
  readonly retry: () => void;
}

interface Download {
  readonly build: number;
  /** Null until the file is there. */
  path: string | null;
}

const show = ({ blocking, link }: UpdateOffer, text: string, ...buttons: BannerButton[]): HTMLElement =>
  showUpdateBanner(blocking, text, [...buttons, ...linkButton(translate("หน้าเว็บ"), link)]);

export class ApkUpdate {
  private download: Download | null = null;

  constructor(
    private readonly apk: ApkInstaller,
    private readonly options: ApkUpdateOptions,
  ) {}

  /** Takes the update as far as it can go now. False where the app can't install anything. */
  async offer(newest: AndroidPackage, offer: UpdateOffer): Promise<boolean> {
    const permission = await this.apk.canInstall().catch(() => null);
    if (!permission) return false;
    if (!permission.allowed) this.askPermission(offer);
    else if (this.download?.build !== newest.build) await this.load(newest, offer);
    else if (this.download.path !== null && !this.installNow(this.download.path, offer))
      this.showReady(this.download.path, offer);
    return true;
  }

  /** The next time the app comes to the foreground asks again. */
  private askPermission(offer: UpdateOffer): void {
    show(offer, translate("มีแอปเวอร์ชันใหม่ อนุญาตให้แอปนี้ติดตั้งเวอร์ชันใหม่ได้ แล้วกลับมาที่เกม"), [
      translate("อนุญาต"),
      () => this.apk.openInstallSettings().catch(() => undefined),
    ]);
  }

  private async load({ build, file }: AndroidPackage, offer: UpdateOffer): Promise<void> {
    const download: Download = { build, path: null };
    this.download = download;
    const line = show(offer, translate("กำลังดาวน์โหลดแอปเวอร์ชันใหม่..."));
    const endProgress = this.apk.onProgress(({ loaded, total }) => {
      if (total <= 0) return;
      const pct = Math.floor((100 * loaded) / total);
      line.textContent = translate("กำลังดาวน์โหลดแอปเวอร์ชันใหม่ {pct}%", { pct });
    });
    try {
      const { path } = await this.apk.download({ ...file, name: `brindlemoor-${build}.apk` });
      download.path = path;
      // The banner stays behind the system's own screen, for a player who leaves that one.
      this.showReady(path, offer);
      this.installNow(path, offer);
    } catch {
      if (this.download === download) this.download = null;
      show(offer, translate("ดาวน์โหลดแอปเวอร์ชันใหม่ไม่สำเร็จ"), [translate("ลองใหม่"), this.options.retry]);
    } finally {
      endProgress();
    }
  }

  private showReady(path: string, offer: UpdateOffer): void {
    const install = (): void => this.install(path, offer);
    show(offer, translate("ดาวน์โหลดแอปเวอร์ชันใหม่แล้ว"), [translate("ติดตั้ง"), install]);
  }

  /** Installs at once unless that would end a running game. */
  private installNow(path: string, offer: UpdateOffer): boolean {
    if (!offer.blocking && this.options.inPlay()) return false;
    this.install(path, offer);
    return true;
  }

  private install(path: string, offer: UpdateOffer): void {
    this.apk.install({ path }).catch(() => this.showReady(path, offer));
  }
}
