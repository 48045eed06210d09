import { beforeEach, expect, test, vi } from "vitest";
import {
  CurrentMissionRoom,
  clearCurrentRoom,
  findOwnSeat,
  missionTooEasy,
  quitRoom,
  setCurrentRoom,
} from "./current-room";

type Session = Parameters<typeof findOwnSeat>[0];

const room = (id: number) => {
  const seats = { members: [], slots: [], races: new Map<number, string>() };
  return { id, code: 101, ...seats, randomLoot: false, boss: false };
};
const leaveMission = vi.fn(async () => {});
const sessionWith = (ownRoom: Session["ownRoom"]) =>
  ({ ownRoom, leaveMission, net: { state: "ok" } }) as unknown as Session;

beforeEach(clearCurrentRoom);

test.each([
  ["has made a room", null, room(8), null],
  ["has left his room", room(7), null, room(7)],
])("who %s by then knows better than a late answer", async (_, before, now, late) => {
  setCurrentRoom(before);
  const found = await findOwnSeat(
    sessionWith(async () => {
      setCurrentRoom(now);
      return late;
    }),
  );
  expect([found, CurrentMissionRoom]).toEqual([null, now]);
});

test("a room that he left without an answer is left again, unless he has come back to it", async () => {
  const session = sessionWith(async () => room(7));
  const leaveInSilence = async (): Promise<void> => {
    leaveMission.mockRejectedValueOnce(new Error("silence"));
    await quitRoom(session, 7).catch(() => {});
  };
  await leaveInSilence();
  expect([await findOwnSeat(session), leaveMission.mock.calls.length]).toEqual([null, 2]);
  await leaveInSilence();
  setCurrentRoom(room(7));
  expect([await findOwnSeat(session), leaveMission.mock.calls.length]).toEqual([room(7), 3]);
});

test.each([
  [1, [13, 14], false],
  [1, [13, 15, 0], true],
  [2, [60], false],
  [1, [], false],
])("type %i at level 1 with members of %j is too easy: %s", (type, levels, isTooEasy) => {
  const members = levels.map((lv, slot) => ({ uid: slot + 1, name: "", lv, ready: true, slot }));
  expect(missionTooEasy({ type, lv: 1 }, { members })).toBe(isTooEasy);
});
