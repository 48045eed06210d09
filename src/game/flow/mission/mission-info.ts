// What the page tells of the running mission: its name, its task and how far the party has come.
import { language, translate } from "../../../core/text";
import type { MissionStatus } from "../../mission/types";
import { formatMinSec } from "../../rules/format";
import { type MissionEntry, missionCategory, missionName } from "../../rules/mission-table";

export interface MissionInfo {
  readonly name: string;
  readonly category: string;
  readonly summary: string;
  /** Written anew by every report of the run. */
  objective: string;
  /** The last objectives that its script has announced. */
  objectiveLog: readonly string[];
}

const inLanguage = (thai: string, english: string): string =>
  language === "en" ? english || thai : thai || english;

export const describeMission = (mission: MissionEntry): MissionInfo => ({
  name: missionName(mission),
  category: missionCategory(mission),
  summary: inLanguage(mission.des, mission.des_en) || missionName(mission),
  objective: inLanguage(mission.obj, mission.obj_en),
  objectiveLog: [],
});

/** Keeps a game message that tells of an objective, in place of an older one on the same matter. */
export function logObjective(info: MissionInfo, message: string): void {
  const text = /^\s*Mission Objective:?\s*(.+)/is.exec(message)?.[1];
  if (!text) return;
  const matter = (line: string): string => line.split(":")[0];
  info.objectiveLog = [...info.objectiveLog.filter((line) => matter(line) !== matter(text)), text].slice(-2);
}

export function objectiveLine(task: string, status: MissionStatus): string {
  const { kills, goal, stages, left } = status;
  const lines = [task];
  if (status.pvp) lines.push(scoreLine(status));
  else if (stages > 1) lines.push(translate("ด่าน {stage}/{stages}", { stage: status.stage + 1, stages }));
  const parts: string[] = [];
  if (!status.pvp && !status.survive && goal > 0)
    parts.push(translate("ปราบแล้ว {kills}", { kills: `${kills}/${goal}` }));
  if (left !== null) parts.push(translate("เหลือเวลา {time}", { time: formatMinSec(left) }));
  if (parts.length > 0) lines.push(parts.join(" · "));
  return lines.join("\n");
}

function scoreLine({ team, score: scores, koTarget: n }: MissionStatus): string {
  const score = scores.join(" : ");
  const told =
    team > 0
      ? translate("ทีม {team} · คะแนน {score}", { team, score })
      : translate("คุณเป็นผู้ชม · คะแนน {score}", { score });
  return told + (n > 0 ? translate(" (ถึง {n})", { n }) : "");
}
