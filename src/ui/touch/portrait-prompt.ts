// Covers the game while the phone is held upright, and tells how to get it sideways.
import { canRotateScreen, setRotation } from "../../core/rotation/rotation";
import { translate } from "../../core/text";
import { actionButton, makeElement } from "../kit/elements";
import { canLockLandscape, InAppBrowserHelp, inAppBrowser, isAndroid, isIOS } from "./in-app-browser";

function turningHelp(): string {
  if (isIOS) return translate('จอไม่หมุน? ปิด "ล็อกการหมุนแนวตั้ง" ในศูนย์ควบคุม (ปัดลงจากมุมขวาบน)');
  if (isAndroid) return translate('จอไม่หมุน? เปิด "หมุนอัตโนมัติ" (ปัดลงจากขอบบนจอ)');
  return translate("จอไม่หมุน? เปิดการหมุนจออัตโนมัติของเครื่อง");
}

async function lockLandscape(status: HTMLElement): Promise<void> {
  status.textContent = "";
  // Most browsers lock only a full screen; some do without.
  await document.documentElement.requestFullscreen().catch(() => {});
  try {
    await screen.orientation.lock("landscape");
  } catch {
    status.textContent = translate('เบราว์เซอร์นี้ไม่ให้ล็อกแนวนอน: ใช้ "เล่นแนวนอนทันที"');
  }
}

/** Hidden until it is needed. */
export function makePortraitPrompt(): HTMLElement {
  const root = makeElement("div", "trotate");
  const status = makeElement("div", "tr-status");
  const buttons = makeElement("div", "tr-btns");
  root.hidden = true;
  root.append(
    makeElement("div", "tr-phone"),
    makeElement("div", "tr-text", translate("หมุนโทรศัพท์เป็นแนวนอนเพื่อเล่น")),
    makeElement("div", "tr-help", turningHelp()),
  );
  if (inAppBrowser) InAppBrowserHelp(root.appendChild(makeElement("div", "tr-inapp")), status);
  if (canRotateScreen())
    buttons.append(
      actionButton(translate("เล่นแนวนอนทันที (หมุนจอในเกม)"), () => setRotation("right"), "tr-go gold"),
    );
  if (canLockLandscape)
    buttons.append(actionButton(translate("เต็มจอ + ล็อกแนวนอน"), () => lockLandscape(status), "tr-go"));
  root.append(buttons, status);
  return root;
}
