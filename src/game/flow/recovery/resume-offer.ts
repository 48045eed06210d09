// After a log-in: asks the server whether a mission waits for one of the characters, and offers to go back into it.

import { realClock } from "../../../core/clock";
import { config } from "../../../core/config";
import { ownValue } from "../../../core/read";
import { translate } from "../../../core/text";
import type { PendingMission } from "../../../net/session/session-mission";
import { raceWord } from "../../../ui/kit/portraits";
import { skinImage } from "../../../ui/kit/skin";
import type { CharacterSlot } from "../../rules/characters/characters";
import { loadMissions } from "../../rules/mission-table";
import type { Client } from "../client";
import { isShown } from "../page/screens";
import { showResumeDialog } from "./resume-dialog";
import { defaultTownOf } from "./whereabouts";

const goneNoticeAfter = 3000;
const asks = 3;

let closeDialog: (() => void) | null = null;

/** Takes the offer back from a player who is no longer logged in. */
export function withdrawResumeOffer(): void {
  closeDialog?.();
  closeDialog = null;
}

/** Asks again when there is no answer, since silence doesn't mean that no mission waits. */
async function askForMission({ session }: Client): Promise<PendingMission | null> {
  for (let asked = 0; asked < asks && session.net.state === "ok"; asked++) {
    try {
      return await session.resumeMission();
    } catch {}
  }
  return null;
}

export async function offerResume(client: Client): Promise<void> {
  const { state, flow } = client;
  const info = await askForMission(client);
  if (!info) return;
  const place = state.slots.findIndex(({ empty, cid }) => !empty && cid === info.cid);
  const ch = state.slots[place];
  if (!ch || !isShown("chars")) return;
  state.selected = place;
  flow.drawSlots();
  const mission = (await loadMissions().catch(() => null))?.get(info.code) ?? null;
  closeDialog = showResumeDialog({
    info,
    ch,
    mission,
    portrait: skinImage(`avatar/avatar_${raceWord(ch.race)}`),
    onResume: flow.rejoinPendingMission,
    onLeave: (reason) => returnToTown(client, ch, info, reason === "gone"),
  });
}

/** Gives the mission up, unless it is over already, and enters the town that the character left for it. */
async function returnToTown(
  client: Client,
  ch: CharacterSlot,
  { town }: PendingMission,
  gone: boolean,
): Promise<void> {
  if (!gone) await client.session.resumeMission(2).catch(() => false);
  const known = ownValue(config.townTable, town) !== undefined;
  await client.flow.enterTown(ch, known ? town : defaultTownOf(ch));
  if (gone)
    realClock.setTimeout(
      () => client.chat?.system(translate("ภารกิจนั้นจบลงแล้ว (หรือหมดเวลารอ)")),
      goneNoticeAfter,
    );
}
