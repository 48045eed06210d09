// The guild's members, and what the leader can do with each.
import { groupDigits } from "../../../../core/numbers";
import { translate } from "../../../../core/text";
import { GuildRank, guildRankLabels } from "../../../../game/rules/guild/guild-ranks";
import { subs } from "../../../../net/codes";
import type { GuildMember, GuildRecord } from "../../../../net/session/session-social";
import { guiSound } from "../../../kit/gui-sound";
import { type Place, placedText } from "../../shared/placing";
import { listRow, pictureButton, textButton } from "../kit/controls";
import type { Layer } from "../kit/npc-window";
import { guildPlaces as at, guildRows, memberMenu } from "./geometry";
import type { GuildWindow } from "./guild-window";
import { rowPlace } from "./rows";

export function members(window: GuildWindow, layer: Layer, guild: GuildRecord): void {
  const week = window.lv?.week;
  const weekly = window.weekly && Boolean(week);
  const given = ({ id }: GuildMember): number => week?.get(String(id)) ?? 0;
  if (week) weeklySwitch(window, layer);
  const list = weekly ? [...guild.members].sort((a, b) => given(b) - given(a)) : guild.members;
  const { shown, pages } = window.pageOf(list, guildRows);
  const manages = window.myRank === GuildRank.leader && !weekly;
  shown.forEach((member, row) => {
    const place = rowPlace(row);
    const [x, y] = place;
    const standing = weekly ? `${groupDigits(given(member))} GXP` : (guildRankLabels[member.rank] ?? "");
    layer.push(
      listRow(place, null, member.name),
      placedText(member.name, [x + 12, y, 150, 54], "ng-line left small bold"),
      placedText(standing, [x + 162, y, weekly ? 230 : 94, 54], "ng-line right small"),
    );
    if (!manages || member.id === window.ctx.session.uid) return;
    const toggle = (): void => {
      guiSound("click");
      window.pick = window.pick === member.id ? null : member.id;
      window.render();
    };
    layer.push(
      pictureButton([x + 262, y + 7, 140, 40], "guildwindow/button_manage", toggle, translate("จัดการสมาชิก")),
    );
    if (window.pick === member.id) menu(window, layer, member, [x + 272, y + 48]);
  });
  window.pageButtons(layer, pages);
}

function weeklySwitch(window: GuildWindow, layer: Layer): void {
  const { weekly } = window;
  const [x, y, , h] = at.head;
  const toggle = (): void => {
    guiSound("toggle");
    window.update({ weekly: !weekly, pick: null, page: 0 });
  };
  const [label, hint] = weekly
    ? [translate("บริจาค/สัปดาห์"), translate("คลิก: ตำแหน่ง")]
    : ["Rank", translate("คลิก: บริจาค/สัปดาห์")];
  layer.push(
    placedText(hint, [x, y, 240, h], "ng-line right tiny faint"),
    textButton([x + 250, y + 2, 156, h - 4], label, toggle, translate("คลิกเพื่อสลับ ตำแหน่ง / บริจาค (สัปดาห์)")),
  );
}

const titles = {
  promote: translate("เลื่อนขั้น"),
  demote: translate("ลดขั้น"),
  kick: translate("ให้ออกจากกิลด์"),
  leader: translate("มอบตำแหน่งหัวหน้ากิลด์ให้คนนี้"),
};

function menu(window: GuildWindow, layer: Layer, member: GuildMember, [x, y]: Place): void {
  const { entries, width, height, rim } = memberMenu;
  const size = [width + 2 * rim, entries.length * height + 2 * rim] as const;
  layer.push(placedText("", [x - rim, y - rim, ...size], "ng-plate ng-told"));
  const deeds = {
    promote: () => rankOf(window, member, true),
    demote: () => rankOf(window, member, false),
    kick: () => kick(window, member),
    leader: () => lead(window, member),
  };
  entries.forEach((entry, i) => {
    const place = [x, y + i * height, width, height] as const;
    const button = pictureButton(
      place,
      `guildwindow/menu_${entry}`,
      () => void deeds[entry](),
      titles[entry],
    );
    button.classList.add("menu");
    layer.push(button);
  });
}

/** Nobody is promoted to leader: that place is handed over. */
async function rankOf(window: GuildWindow, { id, name, rank }: GuildMember, up: boolean): Promise<void> {
  if (up && rank <= GuildRank.subLeader) return window.notice(translate("เลื่อนขั้นไม่ได้"));
  if (!up && rank >= GuildRank.member) return window.notice(translate("ลดขั้นไม่ได้"));
  const done = translate("{name} เป็น {rank} แล้ว", {
    name,
    rank: guildRankLabels[rank + (up ? -1 : 1)] ?? "",
  });
  await window.run(() => window.ctx.session.guildRank(id, up), done);
}

async function kick(window: GuildWindow, { id, name }: GuildMember): Promise<void> {
  if (await window.confirm(translate("ให้ {name} ออกจากกิลด์?", { name }), true))
    await window.run(() => window.ctx.session.kickGuild(id), translate("{name} ออกจากกิลด์แล้ว", { name }));
}

async function lead(window: GuildWindow, { id, name }: GuildMember): Promise<void> {
  if (await window.confirm(translate("โอนหัวหน้ากิลด์ให้ {name}? คุณจะเป็นรองหัวหน้า", { name }), true))
    await window.level([subs.guildLevel.handOver, id], translate("{name} เป็นหัวหน้ากิลด์แล้ว", { name }));
}
