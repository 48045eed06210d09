// Using items in a town: what the rule is told about the place, and how its plan is carried out there.

import { Vector3 } from "three";
import { sendItemAction } from "../../../combat/items/item-action";
import { itemExtras, playSpecialItem } from "../../../combat/items/play-special";
import type { ItemTarget, ItemUseDecision, ItemUseResult, ItemUseState } from "../../../combat/items/types";
import { decideItemUse, isRefusal, quietRefusal } from "../../../combat/items/use-rules";
import { consumableEffect } from "../../../combat/rules/consumables";
import { pageSeconds } from "../../../core/clock";
import { numberOr, numbersOr, ownValue } from "../../../core/read";
import { translate } from "../../../core/text";
import { keys } from "../../../net/codes";
import type { QuickItem } from "../../../ui/touch/types";
import { levelCap } from "../../rules/characters/levels";
import { characterSheet } from "../../rules/characters/sheet";
import { emptySlots } from "../../rules/items/bag-state";
import { itemIconUrl } from "../../rules/items/items";
import type { ItemRecord } from "../../rules/static-data";
import type { Client, TownRecord } from "../client";
import { townSkillContext } from "../town/town-effects";
import { mountCast } from "./riding";

// biome-ignore format: a list of words
const quickItemTypes: ReadonlySet<string> = new Set([
  "food", "desert", "drink", "potion", "drug", "salve", "boost", "firework", "bomb", "flag", "elixir", "tonic", "bucket",
]);

const timeLeft = ({ itemTimeouts }: TownRecord, kind: string): number =>
  Math.max(0, (itemTimeouts.get(kind) ?? 0) - pageSeconds());

/** In a town everybody is a friend. */
function itemTarget({ target }: TownRecord, me: number): ItemTarget | null {
  if (!target) return null;
  return target.actor === me ? { self: true } : { actor: target.actor, ally: true };
}

/** A list asks what could be used at all: then neither a cooldown nor being busy counts. */
const forList = { busy: false, timeLeft: () => 0 };
/** Only the place can keep him from using an item. */
const anybody = { ...forList, transformed: false, level: levelCap, rank: Number.POSITIVE_INFINITY };

function townItemState(
  client: Client,
  code: string,
  item: ItemRecord,
  asked: Partial<ItemUseState> = {},
): ItemUseDecision {
  const { game, session, flow } = client;
  const { town } = client.state;
  const { ch } = game;
  if (!town || !ch) return quietRefusal;
  return decideItemUse(code, item, {
    place: "town",
    gameCode: town.id,
    y: town.player.pos.y,
    busy: flow.isTalkBusy() || mountCast,
    race: ch.race,
    has: (skill) => ch.skills.includes(skill),
    level: ch.level,
    rank: numberOr(session.login?.get(keys.money.rank)),
    canUseItem: true,
    specialForm: false,
    transformed: town.ride.root !== null,
    keys: numbersOr(session.login?.get(keys.money.storageKeys))[1] ?? 0,
    emptySlots: emptySlots(game.bagState, game.bag),
    timeLeft: (kind) => timeLeft(town, kind),
    target: itemTarget(town, session.actor),
    sp: 0,
    maxHp: 1,
    maxMp: 1,
    ...asked,
  });
}

/** Empty when it could be used in this place and form. */
function townRefusal(client: Client, code: string, item: ItemRecord, asked = forList): string {
  const decision = townItemState(client, code, item, asked);
  return isRefusal(decision) && decision.notice ? decision.refuse : "";
}

export function useItemInTown(client: Client, code: string, item: ItemRecord): ItemUseResult {
  const { session, hud } = client;
  const { town } = client.state;
  if (!town) return { refuse: quietRefusal };
  const plan = townItemState(client, code, item);
  if (isRefusal(plan)) {
    if (!plan.notice) hud.gameMessage(plan.refuse);
    return { refuse: plan };
  }
  const { here, keep, ride, useItem, onTarget } = plan;
  const fx = onTarget?.fx ?? plan.fx;
  town.itemTimeouts.set(plan.kind, pageSeconds() + plan.cooldown);
  if (useItem) {
    useSpecialItem(client, town, useItem);
    return { ok: true, sound: false };
  }
  if (fx) town.itemFx.play(onTarget?.actor ?? session.actor, fx);
  return { ok: true, here, keep, ride: ride ?? null, sound: !fx };
}

/** Throws it, lights it or lets it fly, and tells the others. */
function useSpecialItem(client: Client, town: TownRecord, id: number): void {
  const { session, game } = client;
  const { ch, data } = game;
  if (!ch || !data) return;
  const { pos, yaw } = town.player;
  const ahead = new Vector3(Math.sin(yaw), 0, Math.cos(yaw));
  const extra = itemExtras(id, characterSheet(ch, session.stats, data.items, game.bag).stats);
  const user = { me: true, actor: session.actor, ally: true };
  playSpecialItem(townSkillContext(client, town, user), id, pos, ahead, true, extra);
  sendItemAction(session, id, pos, ahead, extra);
}

/** Not ok for an item that can't be used in this place or form at all. Null for one that isn't used up by a touch. */
function checkQuickItem(
  client: Client,
  code: string,
): { item: ItemRecord; ok: boolean; left: number } | null {
  const { town, mission } = client.state;
  const item = client.game.data && ownValue(client.game.data.items, code);
  if (!item || !quickItemTypes.has(item.cType ?? "") || !consumableEffect(code, item)) return null;
  if (mission || !town) return { item, ...(mission?.itemCheck(code, item) ?? { ok: false, left: 0 }) };
  return { item, ok: !townRefusal(client, code, item), left: timeLeft(town, item.cType ?? "") };
}

/** What the bag holds that can be used in this place, for a list to touch. */
export const quickItems = (client: Client): QuickItem[] =>
  client.game.bag.flatMap(({ code, slot, qty }) => {
    const { item, ok, left } = checkQuickItem(client, code) ?? {};
    return item && ok
      ? { key: slot, name: item.name || code, icon: itemIconUrl(code), count: qty, left: left ?? 0 }
      : [];
  });

/** Why the list leaves it out; empty for whatever can be used. */
export function whyUnusable(client: Client, code: string): string {
  const { item, ok = true } = checkQuickItem(client, code) ?? {};
  if (!item || ok) return "";
  if (client.state.mission) return translate("ตอนนี้ใช้ไม่ได้");
  return townRefusal(client, code, item, anybody)
    ? translate("ใช้ในเมืองไม่ได้")
    : townRefusal(client, code, item);
}
