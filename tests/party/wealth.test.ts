// Two players press whatever their dealing windows offer, on a line that loses, delays and repeats answers.
import { mkdtempSync, readFileSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, onTestFinished, test } from "vitest";
import { randomInt, seededRandom } from "../../src/core/random";
import { ops } from "../../src/net/codes";
import type { Account } from "../../stand-in/server/accounts/records";
import { type Auction, AuctionStatus } from "../../stand-in/server/game/auctions";
import type { Stack } from "../../stand-in/server/game/hand-over";
import { depositOf, type MarketBooks } from "../../stand-in/server/market/books";
import { type RigPage, startParty } from "./kit";

interface Saved {
  readonly accounts: Account[];
  readonly auctions: Auction[];
  readonly market: MarketBooks;
}

/** All that anybody has, in bags, boxes and letters, and what auctions and market hold for somebody. */
function wealthOf({ accounts, auctions, market }: Saved) {
  const { sold, open } = AuctionStatus;
  const stacks: (Stack | null)[] = [
    ...accounts.flatMap(({ bag, box, letters }) => [...bag, ...box, ...letters.map(({ item }) => item)]),
    ...auctions.filter(({ status }) => status !== sold).map(({ stack }) => stack),
    ...[...market.listings, ...market.owed].map(({ stack }) => stack),
  ];
  const pieces: Record<string, number> = {};
  for (const stack of stacks)
    if (stack && !stack.meta?.expires) pieces[stack.code] = (pieces[stack.code] ?? 0) + stack.qty;
  const sums = [
    ...accounts.flatMap(({ gil, letters }) => [gil, ...letters.map((letter) => letter.gil)]),
    ...auctions.map(({ status, bidder, bid }) => (status === open && bidder ? bid : 0)),
    ...market.owed.map(({ gil }) => gil),
    ...market.orders.map(depositOf),
  ];
  return { pieces, gil: sums.reduce((sum, gil) => sum + gil, 0) };
}

const windows = ["mail", "market", "market", "storage", "auction", "mailbox", "stalls"] as const;

function open({ hook }: RigPage, window: (typeof windows)[number]): void {
  const { flow } = hook.client;
  if (window === "mail") void flow.openWindow("mailWriter");
  else if (window === "market") void flow.openWindow("shopMarket", "market");
  else if (window === "stalls") void flow.openWindow("stalls", { tab: "mine" });
  else if (window === "mailbox") void flow.openWindow("mailbox");
  else if (window === "storage") void flow.openWindow("storage", "Keeper");
  else void flow.openWindow("auction");
}

/** What leads to other windows, or makes things out of money that isn't Gil. */
const otherBusiness = /Mall|Exchange|Gift Code|^×|Close|Write/;
const dealingOps = [
  ops.mailSend,
  ops.claimMail,
  ops.market,
  ops.moveStorage,
  ops.stall,
  ops.ownStall,
  ops.bag,
  ops.bagTool,
  ops.auctionSell,
  ops.auctionBuyout,
  ops.auctionCancel,
];

test("whatever two players deal on a bad line, nothing is made or lost, and each page knows what he has", async () => {
  const folder = mkdtempSync(join(tmpdir(), "brindlemoor-"));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const state = join(folder, "state.json");
  const saved = (): Saved => JSON.parse(readFileSync(state, "utf8"));
  const party = await startParty({ state });
  party.rate = 10;
  const pages = await party.enterTown(["main", "mate"]);
  for (const gift of ["m_bar1 30", "m_ore1 50", "w_wlf2 1"]) party.server.command(`give mate ${gift}`);
  for (const { id } of pages) party.server.command(`set ${id} gil 50000`);
  await party.pass(1.5);
  const before = wealthOf(saved());

  const random = seededRandom(3);
  const pick = <T>(list: readonly T[]): T => list[randomInt(0, list.length - 1, random)] as T;
  for (let step = 0; step < 300; step++) {
    const page = pick(pages);
    const { bag } = page.hook.game;
    const chance = random();
    if (!page.shows("hud")) await party.pass(0.5);
    else if (chance < 0.12 || page.all(".npcgui, .ecwin").length === 0) open(page, pick(windows));
    else if (chance < 0.17) page.hook.session.moveItem(pick(bag).slot, randomInt(0, 29, random));
    else if (chance < 0.175) party.server.command(`drop ${page.id}`);
    else if (chance < 0.18) page.reload();
    else {
      const fields = page.all<HTMLInputElement>(
        ".ecwin input:not([disabled]), .npcgui input:not([disabled])",
      );
      const typed = fields.filter(({ type }) => type !== "checkbox");
      if (typed.length > 0 && random() < 0.4) {
        const field = pick(typed);
        const isNumber = field.type === "number" || field.inputMode === "numeric";
        page.fill(field, isNumber ? String(randomInt(0, 60, random)) : pick(["Orla", "Tamsin", "Nobody"]));
      }
      const questions = page.all(".eccbtns button:not([disabled]), .askbtns button:not([disabled])");
      const controls = page.all(".ecwin button:not([disabled]), .npcgui button:not([disabled])");
      const offered = (questions.length > 0 ? questions : controls).filter(
        ({ textContent, title }) => !otherBusiness.test(textContent || title),
      );
      if (random() < 0.3)
        party.server.command(
          `next ${pick(dealingOps)} ${pick(["drop", "delay 6000", "delay 900", "repeat"])}`,
        );
      if (offered.length > 0) page.click(pick(offered));
    }
    await party.pass(pick([0.1, 0.2, 0.4, 1]));
  }
  await party.pass(40);

  const after = wealthOf(saved());
  expect(after.pieces).toEqual(before.pieces);
  // Postage and fees go.
  expect(after.gil).toBeLessThan(before.gil);
  for (const { id, hook } of pages) {
    const { gil, bag } = saved().accounts.find((account) => account.id === id) ?? expect.unreachable(id);
    const bySlot = bag.toSorted((a, b) => a.slot - b.slot);
    expect([hook.game.gil, hook.game.bag.map(({ code, qty }) => [code, qty])]).toEqual([
      gil,
      bySlot.map(({ code, qty }) => [code, qty]),
    ]);
  }
});
