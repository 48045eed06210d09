// The dialogs about another player of the place, and the rankings.
import { translate } from "../../../core/text";
import { isBlocked } from "../../../net/lists/block-list";
import { InspectWindow } from "../../../ui/windows/social/inspect-window";
import { RankingsWindow } from "../../../ui/windows/social/rankings-window";
import { ReportWindow } from "../../../ui/windows/social/report-window";
import type { RemotePlayer } from "../../../world/remotes/remote-player";
import type { Client } from "../client";
import { currentEntry } from "../place-entry";
import { setBlock } from "../social/other-players";

const remoteOf = ({ state }: Client, actor: number): RemotePlayer | undefined =>
  (state.mission ?? state.town)?.remotes.byActor.get(actor);

export async function inspectPlayer(client: Client, actor: number): Promise<void> {
  const { session, hud, game } = client;
  const [remote, entry] = [remoteOf(client, actor), currentEntry()];
  if (!remote) return;
  const record = await session.inspect(actor).catch(() => null);
  if (!entry || entry.stale) return;
  if (!record)
    return client.chat?.system(translate("ดูข้อมูล {name} ไม่ได้ (ไม่อยู่ในพื้นที่นี้แล้ว)", { name: remote.name }));
  if ("flood" in record) return hud.gameMessage(translate("ดูอุปกรณ์บ่อยเกินไป รอสักครู่"));
  new InspectWindow(record, game.data?.items ?? {}).closeWith(entry.scope);
}

export async function reportPlayer(client: Client, actor: number): Promise<void> {
  const { session } = client;
  const [remote, entry] = [remoteOf(client, actor), currentEntry()];
  if (!remote) return;
  const { name } = remote;
  const record = await session.inspect(actor, { line: true }).catch(() => null);
  if (!entry || entry.stale) return;
  const known = record && "guild" in record ? record : null;
  new ReportWindow(
    { name, guild: known?.guild ?? "", level: known?.level || remote.level },
    (reasons, text) => session.report(actor, reasons, text),
    (text) => client.chat?.system(text),
    isBlocked(name) ? null : () => void setBlock(client, name, true),
  ).closeWith(entry.scope);
}

export const openRankings = ({ session, game }: Client) => new RankingsWindow({ session, me: game.ch?.name });
