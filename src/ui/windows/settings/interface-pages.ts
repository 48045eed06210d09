// The pages of the settings about what lies over the world: labels and bars, the touch controls, and the extras.
import { config } from "../../../core/config";
import { isTouchUi } from "../../../core/device";
import { withOwnKey } from "../../../core/input-names";
import { canRotateScreen, rotationChoice, setRotation } from "../../../core/rotation/rotation";
import { translate } from "../../../core/text";
import { communityLinkButtons, loadCommunityLinks } from "../../account/community-links";
import { makeOutsideLink, sitePage } from "../../account/site-pages";
import { clientVersionLabel } from "../../hud/status-chip";
import type { Page, PageHost } from "./context";
import { bar, buttonRow, check, choiceRow, group, infoRow, plain, stepper } from "./rows";

export function interfacePage(host: PageHost): Page {
  const { ctx } = host;
  const rows = [
    check("Player title", "showTitle"),
    check("Player name", "showOwner", "Ctrl+P"),
    check("Character name", "showCharName", "Ctrl+H"),
    check("Guild name", "showGuild", "Ctrl+G"),
    check("Chat bubble", "chatBubble", "Ctrl+B"),
    check("Status bubble", "statusBubble"),
    check("Menu slide", "menuSlide", "Ctrl+L"),
    check("Hide all", "hideAll", "Ctrl+Z"),
    check("Use low angle", "lowAngle", "End"),
    bar("Camera speed", "camSpeed", { least: 1 }),
    check("Quest box", "questBox", translate("กล่องเควสบนจอ"), ctx.questBox),
    check("Auto dialogue", "talkAuto", translate("บทสนทนาเลื่อนเอง")),
    buttonRow(host, "HUD layout", translate("ย้ายแถบต่างๆ บนจอ"), translate("จัดหน้าจอ"), ctx.hudLayout),
    buttonRow(host, "Gamepad", translate("จอย: ตั้งค่าและผังปุ่ม"), translate("ตั้งค่า"), ctx.padWindow),
    buttonRow(
      host,
      "GM menu",
      withOwnKey(translate("เมนู GM / ผู้ทดสอบ (F8)"), "gm"),
      translate("เปิด"),
      ctx.gmMenu,
    ),
  ];
  return { rows, pitch: 29 };
}

export function touchPage(host: PageHost): Page {
  const only = isTouchUi() ? "" : "touch screens";
  const turn = (choice: string): void => {
    setRotation(choice);
    host.render();
  };
  // biome-ignore format: a row a line
  const rows = [
    stepper("Touch stick", "touchStick", [["float", "under thumb"], ["fixed", "fixed"]], only),
    stepper("Touch buttons", "touchAlpha", plain([40, 55, 70, 85, 100], " %"), "opacity"),
    stepper("Stick dead zone", "touchDead", plain([10, 15, 20, 28, 35, 45], " %")),
    stepper("Touch slots", "touchSlots", plain(["auto", 5, 10]), "skill buttons"),
    stepper("Phone layout", "touchLayout", plain(["classic", "compact"]), only),
    canRotateScreen() && choiceRow("Rotate in game", plain(["off", "right", "left"]), rotationChoice(), turn, "phone upright"),
  ];
  const foot = [[translate("Compact: ปุ่มเมนูเดียว")], [translate("Rotate in game: เล่นแนวนอนตอนถือเครื่องแนวตั้ง")]];
  return { rows, foot, pitch: 42 };
}

function communityRow(): HTMLElement {
  const buttons = group("smlinks");
  const line = infoRow("Community", buttons);
  line.hidden = true;
  void loadCommunityLinks().then((links) => {
    buttons.append(...communityLinkButtons(links, "small"));
    line.hidden = buttons.childElementCount === 0;
  });
  return line;
}

export function extrasPage({ ctx }: PageHost): Page {
  const whose = plain(["none", "mine", "others", "all"]);
  const rows = [
    stepper("Hide pets", "hidePets", whose, "my screen"),
    stepper("Hide accessories", "hideAcc", whose, "hat, trinket"),
    check("Centered HUD layout", "centerHud"),
    check("Team bar buffs", "teamBuffs", "missions"),
    check("Face team pick", "faceTeamPick", "L Shift"),
    bar("Turn speed", "turnSpeed", { least: 1 }),
    check("Show my equipment on Inspect", "inspectGear", "", ctx.onPrivacy),
    check("Show my equipment stats on Inspect", "inspectStats", "", ctx.onPrivacy),
    check("Show my fashion on Inspect", "inspectFashion", "", ctx.onPrivacy),
    check("Hide my fashion", "hideMyFashion", "my screen", ctx.onMyLook),
    group(
      "smabout",
      infoRow("Game client version", clientVersionLabel),
      infoRow("Website", makeOutsideLink(sitePage("", true), null, new URL(config.siteBase).host)),
      communityRow(),
    ),
  ];
  return { rows, pitch: 36 };
}
