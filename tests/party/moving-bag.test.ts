// Requests name only bag slots. What is pressed while a stack changes its place takes what was shown, or nothing.
import { expect, test } from "vitest";
import type { WireParams } from "../../src/net/wire";
import { type RigPage, startParty } from "./kit";

/** The answers of the local server have a lag of their own; its news would come at once. */
function delayNews(page: RigPage, ms: number): void {
  const peer = page.hook.session.net as unknown as { tell(event: WireParams): void };
  const tell = peer.tell.bind(peer);
  peer.tell = (event) => void page.inside.realClock.setTimeout(() => tell(event), ms);
}

/** By its words, its selector, its item's code or its title. */
function control(page: RigPage, name: string | RegExp): HTMLElement {
  if (name instanceof RegExp) return page.find("button", name);
  if (name.startsWith(".")) return page.find(name);
  const title = page.hook.game.data?.items[name]?.name ?? name;
  const buttons = page.all("button:not([disabled])");
  return (
    buttons.find(({ dataset }) => dataset["code"] === name) ??
    buttons.find((button) => button.title.startsWith(title)) ??
    expect.unreachable(`No ${name} in ${page.text(".npcgui")}`)
  );
}

const keeper = (gui: string) => (page: RigPage) =>
  page.hook.talk({ kind: "gui", name: "Keeper", gui, type: 0, shop: "Owl1" });
const slotOf = ({ hook }: RigPage, item: string): number =>
  hook.game.bag.find(({ code }) => code === item)?.slot ?? -1;

interface Dealing {
  readonly item: string;
  /** What comes to lie in its slot. The server would take that as gladly. */
  readonly other: string;
  open(page: RigPage): unknown;
  /** Before the last of them the two change places. */
  readonly presses: readonly (string | RegExp)[];
}

// biome-ignore format: a request a line
const dealings: Readonly<Record<string, Dealing>> = {
  shop:    { item: "m_bar1", other: "m_ore1", open: keeper("ShopGui"), presses: ["m_bar1", "Sell"] },
  bank:    { item: "k_gld1", other: "k_gld2", open: keeper("BankGui"), presses: ["k_gld1", "Sell"] },
  storage: { item: "m_bar1", other: "m_ore1", open: keeper("StorageGui"), presses: ["m_bar1"] },
  forge:   { item: "w_bsn2", other: "w_bsn1", open: keeper("CompoundGui"), presses: ["Forge Slots", "s_rnw1", "w_bsn2", "Item Forging"] },
  guild:   { item: "m_ore1", other: "m_bar1", open: keeper("GuildGui"), presses: ["Shop", /^Donate Items/, "Copper Ore", /^Donate$/, /^OK/] },
  auction: { item: "m_bar1", other: "m_ore1", open: ({ hook }) => hook.hud.onQuick?.("auction"), presses: ["m_bar1", "Put Up for Auction", /^Put Up for Auction/] },
  stall:   { item: "m_bar1", other: "m_ore1", open: ({ hook }) => hook.hud.onQuick?.("mall"), presses: [/^My Stall/, "m_bar1", /^Open Stall/] },
  market:  { item: "m_bar1", other: "m_ore1", open: (page) => page.hook.client.flow.openWindow("shopMarket", "market", { sell: slotOf(page, "m_bar1") }), presses: [".ecsell.on .ecbtn", /^List .Pay/] },
  letter:  { item: "m_bar1", other: "m_ore1", open: (page) => page.hook.client.flow.openWindow("mailWriter", slotOf(page, "m_bar1")), presses: [/^Send Mail/] },
};

test("what is pressed while a stack changes its place takes what was shown, or nothing", async () => {
  const party = await startParty({ guildHours: 0 });
  const [page] = await party.enterTown(["plain"]);
  const { game, session } = page.hook;
  const pieces = (): Map<string, number> => {
    const count = new Map<string, number>();
    for (const { code, qty } of game.bag) count.set(code, (count.get(code) ?? 0) + qty);
    return count;
  };
  party.server.command("set plain gil 90000");
  for (const gift of ["m_oil1 9", "s_emp1 1"]) party.server.command(`give plain ${gift}`);
  await party.finish(session.createGuild("Sorters", 101));
  delayNews(page, 300);
  for (const [name, { item, other, open, presses }] of Object.entries(dealings)) {
    for (const gift of [`${item} 1`, `${other} 9`]) party.server.command(`give plain ${gift}`);
    await party.pass(0.5);
    open(page);
    await party.pass(4);
    for (const field of page.all<HTMLInputElement>(".mwwords input")) page.fill(field, "Hob");
    for (const press of presses.slice(0, -1)) {
      page.click(control(page, press));
      await party.pass(0.5);
    }
    const last = control(page, presses.at(-1) ?? "");
    const before = pieces();
    party.server.command("lag 300");
    session.moveItem(slotOf(page, other), slotOf(page, item));
    page.click(last);
    await party.pass(3);
    party.server.command("lag 0");
    const wares = await party.finish(session.mallLook(session.uid));
    const after = pieces();
    const gone = [...before].filter(([code, qty]) => (after.get(code) ?? 0) < qty).map(([code]) => code);
    for (const code of [...gone, ...wares.map((ware) => ware.code)])
      expect([name, code]).toEqual([name, item]);
    page.inside.GameWindow.closeCurrent();
    await party.until("the farewell", () => !page.hook.client.flow.isTalkBusy());
  }
});

test("what comes out of the storage box leaves a stack alone that has just been dragged to the first free slot", async () => {
  const party = await startParty();
  const [page] = await party.enterTown(["plain"]);
  const { game, session } = page.hook;
  for (const gift of ["m_bar1 1", "m_ore1 9"]) party.server.command(`give plain ${gift}`);
  await party.pass(0.5);
  dealings["storage"].open(page);
  await party.pass(4);
  page.click(control(page, "m_bar1"));
  await party.pass(1);
  expect(slotOf(page, "m_bar1")).toBe(-1);
  delayNews(page, 300);
  party.server.command("lag 300");
  const free = Array.from({ length: 30 }, (_, slot) => slot).find(
    (slot) => !game.bag.some((entry) => entry.slot === slot),
  );
  session.moveItem(slotOf(page, "m_ore1"), free ?? -1);
  page.click(control(page, "m_bar1"));
  await party.pass(4);
  expect([slotOf(page, "m_ore1"), slotOf(page, "m_bar1") >= 0]).toEqual([free, true]);
});
