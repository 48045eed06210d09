// The mission that the server keeps waiting for a character whose page was closed or lost its line.
import { translate } from "../../../core/text";
import { askAgain } from "../../../net/ask-again";
import { subs } from "../../../net/codes";
import { isAdvanced } from "../../../net/current-room";
import { askForMission } from "../../mission/join";
import { loadResumeLocal, pickResume } from "../../mission/run-saver";
import { loadMissions, missionName } from "../../rules/mission-table";
import { loadStaticData } from "../../rules/static-data";
import { syncAccountLists } from "../character/account-lists";
import { loadGuildFor } from "../character/own-guild";
import { readBag } from "../character/reread-bag";
import type { Client } from "../client";
import { showLoading } from "../page/screens";
import { enterPlace } from "../place-entry";
import { townAfter } from "./whereabouts";

/** False when none waits. It may wait for another character than the page knew: he was being changed when it went. */
export async function rejoinPendingMission(client: Client): Promise<boolean> {
  const { session, state, game, flow } = client;
  const pending = await askForMission(session, subs.resume.takeUp);
  if (!pending) return false;
  // What another device has saved is as old as the server's clock says, of which nothing may have been heard yet.
  const timeKnown = session.serverStatus().catch(() => null);
  const [data, missions] = await Promise.all([loadStaticData(), loadMissions(), timeKnown]);
  const place = state.slots.findIndex(({ empty, cid }) => !empty && cid === pending.cid);
  const ch = state.slots[place];
  const mission = missions.get(pending.code);
  if (!ch || !mission) return false;

  const town = townAfter(pending.town, ch);
  state.selected = place;
  state.destination = { cid: ch.cid, town, mission: true, from: null, spot: null, channel: null };
  showLoading(translate("กำลังกลับเข้าภารกิจ {mission}...", { mission: missionName(mission) }));
  flow.disposeLobby();
  const entry = enterPlace();
  Object.assign(game, { ch, townId: town, data });
  const bagKnown = askAgain(session.net, () => readBag(client)).catch(() => {});
  await Promise.all([bagKnown, loadGuildFor(client, ch)]);
  // The line was lost once more, and its recovery goes on from here.
  if (entry.stale) return true;
  syncAccountLists(client);

  const snap = pickResume(pending, loadResumeLocal(session.uid));
  const { gameId, code, members, stage } = pending;
  const { advance, hard } = snap ?? { advance: isAdvanced(pending, mission, null), hard: pending.hard };
  const start = { gameId, code, members, advance, hard };
  await flow.enterMission(start, mission, { stage, snap });
  if (state.mission) client.chat?.system(translate("กลับเข้าภารกิจต่อแล้ว"));
  return true;
}
