// Who is friend and who is foe among the players.
import { activeStatus, type Mate } from "../../../combat/bodies";
import { isPvpMission, type MissionEntry } from "../../rules/mission-table";
import { pvpTeamOf, pvpTeamRules } from "../../rules/team-rules";
import type { SidesView } from "../views";

/** The statuses that move a player to another side; the first that is on decides. */
const sideStatuses = ["charm", "mindControl", "blackServant"] as const;
const nemesisMark = "nemesisLarva";

export interface SidesOptions {
  readonly code: number;
  readonly mission: MissionEntry;
  readonly members: readonly string[];
  readonly uid: number;
  /** The side that a status on the local player names; 0 when it isn't on. */
  ownStatusSide(status: string): number;
}

export class Sides implements SidesView {
  readonly pvp: boolean;
  /** Up to the last team that has somebody in it. */
  readonly teamCount: number;
  readonly myTeam: number;
  readonly pvpGoal: number;
  readonly members: readonly string[];
  /** The own place among the members, from 1; 0 for none. */
  readonly mySlot: number;
  private readonly teams: ReadonlyMap<number, number>;

  constructor(private readonly options: SidesOptions) {
    const { code, mission, members, uid } = options;
    const rule = pvpTeamRules.get(code);
    this.pvp = isPvpMission(mission);
    this.pvpGoal = rule?.goal ?? 0;
    this.members = members;
    this.teams = new Map(members.map((member, i) => [Number(member), pvpTeamOf(code, i + 1) - 1]));
    const manned = [...this.teams].flatMap(([member, team]) => (member === 0 ? [] : [team + 1]));
    this.teamCount = Math.min(rule?.teams ?? Math.max(2, mission.team), Math.max(2, ...manned));
    this.mySlot = members.indexOf(String(uid)) + 1;
    this.myTeam = this.teamIndexOf(uid);
  }

  isMember(uid: number): boolean {
    return this.members.includes(String(uid)) || this.members.every((member) => member === "0");
  }

  teamIndexOf(uid: number | string): number {
    return Number(uid) === 0 ? -1 : (this.teams.get(Number(uid)) ?? -1);
  }

  mySide(): number {
    for (const name of sideStatuses) {
      const side = this.options.ownStatusSide(name);
      if (side > 0) return side;
    }
    return this.myTeam + 1;
  }

  sideOf(mate: Mate): number {
    for (const name of sideStatuses) {
      const side = activeStatus(mate, name)?.side ?? 0;
      if (side > 0) return side;
    }
    return this.teamIndexOf(mate.uid) + 1;
  }

  isAlly(mate: Mate): boolean {
    return !this.pvp || this.sideOf(mate) === this.mySide();
  }

  isFoe(mate: Mate): boolean {
    if (activeStatus(mate, nemesisMark)) return true;
    return this.pvp && this.teamIndexOf(mate.uid) >= 0 && !this.isAlly(mate);
  }
}
