// Friends, blocking and guild invitations, as the player menu and the target bar offer them.
import { translate } from "../../../core/text";
import { blockErrorText, setBlocked } from "../../../net/lists/block-list";
import { guildErrorText } from "../../../ui/windows/social/guild-errors";
import type { RemotePlayer } from "../../../world/remotes/remote-player";
import { GuildRank, guildNameOfTag } from "../../rules/guild/guild-ranks";
import { refreshCharacterViews } from "../character/character-views";
import type { Client } from "../client";

export function isFriend({ game }: Client, name: string): boolean {
  const wanted = name.toLowerCase();
  return game.friends.some((friend) => friend.name.toLowerCase() === wanted);
}

/** The session hands every list that it reads to the game record. Never fails. */
export async function reloadFriends(client: Client): Promise<void> {
  await client.session.friends().catch(() => {});
  refreshCharacterViews(client);
}

export async function befriend(client: Client, name: string): Promise<void> {
  const already = translate("{name} เป็นเพื่อนอยู่แล้ว", { name });
  if (isFriend(client, name)) await reloadFriends(client);
  if (isFriend(client, name)) return client.hud.gameMessage(already);
  const reply = await client.session.addFriendWhy(name).catch(() => null);
  if (!reply) return;
  const outcome = translate(reply.why === "none" ? "ไม่พบผู้เล่นชื่อ {name}" : "เพิ่ม {name} เป็นเพื่อนแล้ว", { name });
  client.chat?.system(reply.why === "friend" ? already : outcome);
  refreshCharacterViews(client);
}

export async function setBlock(client: Client, name: string, on: boolean): Promise<void> {
  const result = await setBlocked(client.session, name, on).catch(() => Number.NaN);
  const done = translate(
    on ? "บล็อก {name} แล้ว: จะไม่เห็นข้อความ คำขอเป็นเพื่อน คำขอเทรด และคำเชิญกิลด์จากผู้เล่นนี้" : "เลิกบล็อก {name} แล้ว",
    { name },
  );
  client.chat?.system(result === 1 ? done : blockErrorText(result, "บล็อกไม่สำเร็จ"));
}

/** Why the player can't invite that one into his guild; null when he may. */
export function guildInviteBlock({ game, session }: Client, { guildTag }: RemotePlayer): string | null {
  const own = game.guild ? game.guild.members.find(({ id }) => id === session.uid) : undefined;
  if (own && own.rank > GuildRank.subLeader) return translate("เชิญได้เฉพาะหัวหน้าและรองหัวหน้า");
  return guildNameOfTag(guildTag) ? translate("มีกิลด์อยู่แล้ว") : null;
}

export function inviteToGuild(client: Client, name: string): void {
  const sent = translate("ส่งคำเชิญเข้ากิลด์ถึง {name} แล้ว", { name });
  client.session.inviteGuild(name).then(
    (result) => client.chat?.system(result === 1 ? sent : guildErrorText(result)),
    () => {},
  );
}
