import { expect, onTestFinished, test } from "vitest";
import { events, keys, ops, subs } from "../../../src/net/codes";
import { startTrial, TrialPlayer } from "../test-kit";

async function gather() {
  const server = await startTrial();
  onTestFinished(() => server.close());
  async function enter(id: string): Promise<TrialPlayer> {
    const player = await TrialPlayer.connect(server);
    await player.logIn(
      "#ticket",
      new URLSearchParams(server.command(`link ${id}`).slice(1)).get("ticket") ?? "",
    );
    await player.enter();
    return player;
  }
  return { server, enter };
}

const { list, goTo, summon, kick, ownState, rename, log } = subs.gmTool;
// biome-ignore format: a request a line
const requests: readonly (readonly [sub: number, name: string, arg: string, ofTester: number])[] = [
  [list,     "",     "",      1],
  [goTo,     "Orla", "",      1],
  [ownState, "",     "god",   1],
  [ownState, "",     "hide",  -2],
  [ownState, "",     "badge", -2],
  [summon,   "Orla", "",      -2],
  [log,      "",     "",      -2],
  [rename,   "Misk", "Mist",  -2],
  [kick,     "Orla", "",      -2],
];

test.each([
  ["plain", 0],
  ["tester", 0],
  ["warden", 1],
  ["keeper", 2],
])("%s gets through with what the account may do, and with nothing else", async (id, rank) => {
  const { enter } = await gather();
  const [asker, other] = [await enter(id), await enter("mate")];
  for (const line of ["/gil 7", "/notice Hello"]) asker.session.chat(ops.chatNearby, line);
  await asker.settled();
  await other.settled();
  expect(asker.heard(events.account).some(({ payload }) => payload.has(keys.money.gil))).toBe(id !== "plain");
  expect(other.heard(events.announcement)).toHaveLength(Math.min(rank, 1));
  expect(other.heard(events.chatNearby)).toEqual([]);

  for (const [sub, name, arg, ofTester] of requests) {
    const ret = id === "plain" ? -6 : id === "tester" ? ofTester : 1;
    expect(await asker.session.gmTool(sub, name, arg), `${sub} ${arg}`).toMatchObject({
      ret,
      rank,
      admin: rank > 0,
    });
  }
  if (rank > 0) await other.until("the kick", () => other.closed);
  else await other.settled();
  expect(other.heard(events.staff)).toHaveLength(rank > 0 ? 2 : 0);
});

test("hidden staff stay hidden from town to town, and a name gives no rights", async () => {
  const { enter } = await gather();
  const [gm, admin, tester, player] = await Promise.all(["warden", "keeper", "tester", "plain"].map(enter));
  await gm.session.gmTool(ownState, "", "hide");
  await gm.enter();
  expect(gm.session.gmLook?.hidden).toBe(true);
  expect((await tester.session.gmTool(list)).json).not.toContain("Sable");
  expect((await tester.session.gmTool(goTo, "Sable")).ret).toBe(-1);
  expect((await admin.session.gmTool(list)).json).toContain("Sable");

  expect((await admin.session.gmTool(rename, "Hob", "Sable")).ret).toBe(-14);
  await admin.session.gmTool(rename, "Sable", "Ermine");
  expect((await admin.session.gmTool(rename, "Hob", "Sable")).ret).toBe(1);
  expect((await player.session.gmTool(list)).ret).toBe(-6);
  expect((await gm.session.gmTool(log)).json).toMatch(/Hob.*Ermine/);
});
