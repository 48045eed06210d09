// The guild's shop tab: one of its three lists, to choose from.
import { groupDigits } from "../../../../core/numbers";
import { translate } from "../../../../core/text";
import type { GuildLevelState } from "../../../../game/rules/guild/guild-level";
import type { GuildRecord } from "../../../../net/session/session-social";
import { guiSound } from "../../../kit/gui-sound";
import { moved, placedText } from "../../shared/placing";
import { listRow, switchButton } from "../kit/controls";
import type { Layer } from "../kit/npc-window";
import { guildPlaces as at, guildRows } from "./geometry";
import type { GuildWindow } from "./guild-window";
import { rowPlace, rowWords } from "./rows";
import { rowPicture, shopRows } from "./shop-rows";

const views = [
  ["money", "ไอเทมกิลด์"],
  ["gp", "ร้านค้า GP"],
  ["give", "บริจาคไอเทม"],
] as const;

export type ShopView = (typeof views)[number][0];

function footer(view: ShopView, { gp, shopIn, today }: GuildLevelState, { money }: GuildRecord): string {
  if (view === "money")
    return translate("เงินกิลด์ {money} g · ซื้อได้เฉพาะหัวหน้าและรองหัวหน้า", { money: groupDigits(money) });
  if (view === "give")
    return translate("บริจาคไอเทมวันนี้ {done}/{cap} GXP", { done: today.item, cap: today.itemCap });
  const wait = shopIn > 0 ? translate("  ·  ซื้อได้ในอีก {h} ชม.", { h: Math.ceil(shopIn / 3600) }) : "";
  return translate("GP ของฉัน: {gp}", { gp: groupDigits(gp) }) + wait;
}

export function shop(window: GuildWindow, layer: Layer, state: GuildLevelState, guild: GuildRecord): void {
  const [x, y, , h] = at.head;
  views.forEach(([view, label], i) => {
    const choose = (): void => {
      guiSound("toggle");
      window.update({ view, sel: null, lots: 1, page: 0 });
    };
    layer.push(
      switchButton([x + 137 * i, y + 2, 132, h - 4], translate(label), view === window.view, choose),
    );
  });
  const { shown, pages } = window.pageOf(shopRows(window, state), guildRows);
  if (shown.length === 0) {
    const nothingToGive = "ไม่มีไอเทมที่กิลด์รับในกระเป๋า (ไอเทมที่ล็อกหรือผูกบัญชีบริจาคไม่ได้)";
    layer.push(
      placedText(
        translate(window.view === "give" ? nothingToGive : "ยังไม่มีรายการ"),
        at.empty,
        "ng-line wrap small",
      ),
    );
  }
  shown.forEach((row, i) => {
    const place = rowPlace(i);
    const choose = (): void => {
      guiSound("click");
      window.sel = row.key;
      window.lots = 1;
      window.showPane(0);
      window.render();
    };
    layer.push(
      listRow(place, choose, row.name, row.key === window.sel),
      ...rowPicture(window, row, moved(place, -3, -5)),
      ...rowWords(place, row),
    );
  });
  layer.push(placedText(footer(window.view, state, guild), at.foot, "ng-line wrap small"));
  window.pageButtons(layer, pages);
}
