// The page of the settings that holds the rules of auto battle.
import { Settings, saveSettings } from "../../../core/settings";
import { translate } from "../../../core/text";
import { currentLootFilter } from "../../../net/lists/loot-filter";
import type { Page, PageHost } from "./context";
import { openRewardLists } from "./reward-lists";
import { type Choices, check, choiceRow, plain, row, stepper, store, switchRow, woodButton } from "./rows";
import { skillOrderRow } from "./skill-order";

const thresholds: Choices<number> = [[0, "off"], ...plain([10, 20, 30, 35, 40, 50, 60, 70, 80], " %")];
const pickHints = { all: "not never-picked", valuable: "gear, rare, quest", only: "bot-picks + quest" };

function rewardsRow(): HTMLElement {
  const choices: Choices<keyof typeof pickHints> = [...plain(["all", "valuable"]), ["only", "chosen only"]];
  const now = Settings.lootOnly ? "only" : Settings.autoValuable ? "valuable" : "all";
  const choose = (choice: string): void => {
    Settings.lootOnly = choice === "only";
    Settings.autoValuable = choice === "valuable";
    saveSettings();
  };
  const line = choiceRow("Rewards picked", choices, now, choose, pickHints[now]);
  line.classList.toggle("off", !Settings.autoLoot);
  return line;
}

export function autoPage(host: PageHost): Page {
  const { autoLoot, autoRepeat } = Settings;
  const { skip, keep } = currentLootFilter;
  const hidden = check("Keep going when hidden", "autoHidden", "tab away; phones pause");
  hidden.title = translate(
    "มือถือหยุดเกมเมื่อสลับแอปหรือล็อกจอ (iPhone ทันที Android ภายในไม่กี่นาที) กลับมาแล้วเกมเชื่อมต่อใหม่และออโต้ทำต่อ พร้อมบอกว่าหยุดไปนานเท่าไร",
  );
  const counts = translate("ไม่เก็บ {skip} · บอทเก็บ {keep}", { skip: skip.length, keep: keep.length });
  const radii: Choices<number> = [[0, "any"], ...plain([20, 40, 60, 100], " m")];
  const repeat = (on: boolean): void => store("autoRepeat", on);
  const rows = [
    stepper("Potion when HP under", "autoHp", thresholds),
    stepper("Potion when MP under", "autoMp", thresholds),
    stepper("Potion when SP under", "autoSp", thresholds),
    stepper("Potion when KO under", "autoKo", thresholds),
    check("Use Jil items too", "autoJilItems", "gil items only"),
    check("Eat food", "autoFood", "in missions"),
    skillOrderRow(host),
    stepper("Hunt radius", "autoRadius", radii, "from where AUTO began"),
    check("Pick rewards, back to camp", "autoLoot", "Mission Result"),
    rewardsRow(),
    switchRow("Repeat the mission", autoRepeat, "story, solo", autoLoot ? repeat : undefined),
    hidden,
    check("Finish the mission", "autoFinish", "its talk or zone"),
    stepper("Charged attack", "autoCharge", [[0, "off"], ...plain([1, 2, 3, 5, 7], " s")], "held"),
    row(
      "Reward lists",
      counts,
      woodButton(translate("แก้ไข"), "Reward lists", () => openRewardLists(host)),
    ),
  ];
  const foot = [
    [translate("สกิล: แตะช่องหนึ่งแล้วแตะอีกช่องเพื่อสลับลำดับ แตะช่องเดิมซ้ำเพื่อปิด/เปิด")],
    [translate("วนภารกิจ: เฉพาะภารกิจเนื้อเรื่องบท 1-8 หยุดเมื่อแพ้ กระเป๋าเต็ม หรือปิดออโต้")],
  ];
  return { rows, foot, pitch: 29 };
}
