// Windows that open or change by themselves while the player does something else.
import { expect, test } from "vitest";
import { startParty } from "./kit";

test("loot that waits in town opens below what the player has begun, and no second pass is spent meanwhile", async () => {
  const party = await startParty();
  const [page] = await party.enterTown(["main"]);
  const { client, session, game } = page.hook;
  party.server.command("passopen main 101");
  if (game.ch) await party.finish(client.flow.enterTown(game.ch, 30));
  await party.until("its title", () => page.all(".rw-title").length);
  await party.finish(client.flow.openWindow("mailWriter"));
  page.fill("[aria-label='Message']", "Dear Burr");
  await party.until("the loot", () => page.all(".rwin").length);
  await party.pass(4);
  // From back to front.
  expect(page.all(".rwin, .win").map(({ classList }) => classList[0])).toEqual(["rwin", "win"]);
  expect(page.find<HTMLTextAreaElement>("[aria-label='Message']").value).toBe("Dear Burr");
  expect((await party.finish(session.missionPass(1, 101))).ret).toBe(-10);
  page.click(".winhead button");
  page.click(".rwin [title='Mission Camp']");
  await party.pass(3);
  expect(page.all(".rwin, .win")).toEqual([]);
});

test("the open chat log follows what is said, and whoever reads an older page keeps his place", async () => {
  const party = await startParty();
  const [page] = await party.enterTown(["main"]);
  const { client } = page.hook;
  const say = async (from: number, to: number): Promise<void> => {
    for (let n = from; n <= to; n++) client.chat?.system(`Line ${n}`);
    await party.pass(1);
  };
  const last = (): string | undefined => page.all(".ll").at(-1)?.textContent;
  await party.finish(client.flow.openWindow("character", "network", "chatlog"));
  await say(1, 40);
  expect(last()).toBe("Line 40");
  page.click("[title='Next page']");
  expect(last()).toBe("Line 24");
  await say(41, 45);
  party.server.command("set main gil 5");
  await party.pass(1);
  expect(last()).toBe("Line 24");
  page.click("[title='Previous page']");
  expect(last()).toBe("Line 45");
});
