// The guild's bosses: officers call one with the guild's money, and every member may join its room.
import { groupDigits } from "../../../../core/numbers";
import { refusalTexts, translate } from "../../../../core/text";
import {
  type BossRoom,
  bossTerms,
  type GuildBoss,
  type GuildLevelState,
} from "../../../../game/rules/guild/guild-level";
import { GuildRank } from "../../../../game/rules/guild/guild-ranks";
import { missionName } from "../../../../game/rules/mission-table";
import { subs } from "../../../../net/codes";
import { messageOf } from "../../../../net/error-text";
import type { GuildRecord } from "../../../../net/session/session-social";
import { windowRefusals } from "../../../../net/window-refusals";
import { guiSound } from "../../../kit/gui-sound";
import { moved, type Place, placedText } from "../../shared/placing";
import { itemIcon } from "../kit/cells";
import { checkbox, listRow, switchButton, textButton } from "../kit/controls";
import type { Layer } from "../kit/npc-window";
import { guildPlaces as at, guildRows } from "./geometry";
import type { GuildWindow } from "./guild-window";
import { rowPlace, rowWords } from "./rows";
import { needsLevel } from "./shop-rows";

const shownRooms = 2;

const errorText = refusalTexts(windowRefusals.guildBoss, {
  rank: "เรียกได้เฉพาะหัวหน้า รองหัวหน้า และเจ้าหน้าที่",
  level: "กิลด์เลเวลยังไม่ถึง",
  unknown: "ระดับนี้ไม่มี Hard",
  noCalls: "สัปดาห์นี้เรียกบอสระดับนี้ครบแล้ว",
  noMoney: "เงินกิลด์ไม่พอ",
  notNow: "เรียกได้เฉพาะช่วงเวลาบอสกิลด์",
});

function nameOf({ missions }: GuildWindow, code: number): string {
  const mission = missions.get(code);
  // A Thai name may have the board's English one behind it, which nobody needs here: the call opens the room.
  return mission ? missionName(mission).replace(` (${mission.name_en})`, "") : `M${code}`;
}

const mayCall = ({ myRank }: GuildWindow): boolean => myRank <= GuildRank.officer;
const mustWait = ({ bossHour, bossHourOnly }: GuildLevelState): boolean => bossHourOnly && !bossHour;
const hardMark = (hard: boolean): string => (hard ? " Hard" : "");

export function bosses(window: GuildWindow, layer: Layer, state: GuildLevelState, guild: GuildRecord): void {
  const [x, y, w, h] = at.head;
  const hasHard = state.boss.some(({ hardLv }) => hardLv > 0);
  const hard = hasHard && window.hard;
  layer.push(placedText(translate("Guild Boss · บอสกิลด์"), [x, y, w - 110, h], "ng-line left bold"));
  if (hasHard) {
    const title = translate("บอสระดับ Hard");
    const toggle = (): void => {
      window.hard = !hard;
      window.render();
    };
    const label = switchButton([x + w - 72, y + 2, 72, h - 4], "Hard", hard, () => {
      guiSound("toggle");
      toggle();
    });
    label.title = title;
    layer.push(...checkbox([x + w - 102, y + 9], hard, toggle, title), label);
  }
  state.boss.slice(0, guildRows).forEach((boss, row) => {
    layer.push(...bossRow(window, state, guild, { boss, hard }, rowPlace(row)));
  });
  layer.push(placedText(footer(window, state, guild), at.foot, "ng-line wrap tiny"));
  state.bossRooms.slice(0, shownRooms).forEach((room, i) => {
    const words = { ...room, hard: hardMark(room.hard), mission: nameOf(window, room.m) };
    const label = translate("เข้าร่วม: ระดับ {tier}{hard} · {mission} · {host} ({n} คน)", words);
    layer.push(textButton(moved(at.room, 0, 35 * i), label, () => void joinBoss(window, room)));
  });
}

interface Call {
  readonly boss: GuildBoss;
  readonly hard: boolean;
}

function weekText({ used, attempts, claimed, done }: GuildBoss, gp: number, gxp: number): string {
  return [
    translate("เรียก {used}/{attempts}", { used, attempts }),
    claimed ? translate("รับรางวัลแล้ว") : `+${gp} GP`,
    done ? translate("กิลด์ได้ GXP แล้ว") : translate("กิลด์ +{gxp} GXP", { gxp }),
  ].join(" · ");
}

function bossRow(window: GuildWindow, state: GuildLevelState, guild: GuildRecord, call: Call, place: Place) {
  const { boss, hard } = call;
  const { tier } = boss;
  const { exists, level, fee, gp, gxp, items } = bossTerms(state, boss, hard);
  const locked = state.lv < level;
  const warn = !exists || locked || boss.used >= boss.attempts || mustWait(state);
  const s = state.sItems ? translate(", ไอเทม S") : "";
  const pay = { tier, hard: hardMark(hard), gp, item: window.name(boss.c), n: items, s, gxp };
  const tip =
    translate("ระดับ {tier}{hard}: +{gp} GP, {item} x{n}{s} ต่อคน (ครั้งแรกของสัปดาห์), กิลด์ +{gxp} GXP", pay) +
    (hard ? translate(" · มอนสเตอร์ HP {hp}% ATK {atk}%", { hp: state.hardHp, atk: state.hardAtk }) : "");
  const callable = mayCall(window) && !warn && guild.money >= fee;
  return [
    listRow(place, callable ? () => void callBoss(window, call, fee) : null, tip),
    itemIcon(boss.c, [place[0] - 3, place[1] - 5]),
    ...rowWords(place, {
      name: `${translate("ระดับ {tier}", { tier })}${hardMark(hard)} · ${nameOf(window, boss.m)}`,
      sub: !exists ? translate("ระดับนี้ไม่มี Hard") : locked ? needsLevel(level) : weekText(boss, gp, gxp),
      warn,
      price: exists ? `${groupDigits(fee)} g` : "-",
    }),
  ];
}

function footer(window: GuildWindow, state: GuildLevelState, { money }: GuildRecord): string {
  return [
    state.bossHour && translate("เวลาบอสกิลด์! GP x{x}", { x: state.gpPct / 100 }),
    mustWait(state) && translate("เรียกได้เฉพาะช่วงเวลาบอสกิลด์"),
    mayCall(window)
      ? translate("เงินกิลด์ {money} g · ทีม {min} คนขึ้นไป", { money: groupDigits(money), min: state.bossMin })
      : translate("เรียกได้เฉพาะหัวหน้า รองหัวหน้า เจ้าหน้าที่ (เข้าห้องได้ทุกคน)"),
  ]
    .filter(Boolean)
    .join(" · ");
}

async function callBoss(window: GuildWindow, { boss, hard }: Call, fee: number): Promise<void> {
  const words = {
    tier: boss.tier,
    hard: hard ? " (Hard)" : "",
    mission: nameOf(window, boss.m),
    fee: groupDigits(fee),
  };
  if (!(await window.confirm(translate("เรียกบอสกิลด์ระดับ {tier}{hard} ({mission}) ด้วยเงินกิลด์ {fee} g?", words))))
    return;
  await window.act(async () => {
    const { ok, why, room } = await window.ctx.session.guildLevel(
      subs.guildLevel.callBoss,
      boss.tier,
      Number(hard),
    );
    if (ok && room) return enterRoom(window, room, boss.m, false);
    window.notice(errorText(why, "เรียกบอสไม่ได้"));
    await window.load();
  });
}

async function joinBoss(window: GuildWindow, { room, m }: BossRoom): Promise<void> {
  guiSound("click");
  await window.act(() => enterRoom(window, room, m, true));
}

/** A room that is paid for stays in the list when the way into it fails. */
async function enterRoom(window: GuildWindow, room: number, mission: number, join: boolean): Promise<void> {
  try {
    await window.options.ctx.openRoom(room, mission, join);
  } catch (error) {
    window.notice(messageOf(error) || translate("เข้าร่วมไม่ได้"));
    await window.load();
  }
}
