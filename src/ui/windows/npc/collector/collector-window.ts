// The collector, who gives items, equipment and coins for materials.
import { ownValue } from "../../../../core/read";
import type { NpcWindowContext } from "../kit/context";
import { checkbox } from "../kit/controls";
import { tabRow } from "../kit/goods";
import type { Layer } from "../kit/npc-window";
import { usableOnlySetting } from "../kit/preferences";
import { collectorClose, collectorTabs, tradePlaces } from "./geometry";
import { MaterialTradeWindow } from "./material-trade";
import { tradeTabNames } from "./signs";

export class CollectorWindow extends MaterialTradeWindow {
  private tab = "item";

  constructor({ npc, ctx }: { npc: string; ctx: NpcWindowContext }) {
    super({
      title: npc,
      background: "collector/collectorwindow",
      skin: "collector",
      recipes: "collector",
      portrait: ["duck", 396, 512, 512],
      close: [...collectorClose, "shop/button_close_h"],
      ctx,
    });
    this.render();
  }

  private isUsable(code: string): boolean {
    if (this.tab === "equipment") return this.canEquip(code);
    return this.tab !== "coin" || Math.abs(this.item(code).lv ?? 0) <= this.rank;
  }

  protected draw(layer: Layer): void {
    const usableOnly = usableOnlySetting.get();
    this.drawMoney(layer);
    layer.push(
      ...tabRow(collectorTabs, tradeTabNames, this.tab, (tab) => {
        this.tab = tab;
        this.startOver();
      }),
      ...checkbox(tradePlaces.usableOnly, usableOnly, () => {
        usableOnlySetting.set(!usableOnly);
        this.startOver();
      }),
    );
    const products = ownValue(this.lists?.collector ?? {}, this.tab) ?? [];
    this.drawTradeRecipes(layer, usableOnly ? products.filter((code) => this.isUsable(code)) : products);
  }
}
