// What the bot does about its foe, and why, as the line over the bar tells it. It only decides: `fight.ts` acts.
import { translate } from "../../core/text";

/** What a hero is in the middle of. */
export type Busy = "casting" | "charging" | "striking";

/** Metres and seconds. */
export interface Seen {
  /** The foe's name, as players read it. */
  readonly foe: string;
  /** From the hero to the edge of its body. */
  readonly gap: number;
  /** It stands about as high as he does. */
  readonly isLevel: boolean;
  /** Something stands between him and the middle of its body, and what comes next must not meet it. */
  readonly isCovered: boolean;
  /** His blows haven't hurt it from where he stood. */
  readonly isUnhurt: boolean;
  /** It is closer than he likes, and there may be room behind him. */
  readonly isTooClose: boolean;

  readonly busy: Busy | null;
  /** He is on his way back from it. */
  readonly backsOff: boolean;
  /** What he is about to place, on his way to a spot for it. */
  readonly places: string | null;
  /** He is looking for a way. */
  readonly isLost: boolean;
  /** He would drink something if his hands were free. */
  readonly isThirsty: boolean;

  /** The skill that comes next; null for a blow. */
  readonly skill: string | null;
  readonly reach: number;
  /** He has backed off, and strikes before he charges again. */
  readonly owesBlow: boolean;
  /** Until the next charge is due. */
  readonly chargeIn: number;
  /** Whether he has rested for it; null when it needs no rest. */
  readonly hasRested: boolean | null;
}

export type Deed =
  "wait" | "back off" | "go to the spot" | "close in" | "go round" | "use the skill" | "charge" | "strike";

export interface Decision {
  readonly do: Deed;
  readonly why: string;
}

/** The last blow is over by then, and a second of rest as well. */
const restBeforeCharge = 1.5;

export function decide(seen: Seen): Decision {
  const { foe: name, busy, skill, chargeIn, hasRested } = seen;
  const fighting = translate("ต่อสู้ {name}", { name });

  if (busy === "casting") return { do: "wait", why: translate("กำลังร่ายสกิลใส่ {name}", { name }) };
  if (busy === "charging") return { do: "wait", why: translate("กำลังชาร์จโจมตี {name}", { name }) };
  if (seen.backsOff) return { do: "back off", why: translate("ถอยออกจาก {name}", { name }) };
  if (seen.places !== null)
    return { do: "go to the spot", why: translate("เดินไปหาที่วาง {name}", { name: seen.places }) };

  if (seen.gap > seen.reach || !seen.isLevel) {
    if (seen.isLost) return { do: "close in", why: translate("หาทางไป {name}", { name }) };
    const text = seen.isUnhurt ? "เข้าใกล้ {name} (ยิงจากไกลไม่โดน)" : "ไล่ตาม {name}";
    return { do: "close in", why: translate(text, { name }) };
  }
  if (seen.isCovered) return { do: "go round", why: translate("มีของบัง กำลังอ้อมไปหา {name}", { name }) };

  if (seen.isThirsty && busy) return { do: "wait", why: translate("หยุดมือเพื่อดื่มยา") };
  if (seen.isTooClose) return { do: "back off", why: translate("ถอยออกจาก {name}", { name }) };
  if (skill !== null) return { do: busy ? "wait" : "use the skill", why: fighting };

  if (!seen.owesBlow) {
    if (chargeIn <= 0 && !busy && hasRested !== false) return { do: "charge", why: fighting };
    if (chargeIn <= restBeforeCharge && hasRested !== null)
      return { do: "wait", why: translate("พักมือก่อนชาร์จโจมตี {name}", { name }) };
  }
  return { do: "strike", why: fighting };
}
