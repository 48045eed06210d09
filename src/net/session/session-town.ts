// The session's operations on towns, NPC shops and services, the bag, the storage box and worn gear.
import { mapOr } from "../../core/read";
import {
  gearSetCount,
  gearSetSize,
  parseBox,
  type StorageBox,
  splitCodes,
} from "../../game/rules/items/items";
import { actions, keys, ops, subs } from "../codes";
import { isDone, isSet, jsonIn, numberIn, pairsOf, retOf, textIn } from "../replies";
import { typed, type WireFields, type WireParams } from "../wire";
import type { EconReply } from "./session-base";
import { PlayerSession } from "./session-player";

export interface ChannelsReply {
  /** Channel and its players, in the town that was asked for. */
  readonly rows: (readonly [channel: number, players: number])[];
  readonly cap: number;
  /** The own channel, or -1. */
  readonly mine: number;
  readonly online: number;
  readonly missions: number | null;
  readonly towns: number | null;
  readonly town: number | null;
  /** Channel to its players over all towns. */
  readonly totals: Map<number, number>;
  /** The town has one channel only. */
  readonly single: boolean;
}

/** The two forms in which a reply carries the bag, as `bagFrom` reads them. */
interface BagFields {
  /** Item code to quantity, or null. */
  readonly table: ReadonlyMap<unknown, unknown> | null;
  /** A bag string, or null. */
  readonly blob: string | null;
}

export interface BagReply extends BagFields {
  readonly gil: number | null;
}

export interface ShopReply extends BagReply {
  /** Null when the server didn't say. */
  readonly ok: boolean | null;
  /** The refusal. */
  readonly why: string | number | null;
  readonly jil: number | null;
  readonly rp: number | null;
  /** The quantity carried out. */
  readonly done: number | null;
}

/** A price total: one of them is not 0. */
export interface ShopPrice {
  readonly gil?: number;
  readonly jil?: number;
  readonly rp?: number;
  /** The shop's rank. */
  readonly rank?: number;
}

export interface GearSets {
  readonly ret: number;
  /** Always four sets of six item codes, "" for an empty place. */
  readonly sets: string[][];
  /** From 0, or -1. */
  readonly active: number;
}

export interface BankReply {
  readonly result: number | null;
  readonly done: number | null;
  /** What a gold bar's price stands on now. */
  readonly unit: number | null;
  readonly gil: number | null;
}

export interface CompoundOrder {
  /** The crafting kind. */
  readonly type?: number;
  readonly recipe: string;
  /** What is paid for luck. */
  readonly luck?: number;
  readonly slot1?: number;
  readonly slot2?: number;
}

export interface CompoundReply extends BagReply {
  /** 1 made, 0 refused, else a failed attempt. */
  readonly result: number;
  /** The made item as one entry of a bag string. */
  readonly item: string | null;
  readonly why: string | number | null;
  readonly jil: number | null;
}

export interface IceReply {
  readonly ok: boolean;
  readonly item: string | null;
  readonly index: number;
  readonly line: string;
  readonly jil: number | null;
}

function bagFields(reply: WireParams): BagFields {
  const table = reply.get(keys.bag.table);
  return { table: table instanceof Map ? mapOr(table) : null, blob: textIn(reply, keys.bag.text) };
}

/** A refusal may be a word or a number. */
const wordIn = (reply: WireParams, key: number): string | number | null =>
  textIn(reply, key) ?? numberIn(reply, key);

const boxIn = (reply: WireParams): StorageBox => parseBox(textIn(reply, keys.bag.storage));

const shopReply = (reply: WireParams): ShopReply => ({
  ok: reply.has(keys.reply.ret) ? isDone(reply) : null,
  why: wordIn(reply, keys.reply.why),
  gil: numberIn(reply, keys.money.gil),
  jil: numberIn(reply, keys.money.jil),
  rp: numberIn(reply, keys.money.rp),
  done: numberIn(reply, keys.shop.done),
  ...bagFields(reply),
});

export class TownSession extends PlayerSession {
  /** How often this page has asked for things in the bag to change places, and how many of these it knows the end of. */
  private bagChanges = 0;
  private settledChanges = 0;

  // Towns and travel ----------------------------------------------------------------------------------------

  /** The channels of a town, -1 for the present one. */
  async channels(town = -1): Promise<ChannelsReply> {
    const reply = await this.request(ops.channels, { 21: town });
    const key = keys.channels;
    return {
      rows: pairsOf(jsonIn(reply, keys.reply.state)),
      cap: numberIn(reply, key.cap) || 120,
      mine: numberIn(reply, key.mine) ?? -1,
      online: numberIn(reply, key.online) ?? 0,
      missions: numberIn(reply, key.inMissions),
      towns: numberIn(reply, key.inTowns),
      town: numberIn(reply, key.inTown),
      totals: new Map(pairsOf(jsonIn(reply, key.totals))),
      single: numberIn(reply, key.oneChannel) === 1,
    };
  }

  /** Pays the fare to another town. */
  async transport(town: number, gil = 0): Promise<boolean> {
    return isDone(await this.request(ops.transport, { 5: town, [keys.money.gil]: gil }));
  }

  // NPC shops -----------------------------------------------------------------------------------------------

  async shopBuy(
    code: string,
    qty: number,
    { gil = 0, jil = 0, rp = 0, rank = 0 }: ShopPrice,
  ): Promise<ShopReply> {
    const { money } = keys;
    const fields = {
      21: code,
      22: typed.short(qty),
      [money.gil]: gil,
      [money.jil]: jil,
      [money.rp]: rp,
      [money.rank]: typed.short(rank),
    };
    return shopReply(await this.deal(ops.shopBuy, fields));
  }

  async sellSlot(code: string, slot: number, qty: number): Promise<ShopReply> {
    const fields = { 21: code, 22: typed.short(slot), 23: typed.short(qty) };
    return shopReply(await this.deal(ops.shopSell, fields));
  }

  async shopOp(code: number, a: string | number, b: number): Promise<ShopReply> {
    return shopReply(await this.deal(code, { 21: a, 22: typed.short(b) }));
  }

  buy(a: string | number, b: number): Promise<ShopReply> {
    return this.shopOp(ops.shopBuy, a, b);
  }

  sell(a: string | number, b: number): Promise<ShopReply> {
    return this.shopOp(ops.shopSell, a, b);
  }

  // Bag and storage -----------------------------------------------------------------------------------------

  async bag(timeout?: number): Promise<BagReply> {
    const before = this.bagChanges;
    const reply = await this.request(ops.bag, {}, timeout);
    this.settledChanges = Math.max(this.settledChanges, before);
    return { gil: numberIn(reply, keys.money.gil), ...bagFields(reply) };
  }

  /** The bag as it is after everything that this page has asked of it, also while the answer was on its way. */
  async settledBag(): Promise<BagReply> {
    const before = this.bagChanges;
    const reply = await this.bag();
    return before === this.bagChanges ? reply : this.settledBag();
  }

  /** False while things may lie elsewhere than the page shows them, since it has asked for that. */
  get isBagSettled(): boolean {
    return this.settledChanges === this.bagChanges;
  }

  /** These are never answered; the new bag comes as an event. */
  private sendBag(sub: number, ...values: number[]): void {
    this.bagChanges++;
    this.act(sub, Object.fromEntries(values.map((value, i) => [21 + i, typed.short(value)])));
  }

  moveItem(source: number, target: number): void {
    this.sendBag(actions.moveItem, target, source);
  }

  splitItem(source: number, count: number, freeSlot: number): void {
    this.sendBag(actions.splitItem, source, count, freeSlot);
  }

  throwAway(slot: number): void {
    this.sendBag(actions.throwAway, slot);
  }

  forgetRecipe(id: number): void {
    this.act(actions.forgetRecipe, { 21: typed.short(id) });
  }

  /** 1 sorts the bag, 2 the storage box. */
  bagTool(sub: number): Promise<EconReply> {
    this.bagChanges++;
    return this.econ(ops.bagTool, { 21: sub });
  }

  async storage(): Promise<StorageBox> {
    return boxIn(await this.request(ops.storage));
  }

  /** A number from 100 is a slot of the storage box (100 + slot), below it one of the bag. */
  async moveStorage(from: number, to: number): Promise<{ ok: boolean; box: StorageBox }> {
    this.bagChanges++;
    const reply = await this.request(ops.moveStorage, { 21: from, 22: to });
    return { ok: isDone(reply), box: boxIn(reply) };
  }

  /** Locks one bag slot, or all items of a code; without either only tells the locked codes. */
  async itemLock(
    code: string | null = null,
    on = true,
    slot = -1,
  ): Promise<{ ok: boolean; codes: string[] }> {
    const state = on ? 1 : 0;
    const fields: WireFields = slot >= 0 ? { 23: slot, 22: state } : code ? { 21: code, 22: state } : {};
    const reply = await this.request(ops.itemLock, fields);
    return { ok: isDone(reply), codes: splitCodes(textIn(reply, keys.reply.state)) };
  }

  // Worn gear and looks -------------------------------------------------------------------------------------

  /** Wears an equipment string and gives the server's, if it says one. The tag names a new piece's bag slot: "w:4". */
  async equip(equipment: string, tag = ""): Promise<string | null> {
    const { hero, wear } = keys;
    const fields = { [hero.equipment]: equipment, ...(tag && { [wear.tag]: tag }) };
    return textIn(await this.request(ops.wear, fields), hero.equipment);
  }

  /** Mounts, or dismounts with "". */
  async setMount(code: string): Promise<string> {
    const { mount } = keys.hero;
    return textIn(await this.request(ops.wear, { [mount]: code }), mount) ?? "";
  }

  /** Calls a pet, or sends it away with "". */
  async setPet(code: string, slot = -1): Promise<string> {
    const { hero, wear } = keys;
    const fields = { [hero.pet]: code, ...(slot >= 0 && { [wear.tag]: `p:${slot}` }) };
    return textIn(await this.request(ops.wear, fields), hero.pet) ?? "";
  }

  async setFashion(fashion: string): Promise<string> {
    const key = keys.hero.fashion;
    return textIn(await this.request(ops.fashion, { [key]: fashion }), key) ?? "";
  }

  async fashionShow(on: boolean): Promise<{ fashion: string; fashionShow: boolean }> {
    const { hero } = keys;
    const reply = await this.request(ops.fashion, { [hero.fashionShown]: on ? 1 : 0 });
    return {
      fashion: textIn(reply, hero.fashion) ?? "",
      fashionShow: !reply.has(hero.fashionShown) || isSet(reply, hero.fashionShown),
    };
  }

  /** Reads (0), saves one (1), makes one the active one (2) or replaces all of the four gear sets (3). */
  async gearSet(
    sub: number,
    index = -1,
    codes: readonly string[] | null = null,
    sets: readonly (readonly string[])[] | null = null,
  ): Promise<GearSets> {
    const reply = await this.request(ops.gearSets, {
      21: sub,
      22: index,
      ...(codes && { 23: codes.join() }),
      ...(sets && { [keys.reply.state]: sets.map((set) => set.join()).join("|") }),
    });
    const given = (textIn(reply, keys.reply.state) ?? "").split("|").map((set) => set.split(","));
    return {
      ret: retOf(reply),
      sets: Array.from({ length: gearSetCount }, (_, set) =>
        Array.from({ length: gearSetSize }, (_, place) => given[set]?.[place] ?? ""),
      ),
      active: numberIn(reply, keys.gearSets.active) ?? -1,
    };
  }

  // Bank, crafting and other services -----------------------------------------------------------------------

  /** 0 reads; 1 buys a gold bars of kind b; 2 sells a bars from bag slot b. */
  async bank(sub: number, a = 0, b = 0): Promise<BankReply> {
    const fields = { 21: sub, 23: a, 24: b };
    const reply = await (sub === subs.bank.read
      ? this.request(ops.bank, fields)
      : this.deal(ops.bank, fields));
    return {
      result: numberIn(reply, keys.reply.ret),
      done: numberIn(reply, keys.bank.done),
      unit: numberIn(reply, keys.bank.unit),
      gil: numberIn(reply, keys.money.gil),
    };
  }

  async compound({
    type = 1,
    recipe,
    luck = 0,
    slot1 = 0,
    slot2 = 0,
  }: CompoundOrder): Promise<CompoundReply> {
    const fields = { 21: type, 22: recipe, 23: luck, 24: slot1, 25: slot2 };
    const reply = await this.deal(ops.compound, fields);
    return {
      result: retOf(reply),
      item: textIn(reply, keys.crafting.item),
      why: wordIn(reply, keys.crafting.why),
      gil: numberIn(reply, keys.money.gil),
      jil: numberIn(reply, keys.money.jil),
      ...bagFields(reply),
    };
  }

  /** Makes an item of the collector's list. */
  async collect(code: string): Promise<boolean> {
    return numberIn(await this.deal(ops.collect, { 21: code }), keys.reply.ret) === 0;
  }

  async petUpgrade(code: string): Promise<boolean> {
    return numberIn(await this.deal(ops.petUpgrade, { 21: code }), keys.reply.ret) === 0;
  }

  /** What the pets have learnt, or null. */
  async petLevel(): Promise<unknown> {
    return jsonIn(await this.request(ops.petLevel), keys.reply.state);
  }

  async iceMixer(prize: number): Promise<IceReply> {
    const reply = await this.deal(ops.iceMixer, {
      21: typed.short(subs.iceMixer.mix),
      22: typed.short(1),
      23: typed.short(prize),
      24: "0",
    });
    return {
      ok: isDone(reply),
      item: textIn(reply, keys.iceMixer.item),
      index: numberIn(reply, keys.iceMixer.prize) ?? 0,
      line: textIn(reply, keys.iceMixer.line) ?? "",
      jil: numberIn(reply, keys.money.jil),
    };
  }

  async iceCrank(turns: number): Promise<void> {
    await this.request(ops.iceMixer, { 21: typed.short(subs.iceMixer.crank), 23: typed.short(turns) });
  }

  /** Pays for a skill. Gives the Gil left. */
  async skillGil(amount: number, reason: string): Promise<number | null> {
    const reply = await this.request(ops.skillGil, { 21: Math.trunc(amount), 22: reason });
    return numberIn(reply, keys.money.gil);
  }
}
