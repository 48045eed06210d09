// The small window after a lost mission or a match: what happened, and the way back to town.
import { translate } from "../../../core/text";
import type { MatchResult, MissionFailure } from "../../../game/rules/mission-result";
import { makeButton, makeElement } from "../../kit/elements";
import { GameWindow } from "../shared/game-window";
import type { ResultWindowOptions } from "./types";

type Ending = MatchResult | MissionFailure;

function titleOf(result: Ending): string {
  if (!result.pvp) return translate("ภารกิจล้มเหลว");
  if (result.win) return translate("ทีมของคุณชนะ!");
  return result.team ? translate("ทีม {team} ชนะ", { team: result.team }) : translate("เสมอ");
}

function linesOf(result: Ending): string[] {
  if (result.pvp) {
    const score = translate("คะแนน {score}", { score: result.score.join(" : ") });
    const honour = translate("การต่อสู้ระหว่างผู้เล่นเป็นเกียรติล้วน ๆ ไม่มีรางวัล");
    return result.score.some(Boolean) ? [score, honour] : [honour];
  }
  if (result.reason === "time") return [translate("หมดเวลา")];
  if (result.reason === "script") return [translate("ทำภารกิจไม่สำเร็จ")];
  return [translate("{who} ถูกล้ม", { who: result.who || translate("ผู้ที่ต้องปกป้อง") })];
}

/** The mission is over: however the player closes it, he goes back to town. */
export class MissionFailDialog extends GameWindow {
  override readonly staysOpen = true;

  constructor({ result, place, onGo }: { result: Ending } & Pick<ResultWindowOptions, "place" | "onGo">) {
    super(titleOf(result));
    place?.add(() => this.close());
    this.onClose = () => place?.disposed || onGo("camp", 0);
    this.root.classList.add("rw-fail");
    const back = makeButton("ok", translate("กลับเมือง"));
    back.addEventListener("click", () => this.close());
    this.body.append(...linesOf(result).map((line) => makeElement("p", null, line)), back);
  }
}
