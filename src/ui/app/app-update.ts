// Tells the player of a newer version of the phone app; on Android it also downloads and installs it.
import type { ApkInstaller } from "../../core/app-bridge";
import { translate } from "../../core/text";
import { type BannerButton, removeUpdateBanner, showUpdateBanner } from "./update-banner";
import { isStoreLink, readAndroidPackage, readAppVersions } from "./update-files";

export interface AppUpdateOptions {
  platform: string;
  apk: ApkInstaller | null;
  updateBase: string;
  /** The build of the running app. */
  build: () => Promise<number>;
  /** Whether a town or a mission runs, which an installation would end. */
  inPlay: () => boolean;
}

/** What the player must do, and where. */
interface Offer {
  /** The running app is too old to play on. */
  blocking: boolean;
  link: string;
}

const openOutside = (link: string) => (): void => {
  window.open(link, "_blank", "noopener");
};

export class AppUpdate {
  private download: { build: number; state: "download" | "ready" | "error"; path: string } | null = null;

  constructor(private readonly options: AppUpdateOptions) {}

  async check(): Promise<void> {
    const { platform, apk, updateBase } = this.options;
    let versions: Awaited<ReturnType<typeof readAppVersions>>;
    try {
      versions = await readAppVersions(updateBase);
    } catch {
      return;
    }
    const build = await this.options.build();
    if (build >= versions.latest) {
      removeUpdateBanner();
      return;
    }
    const offer = {
      blocking: build < versions.min,
      link: platform === "ios" ? versions.links.ios : versions.links.android,
    };
    if (platform === "android" && apk) await this.updateApk(apk, offer, build);
    else this.offerStore(offer);
  }

  private offerStore({ blocking, link }: Offer): void {
    const store = isStoreLink(link);
    let where = "";
    if (store) where = translate(" อัปเดตได้ที่สโตร์");
    else if (link) where = ` ${translate("ดาวน์โหลด\u2060ได้\u2060ที่\u2060หน้า\u2060เว็บ")}`;
    const text = blocking
      ? translate("แอปเวอร์ชันนี้เก่ากว่าเซิร์ฟเวอร์ กรุณาอัปเดตแอปเพื่อเล่นต่อ")
      : translate("มีแอปเวอร์ชันใหม่{where}", { where });
    const label = store ? translate("อัปเดตแอป") : translate("ดาวน์โหลด");
    showUpdateBanner(blocking, text, link ? [[label, openOutside(link)]] : []);
  }

  private async updateApk(apk: ApkInstaller, offer: Offer, build: number): Promise<void> {
    const { updateBase, inPlay } = this.options;
    const newest = await readAndroidPackage(updateBase).catch(() => null);
    if (!newest || newest.build <= build) return this.offerStore(offer);
    const permission = await apk.canInstall().catch(() => null);
    if (!permission) return this.offerStore(offer);

    const { blocking, link } = offer;
    const webButton: BannerButton[] = link ? [[translate("หน้าเว็บ"), openOutside(link)]] : [];
    const show = (text: string, ...buttons: BannerButton[]): HTMLElement =>
      showUpdateBanner(blocking, text, [...buttons, ...webButton]);

    if (!permission.allowed) {
      // The next time the app comes to the foreground asks again.
      show(translate("มีแอปเวอร์ชันใหม่ อนุญาตให้แอปนี้ติดตั้งเวอร์ชันใหม่ได้ แล้วกลับมาที่เกม"), [
        translate("อนุญาต"),
        () => apk.openInstallSettings().catch(() => undefined),
      ]);
      return;
    }

    const showReady = (path: string): void => {
      show(translate("ดาวน์โหลดแอปเวอร์ชันใหม่แล้ว"), [translate("ติดตั้ง"), () => install(path)]);
    };
    const install = (path: string): void => {
      apk.install({ path }).catch(() => showReady(path));
    };

    if (this.download?.build === newest.build) {
      const { state, path } = this.download;
      if (state === "download") return;
      if (state === "ready") {
        if (blocking || !inPlay()) install(path);
        else showReady(path);
        return;
      }
    }

    const download = { build: newest.build, state: "download" as "download" | "ready" | "error", path: "" };
    this.download = download;
    const line = show(translate("กำลังดาวน์โหลดแอปเวอร์ชันใหม่..."));
    const endProgress = apk.onProgress(({ loaded, total }) => {
      if (total <= 0) return;
      line.textContent = translate("กำลังดาวน์โหลดแอปเวอร์ชันใหม่ {pct}%", {
        pct: Math.floor((100 * loaded) / total),
      });
    });
    try {
      const name = `brindlemoor-${newest.build}.apk`;
      const { path } = await apk.download({ ...newest.file, name });
      Object.assign(download, { state: "ready", path });
      // The banner stays behind the system's own screen, for a player who leaves that one.
      showReady(path);
      if (blocking || !inPlay()) install(path);
    } catch {
      download.state = "error";
      show(translate("ดาวน์โหลดแอปเวอร์ชันใหม่ไม่สำเร็จ"), [
        translate("ลองใหม่"),
        () => {
          this.download = null;
          void this.check();
        },
      ]);
    } finally {
      endProgress();
    }
  }
}
