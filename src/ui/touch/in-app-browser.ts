// Knows the browsers inside chat and social apps, which can neither turn nor fill the screen, and shows a way out.
import { realClock } from "../../core/clock";
import { config } from "../../core/config";
import { translate } from "../../core/text";
import { actionButton, makeElement } from "../kit/elements";
import { setVariable } from "../kit/show";
import { crossButton } from "./layers";

/** The first that matches names the app. */
// biome-ignore format: an app a line
const inAppBrowsers = [
  ["LINE",      /\bLine\//i],
  ["Facebook",  /FBAN|FBAV|FB_IAB|FB4A|FBIOS/],
  ["WeChat",    /MicroMessenger/i],
  ["Messenger", /Messenger/i],
  ["Instagram", /Instagram/i],
  ["TikTok",    /TikTok|musical_ly|BytedanceWebview/i],
  ["KakaoTalk", /KAKAOTALK/i],
  ["Snapchat",  /Snapchat/i],
  ["X",         /Twitter/i],
] as const;

/** By then the other browser has taken over, if it ever does. */
const leaveTime = 1500;

const { userAgent, platform, maxTouchPoints } = navigator;
/** A tablet that asks for the desktop site gives itself away by its touch points. */
export const isIOS = /iPhone|iPad|iPod/i.test(userAgent) || (platform === "MacIntel" && maxTouchPoints > 1);
export const isAndroid = /Android/i.test(userAgent);

function findApp(): string {
  if (config.nativeApp) return "";
  const known = inAppBrowsers.find(([, mark]) => mark.test(userAgent));
  if (known) return known[0];
  return isAndroid && userAgent.includes("; wv)") ? translate("แอป") : "";
}

const inAppBrowserName = findApp();
export const inAppBrowser = inAppBrowserName !== "";
export const canLockLandscape =
  !isIOS && !inAppBrowser && document.fullscreenEnabled && "lock" in (screen.orientation ?? {});
const pageLink = location.origin + location.pathname + location.search;

async function copyLink(text = pageLink): Promise<boolean> {
  try {
    await navigator.clipboard.writeText(text);
    return true;
  } catch {
    return copyBySelecting(text);
  }
}

function copyBySelecting(text: string): boolean {
  const area = Object.assign(makeElement("textarea"), { value: text, readOnly: true });
  Object.assign(area.style, { position: "fixed", left: "-9999px", opacity: "0" });
  document.body.append(area);
  area.select();
  try {
    return document.execCommand("copy");
  } catch {
    return false;
  } finally {
    area.remove();
  }
}

function openInChrome(onDone: (copied: boolean) => void): void {
  const scheme = location.protocol.slice(0, -1);
  const address = pageLink.slice(`${scheme}://`.length);
  const fallback = encodeURIComponent(pageLink);
  location.href = `intent://${address}#Intent;scheme=${scheme};package=com.android.chrome;S.browser_fallback_url=${fallback};end`;
  realClock.setTimeout(() => {
    if (!document.hidden) void copyLink().then(onDone);
  }, leaveTime);
}

export function InAppBrowserHelp(container: HTMLElement, status?: HTMLElement): void {
  const say = (text: string): void => status?.replaceChildren(text);
  const sayCopied = (copied: boolean, text: string): void =>
    say(copied ? text : translate("ลิงก์: {link}", { link: pageLink }));
  const leave = (): void => {
    say(translate("กำลังเปิด Chrome..."));
    openInChrome((copied) => sayCopied(copied, translate("คัดลอกลิงก์แล้ว วางในช่องที่อยู่ของ Chrome")));
  };
  const copy = async (): Promise<void> =>
    sayCopied(
      await copyLink(),
      translate("คัดลอกลิงก์แล้ว วางใน {browser}", { browser: isIOS ? "Safari" : "Chrome" }),
    );

  const app = inAppBrowserName;
  const line = isIOS
    ? translate('กำลังเปิดในเบราว์เซอร์ของ {app} จอหมุนหรือเต็มจอไม่ได้: แตะ ⋯ หรือ ↗ แล้วเลือก "เปิดใน Safari"', { app })
    : translate("กำลังเปิดในเบราว์เซอร์ของ {app} จอหมุนหรือเต็มจอไม่ได้: เปิดใน Chrome จะเล่นได้ดีกว่า", { app });
  const row = makeElement("div", "ia-row");
  if (isAndroid) row.append(actionButton(translate("เปิดใน Chrome"), leave, "ia-btn"));
  row.append(actionButton(translate("คัดลอกลิงก์"), copy, "ia-btn"));
  container.append(makeElement("div", "ia-line", line), row);
}

export function showInAppBrowserBar(loginScreen: HTMLElement | null): void {
  if (!inAppBrowser || !loginScreen) return;
  const bar = makeElement("div", "iabar");
  const status = makeElement("div", "ia-status");
  InAppBrowserHelp(bar, status);
  bar.append(
    status,
    crossButton("ia-x", () => bar.remove()),
  );
  loginScreen.append(bar);
  // The row of links stands above it, with the language.
  new ResizeObserver(() => setVariable(loginScreen, "--bar-height", `${bar.offsetHeight}px`)).observe(bar);
}
