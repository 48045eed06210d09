// The way into a mission and out of it again. What only a mission needs is fetched at the first entry.

import { loadCode } from "../../../core/assets/code";
import { isRetryableLoadError } from "../../../core/assets/load-retry";
import { realClock } from "../../../core/clock";
import { config } from "../../../core/config";
import { translate } from "../../../core/text";
import { entryFailureText } from "../../../net/error-text";
import { showText } from "../../../ui/kit/show";
import { offerNewPage } from "../../../ui/page-watch";
import { Refusal } from "../../mission/join";
import type { MissionResume } from "../../mission/types";
import type { CharacterSlot } from "../../rules/characters/characters";
import {
  isPvpMission,
  loadMissions,
  type MissionEntry,
  missionName,
  tutorialCode,
} from "../../rules/mission-table";
import { loadStaticData } from "../../rules/static-data";
import type { Client, MissionFlow, MissionStart } from "../client";
import { needCode } from "../page/need-code";
import { pageBox } from "../page/page-elements";
import { isShown, showLoading } from "../page/screens";
import { currentEntry, enterPlace, missionBegins } from "../place-entry";
import { rejoinPendingMission } from "../recovery/pending-mission";
import { showListAfterFailure } from "../recovery/resume-offer";

/** Where a run that began in no town ends. */
const fallbackTown = 52;
/** Milliseconds. By then the town's chat is there to say it. */
const failureNoticeAfter = 3000;

const loadMissionCode = () => import("./mission-build");

/** Without it the player stays where he is, or is brought back. */
const tryMissionCode = (stale: () => boolean) =>
  loadCode(loadMissionCode, { stale }).catch((error: unknown) => {
    // What only the network keeps back comes with the next try, and a new page wouldn't come either.
    if (!stale() && !isRetryableLoadError(error)) offerNewPage();
    throw error;
  });

export function makeMissionFlow(client: Client): MissionFlow {
  const { session, state, game } = client;

  async function enterMission(
    start: MissionStart,
    mission: MissionEntry | undefined,
    resume: MissionResume | null = null,
  ): Promise<void> {
    const { ch } = game;
    if (!mission || !ch) {
      client.chat?.system(translate("ไม่พบข้อมูลภารกิจนี้"));
      return;
    }
    const town = game.townId ?? fallbackTown;
    showLoading(translate("กำลังเข้าภารกิจ {mission}...", { mission: missionName(mission) }));
    const leaving = state.mission?.leave();
    client.flow.disposeLobby();
    client.flow.leaveWorld();
    missionBegins.call();
    const entry = enterPlace();
    const match = isPvpMission(mission);
    state.destination = { cid: ch.cid, town, mission: true, match, from: null, spot: null, channel: null };
    try {
      // A mission that he hasn't been in yet wouldn't wait for a new page.
      const code = resume ? needCode(entry, loadMissionCode) : tryMissionCode(() => entry.stale);
      const [{ buildMission }] = await entry.after(Promise.all([code, leaving]));
      await buildMission({ client, entry, ch, town, start, mission, resume });
      state.destination = null;
    } catch (error) {
      // After a lost line the recovery goes on from here.
      if (entry.stale || session.net.state !== "ok") return;
      const isOver = resume !== null && error instanceof Refusal;
      if (!isOver) console.error("[mission]", error);
      if (resume && !isOver) {
        await showListAfterFailure(client, error);
        return;
      }
      void client.flow.enterTown(ch, town);
      const text = isOver
        ? translate("ภารกิจนั้นจบลงแล้ว (หรือหมดเวลารอ)")
        : translate("เข้าภารกิจไม่สำเร็จ: {err}", { err: entryFailureText(error) });
      realClock.setTimeout(() => client.chat?.system(text), failureNoticeAfter);
    }
  }

  async function playTutorial(ch: CharacterSlot): Promise<void> {
    if (!isShown("chars")) return;
    try {
      const [data, missions] = await Promise.all([loadStaticData(), loadMissions()]);
      const mission = missions.get(tutorialCode);
      if (!mission) throw new Error(translate("ไม่พบข้อมูลภารกิจนี้"));
      if (!isShown("chars")) return;
      Object.assign(game, { ch, townId: config.defaultTownId, data, gil: 0, bag: [] });
      await enterMission(
        { gameId: -session.uid, code: tutorialCode, members: [String(session.uid)] },
        mission,
      );
    } catch (error) {
      showText(pageBox("charerr"), translate("เข้าบทสอนไม่สำเร็จ: {err}", { err: entryFailureText(error) }));
    }
  }

  return {
    enterMission,
    playTutorial,
    quitMission() {
      if (state.leaveMatch?.active) state.leaveMatch.ask();
      else void state.leaveMission?.();
    },
    rejoinPendingMission: () => rejoinPendingMission(client),
    expectMission() {
      const place = currentEntry();
      tryMissionCode(() => place !== currentEntry()).catch(() => {});
    },
  };
}
