// What other players ask of a town's player: he has been made a friend, or is invited into a guild.
import type { Scope } from "../../../core/scope";
import { translate } from "../../../core/text";
import { events, keys } from "../../../net/codes";
import { numberIn, payloadOf, textIn } from "../../../net/replies";
import type { WireParams } from "../../../net/wire";
import { showAskBar } from "../../../ui/kit/ask-bar";
import { audioPlayer } from "../../../world/sound/audio";
import { guildErrorText } from "../../rules/guild/guild-ranks";
import { sidePanel } from "../character/side-panel";
import type { Client } from "../client";
import { reloadFriends } from "../social/other-players";

const Invitation = { friend: 2, guild: 3 } as const;

/** Gives the way to hear events until the scope ends. */
export const hearPayloads =
  ({ session }: Client, scope: Scope) =>
  (code: number, fn: (payload: WireParams) => void): void =>
    void scope.add(session.on(code, (event) => fn(payloadOf(event) ?? new Map())));

/** Somebody wants the player's attention. */
export function ring(): void {
  audioPlayer.play("ring");
  audioPlayer.play("beep");
}

async function joinGuild(client: Client, gid: number, guild: string): Promise<void> {
  const result = await client.session.joinGuild(gid).catch(() => 0);
  client.chat?.system(result === 1 ? translate("เข้าร่วมกิลด์ {guild} แล้ว", { guild }) : guildErrorText(result));
  await sidePanel.window?.loadGuild();
}

export function hearInvitations(client: Client, scope: Scope): void {
  hearPayloads(client, scope)(events.invitation, (payload) => {
    const { what, friend, from, guild: guildKey, gid } = keys.invitation;
    const text = (key: number): string => textIn(payload, key) ?? "";
    if (payload.get(what) === Invitation.friend) {
      client.chat?.system(translate("{name} เพิ่มคุณเป็นเพื่อนแล้ว", { name: text(friend) }));
      void reloadFriends(client);
    } else if (payload.get(what) === Invitation.guild) {
      const guild = text(guildKey);
      const join = (): void => void joinGuild(client, numberIn(payload, gid) ?? 0, guild);
      ring();
      showAskBar(
        translate("{who} ชวนคุณเข้ากิลด์ {guild}", { who: text(from), guild }),
        translate("เข้าร่วม"),
        join,
      );
    }
  });
}
