// After a log-in: asks the server whether a mission waits for one of the characters, and offers to go back into it.

import { realClock } from "../../../core/clock";
import { translate } from "../../../core/text";
import { subs } from "../../../net/codes";
import { entryFailureText } from "../../../net/error-text";
import type { PendingMission } from "../../../net/session/session-mission";
import { showText } from "../../../ui/kit/show";
import { skinImage } from "../../../ui/kit/skin";
import { askForMission } from "../../mission/join";
import { dropResumeLocal } from "../../mission/run-saver";
import type { CharacterSlot } from "../../rules/characters/characters";
import { raceWord } from "../../rules/characters/races";
import { loadMissions, missionName } from "../../rules/mission-table";
import type { Client } from "../client";
import { pageBox } from "../page/page-elements";
import { isShown } from "../page/screens";
import { showResumeDialog } from "./resume-dialog";
import { townAfter } from "./whereabouts";

const goneNoticeAfter = 3000;
const longestNameWait = 1000;

let closeDialog: (() => void) | null = null;

/** Takes the offer back from a player who is no longer logged in. */
export function withdrawResumeOffer(): void {
  closeDialog?.();
  closeDialog = null;
}

export async function offerResume(client: Client): Promise<void> {
  const { state, flow } = client;
  const info = await askForMission(client.session, subs.resume.ask).catch(() => undefined);
  // Only an answer that says so ends a waiting mission.
  if (info === null) dropResumeLocal(client.session.uid);
  if (!info) return;
  const place = state.slots.findIndex(({ empty, cid }) => !empty && cid === info.cid);
  const ch = state.slots[place];
  if (!ch || !isShown("chars")) return;
  state.selected = place;
  flow.drawSlots();
  // The offer can do without the mission's name, but not come late: START would give the mission up.
  const missions = await Promise.race([loadMissions().catch(() => null), realClock.wait(longestNameWait)]);
  if (!isShown("chars")) return;
  const mission = missions?.get(info.code) ?? null;
  closeDialog = showResumeDialog({
    info,
    ch,
    mission: mission && { name: missionName(mission), scenes: mission.scenes },
    portrait: skinImage(`avatar/avatar_${raceWord(ch.race)}`),
    onResume: async () => {
      try {
        return await flow.rejoinPendingMission();
      } catch (error) {
        // After a lost line the recovery goes on from here.
        if (client.session.net.state === "ok") await showListAfterFailure(client, error);
        return true;
      }
    },
    onLeave: (reason) => returnToTown(client, ch, info, reason === "gone"),
  });
}

/**
 * For a way back that has failed. The server may still keep the player's place, which the bright START would give up; so he
 * gets the offer.
 */
export async function showListAfterFailure(client: Client, error: unknown): Promise<void> {
  const { state, flow } = client;
  console.warn("[resume]", error);
  state.destination = null;
  flow.leaveWorld();
  await flow.showCharacterList(state.slots);
  showText(pageBox("charerr"), entryFailureText(error));
  await offerResume(client);
}

/** Gives the mission up, unless it is over already, and enters the town that the character left for it. */
async function returnToTown(
  client: Client,
  ch: CharacterSlot,
  { town }: PendingMission,
  gone: boolean,
): Promise<void> {
  if (!gone) await client.session.resumeMission(2).catch(() => false);
  dropResumeLocal(client.session.uid);
  await client.flow.enterTown(ch, townAfter(town, ch));
  if (gone)
    realClock.setTimeout(
      () => client.chat?.system(translate("ภารกิจนั้นจบลงแล้ว (หรือหมดเวลารอ)")),
      goneNoticeAfter,
    );
}
