// Guards the page: loads it again when the graphics are lost for good, and offers that when a new build is there or a part
// of this one hasn't come.
import { askOnce } from "../core/assets/download";
import { realClock, type TimerId, wallTime } from "../core/clock";
import { Settings } from "../core/settings";
import { tabStore } from "../core/storage";
import { translate } from "../core/text";
import { makeButton } from "./kit/elements";
import { showText } from "./kit/show";
import { showAccountToast } from "./kit/toast";
import "./page-watch.css";

const glReloadWait = 8000;
/** A device that keeps losing its graphics must not load the page again and again. */
const glReloadGap = 120_000;
const buildCheckPeriod = 300_000;
const offerTime = 30_000;
const lastReloadKey = "brm.glReload";

/** For the debug hook. */
export interface ContextWatch {
  /** The graphics are lost now. */
  lost: boolean;
  /** Milliseconds since the wait for their return began, 0 when none runs. */
  readonly waited: number;
}

/** Only while its server answers: in place of a page that doesn't come the browser shows one of its own. */
async function reloadPage(): Promise<void> {
  try {
    await askOnce(location.href, { method: "HEAD", cache: "no-store" });
    location.reload();
  } catch {
    showAccountToast(translate("ติดต่อเซิร์ฟเวอร์ไม่ได้"));
  }
}

/** A notice that loads the page again when it is pressed. */
function pageNotice(text: string, kind: "gl" | "new"): HTMLButtonElement {
  const notice = makeButton(`pagewatch ${kind}`, text);
  notice.addEventListener("click", () => void reloadPage());
  document.body.append(notice);
  return notice;
}

/**
 * For code that didn't come. Some browsers never ask again for what they once failed to get, and a newer version of the game
 * no longer has the old files; a new page brings the player back to where he is.
 */
export function offerNewPage(): void {
  // That of a newer version may be there already, where a mission hides it.
  document.querySelector(".pagewatch.new")?.remove();
  const notice = pageNotice(translate("เกมบางส่วนโหลดไม่สำเร็จ แตะเพื่อโหลดใหม่"), "new");
  realClock.setTimeout(() => notice.remove(), offerTime);
}

export function installPageWatch(
  canvas: HTMLCanvasElement,
  { app = false }: { app?: boolean } = {},
): ContextWatch {
  if (!app) watchBuild();
  return watchGlContext(canvas);
}

function watchGlContext(canvas: HTMLCanvasElement): ContextWatch {
  let notice: HTMLButtonElement | null = null;
  let timer: TimerId | null = null;
  let waitingSince: number | null = null;

  const say = (text: string, state: "wait" | "tap" | "reload"): void => {
    notice ??= pageNotice(text, "gl");
    showText(notice, text);
    notice.dataset["state"] = state;
  };
  const stopWaiting = (): void => {
    realClock.clearTimeout(timer);
    timer = null;
    waitingSince = null;
  };
  const reloadNow = (): void => {
    if (watch.lost) void reloadPage();
  };
  const giveUpWaiting = (): void => {
    stopWaiting();
    if (!watch.lost || document.hidden) return;
    const now = wallTime();
    if (now - (Number(tabStore.get(lastReloadKey)) || 0) > glReloadGap) {
      tabStore.set(lastReloadKey, String(now));
      say(translate("กำลังโหลดกราฟิกใหม่..."), "reload");
      location.reload();
    } else {
      say(translate("กราฟิกหยุดทำงาน แตะเพื่อโหลดใหม่"), "tap");
      addEventListener("pointerdown", reloadNow, true);
    }
  };
  /** Waits anew: a page that nobody sees gets no graphics back, so only the time in view counts. */
  const startWaiting = (): void => {
    stopWaiting();
    if (!watch.lost || document.hidden) return;
    waitingSince = realClock.now();
    timer = realClock.setTimeout(giveUpWaiting, glReloadWait);
  };

  const watch = {
    lost: false,
    get waited() {
      return waitingSince === null ? 0 : realClock.now() - waitingSince;
    },
  };
  canvas.addEventListener("webglcontextlost", (event) => {
    // Without this the browser wouldn't give the graphics back.
    event.preventDefault();
    watch.lost = true;
    say(translate("กำลังกู้คืนกราฟิก..."), "wait");
    startWaiting();
  });
  canvas.addEventListener("webglcontextrestored", () => {
    watch.lost = false;
    stopWaiting();
    removeEventListener("pointerdown", reloadNow, true);
    if (notice?.dataset["state"] === "reload") return;
    notice?.remove();
    notice = null;
  });
  document.addEventListener("visibilitychange", startWaiting);
  return watch;
}

/** The name of a build's main script. */
const scriptName = /\/(index-[\w-]+\.js)/;

function watchBuild(): void {
  const running = Array.from(document.scripts, ({ src }) => scriptName.exec(src)?.[1]).find(Boolean);
  if (!running) return;
  const check = async (): Promise<void> => {
    if (!Settings.updateNotice || document.querySelector(".pagewatch.new")) return;
    try {
      const page = await (await fetch(location.pathname, { cache: "no-store" })).text();
      const published = scriptName.exec(page)?.[1];
      if (published && published !== running && !document.querySelector(".pagewatch.new"))
        pageNotice(translate("มีอัปเดตใหม่ แตะเพื่อโหลดใหม่"), "new").classList.add("newer");
    } catch {
      // Offline; the next check comes soon enough.
    }
  };
  realClock.setInterval(() => void check(), buildCheckPeriod);
  document.addEventListener("visibilitychange", () => {
    if (!document.hidden) void check();
  });
}
