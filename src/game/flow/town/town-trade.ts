// The trade of a town's player with another. Its window comes with the town, since the server's events don't wait.
import type { Scope } from "../../../core/scope";
import { translate } from "../../../core/text";
import { events, keys, subs } from "../../../net/codes";
import { numberIn } from "../../../net/replies";
import type { WireParams } from "../../../net/wire";
import { type TradeMode, TradeWindow } from "../../../ui/windows/trade/trade-window";
import type { RemotePlayer } from "../../../world/remotes/remote-player";
import { audioPlayer } from "../../../world/sound/audio";
import { characterViews } from "../character/character-views";
import type { Client, TownRecord } from "../client";
import { hearPayloads, ring } from "./town-notices";

export const tradingText = translate("กำลังแลกเปลี่ยนอยู่");

export class TownTrade {
  private window: TradeWindow | null = null;

  constructor(
    private readonly client: Client,
    private readonly town: TownRecord,
    private readonly scope: Scope,
  ) {
    const hear = hearPayloads(client, scope);
    hear(events.tradeAsked, (payload) => {
      const partner = this.partnerIn(payload);
      if (!partner) return;
      this.show(partner, "asked");
      ring();
    });
    hear(events.tradeOpened, (payload) => {
      const partner = this.partnerIn(payload);
      if (partner && this.running?.partner.actor === partner.actor) this.running.open();
      else if (partner) this.show(partner, "open");
    });
    hear(events.tradeOffer, (payload) => this.running?.update(payload));
    hear(events.tradeCancelled, () => this.finish(translate("การแลกเปลี่ยนถูกยกเลิก")));
    hear(events.tradeDone, () => {
      this.finish(translate("แลกเปลี่ยนสำเร็จ!"));
      audioPlayer.play("coin");
    });
    // The bag may change while the player menu lies over the trade.
    scope.add(characterViews.add(() => this.running?.render()));
  }

  get running(): TradeWindow | null {
    return this.window?.closed ? null : this.window;
  }

  async ask(remote: RemotePlayer): Promise<void> {
    const { client } = this;
    if (this.running) return client.hud.gameMessage(tradingText);
    const accepted = await client.session.trade(subs.trade.ask, remote.actor).catch(() => 0);
    // On a slow line the partner's answer may be here first.
    if (this.scope.disposed || this.running) return;
    if (accepted) this.show(remote, "ask");
    else client.chat?.system(translate("{name} ไม่ว่างแลกเปลี่ยนตอนนี้", { name: remote.name }));
  }

  private partnerIn(payload: WireParams): RemotePlayer | undefined {
    const asker = numberIn(payload, keys.trade.asker);
    const actor = asker === this.client.session.actor ? numberIn(payload, keys.trade.asked) : asker;
    return this.town.remotes.byActor.get(actor ?? 0);
  }

  private show({ actor, name }: RemotePlayer, mode: TradeMode): void {
    const { client } = this;
    const { session, game } = client;
    const onDone = (text: string): void => client.chat?.system(text);
    this.window = new TradeWindow({
      session,
      items: game.data?.items ?? {},
      game,
      partner: { actor, name },
      mode,
      onDone,
    });
  }

  /** A window that the player has closed at the last moment still tells how the trade ended. */
  private finish(text: string): void {
    this.window?.finish(text);
    this.window = null;
  }
}
