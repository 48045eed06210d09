// What becomes of a relay on a page where the party's stage doesn't stand yet.
import { relays } from "../../net/codes";

/** Heard at once; or about monsters: then it waits for them, or is of no use later and missed. */
type Early = "heard" | "waits" | "missed";

/** Each has to be here: what doesn't wait for the monsters works until somebody comes late. */
const early: Readonly<Record<keyof typeof relays, Early>> = {
  monsterMove: "heard",
  structure: "waits",
  monsterGone: "waits",
  itemEffect: "heard",
  hitMonster: "waits",
  monsterAttack: "missed",
  death: "heard",
  stage: "heard",
  hitPlayer: "heard",
  support: "heard",
  mark: "waits",
  action: "heard",
  body: "heard",
  statuses: "heard",
  vitals: "heard",
  cutSceneVote: "heard",
  monsterBegins: "missed",
  summons: "heard",
  control: "heard",
  monsterStates: "heard",
  back: "heard",
};

const codesOf = (what: Early): readonly number[] =>
  Object.entries(relays).flatMap(([name, code]) =>
    early[name as keyof typeof relays] === what ? [code] : [],
  );

export const waitingRelays = codesOf("waits");
export const missedRelays = codesOf("missed");
