// Tells the player of a newer version of the phone app, and where it is to be had.
import type { ApkInstaller } from "../../core/app-bridge";
import { translate } from "../../core/text";
import { ApkUpdate, type UpdateOffer } from "./apk-update";
import { linkButton, removeUpdateBanner, showUpdateBanner } from "./update-banner";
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

export class AppUpdate {
  private readonly apk: ApkUpdate | null;

  constructor(private readonly options: AppUpdateOptions) {
    const { platform, apk, inPlay } = options;
    // Null anywhere but on Android with an installer, and then check() falls through to the store
    // banner. A retry runs the whole check again, so it reads the versions anew.
    this.apk =
      platform === "android" && apk ? new ApkUpdate(apk, { inPlay, retry: () => void this.check() }) : null;
  }

  async check(): Promise<void> {
    const { platform, updateBase } = this.options;
    let versions: Awaited<ReturnType<typeof readAppVersions>>;
    try {
      versions = await readAppVersions(updateBase);
    } catch {
      // A failed read leaves a banner that is already there as it was.
      return;
    }
    const build = await this.options.build();
    if (build >= versions.latest) {
      removeUpdateBanner();
      return;
    }
    // With min 6 and latest 8, build 5 is blocked, while 6 and 7 are only told of the update.
    const offer = {
      blocking: build < versions.min,
      link: platform === "ios" ? versions.links.ios : versions.links.android,
    };
    const newest = this.apk && (await readAndroidPackage(updateBase).catch(() => null));
    // An unreadable package, one no newer than the running build, or an offer() that returns false
    // all lead to the store banner. Where a download starts, this waits until it has ended.
    const installs = newest && newest.build > build && (await this.apk?.offer(newest, offer));
    if (!installs) offerStore(offer);
  }
}

function offerStore({ blocking, link }: UpdateOffer): void {
  const store = isStoreLink(link);
  // Stays empty without a link, and linkButton then adds no button either, so the banner carries
  // only its text.
  let where = "";
  if (store) where = translate(" อัปเดตได้ที่สโตร์");
  else if (link) where = ` ${translate("ดาวน์โหลดได้ที่หน้าเว็บ")}`;
  const text = blocking
    ? translate("แอปเวอร์ชันนี้เก่ากว่าเซิร์ฟเวอร์ กรุณาอัปเดตแอปเพื่อเล่นต่อ")
    : translate("มีแอปเวอร์ชันใหม่{where}", { where });
  showUpdateBanner(blocking, text, linkButton(store ? translate("อัปเดตแอป") : translate("ดาวน์โหลด"), link));
}
