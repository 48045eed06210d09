// The left side of the guild window: the guild in figures, its announcement, and the box for giving Gil.
import { clamp, groupDigits } from "../../../../core/numbers";
import { translate } from "../../../../core/text";
import { GuildRank } from "../../../../game/rules/guild/guild-ranks";
import { subs } from "../../../../net/codes";
import type { GuildRecord } from "../../../../net/session/session-social";
import { moved, placedImage, placedText } from "../../shared/placing";
import { pictureButton, textButton } from "../kit/controls";
import { numberField, textField } from "../kit/fields";
import type { Layer } from "../kit/npc-window";
import { drawSpriteNumber } from "../kit/sprite-numbers";
import { guildPlaces as at, summaryStep } from "./geometry";
import type { GuildWindow } from "./guild-window";
import { emblem } from "./rows";
import { itemInfo } from "./shop-detail";

const gilStep = 100;

function figures({ lv }: GuildWindow, guild: GuildRecord): string[] {
  const { ach = [], items = [] } = lv ?? {};
  return [
    `${guild.members.length}/${lv?.cap ?? 50}`,
    String(lv?.total ?? (guild.total || "--")),
    groupDigits(guild.money),
    lv ? `${ach.filter(({ done }) => done).length}/${ach.length}` : "n/a",
    items.length > 0 ? `${items.filter(({ owned }) => owned).length}/${items.length}` : "n/a",
    "--",
  ];
}

export function summary(window: GuildWindow, layer: Layer): void {
  const { guild } = window;
  const values = guild ? figures(window, guild) : Array<string>(6).fill("--");
  layer.push(
    placedText(guild?.name ?? "No Guild", at.name, "ng-line left bold"),
    ...values.map((value, i) =>
      placedText(value, moved(at.value, 0, i * summaryStep), "ng-line right small bold"),
    ),
  );
  // Who has no guild is always on the page that this button leads to.
  if (!guild) layer.push(placedImage("guildwindow/button_register_h", at.leave));
  else
    layer.push(
      ...emblem(guild.icon, at.emblem),
      drawSpriteNumber(guild.lv, "s", ...at.level, 1, "left"),
      pictureButton(
        at.leave,
        "guildwindow/button_leave",
        () => void leave(window, guild),
        translate("ออกจากกิลด์"),
      ),
    );
}

async function leave(window: GuildWindow, { name }: GuildRecord): Promise<void> {
  const lines = [translate("ออกจากกิลด์ {name}?", { name })];
  if (window.myRank === GuildRank.leader)
    lines.push(translate("ตำแหน่งหัวหน้าจะตกเป็นของสมาชิกขั้นสูงสุดคนถัดไป (ถ้าไม่มีใครเหลือ กิลด์จะถูกยุบ)"));
  if (!(await window.confirm(lines.join("\n"), true))) return;
  await window.run(() => window.ctx.session.leaveGuild().then(() => true), translate("ออกจากกิลด์แล้ว"));
}

export function info(window: GuildWindow, layer: Layer, guild: GuildRecord): void {
  if (window.tab === "shop" && window.lv) itemInfo(window, layer, window.lv, guild);
  else announcement(window, layer, guild);
  gilBox(window, layer);
}

function announcement(window: GuildWindow, layer: Layer, { notice, lv }: GuildRecord): void {
  const { session } = window.ctx;
  const edits = window.myRank <= GuildRank.subLeader;
  const news = notice || translate("เลเวล {lv}", { lv });
  layer.push(placedText(news, edits ? at.shortNews : at.news, "ng-text ng-told ng-scroll"));
  if (!edits) return;
  const save = (): void =>
    void window.run(
      () => session.guildNotice((window.noteDraft ?? notice).trim()),
      translate("บันทึกประกาศแล้ว"),
    );
  const invite = (): void => {
    const name = window.inviteDraft.trim();
    if (!name) return;
    window.inviteDraft = "";
    void window.run(() => session.inviteGuild(name), translate("ส่งคำเชิญถึง {name} แล้ว", { name }));
  };
  layer.push(
    textField(at.note, {
      value: window.noteDraft ?? notice,
      longest: 200,
      hint: translate("ประกาศของกิลด์"),
      onInput: (noteDraft) => {
        window.noteDraft = noteDraft;
      },
      onEnter: save,
    }),
    textButton(at.saveNote, translate("บันทึก"), save),
    textField(at.invite, {
      value: window.inviteDraft,
      // A Thai name has more units than it shows letters.
      longest: 32,
      hint: translate("ชื่อตัวละคร"),
      onInput: (inviteDraft) => {
        window.inviteDraft = inviteDraft;
      },
      onEnter: invite,
    }),
    textButton(at.sendInvite, translate("เชิญ"), invite),
  );
}

function gilBox(window: GuildWindow, layer: Layer): void {
  const { lv, gil } = window;
  const step = (by: number) => (): void => {
    window.donate = clamp(window.donate + by, 0, gil);
    window.render();
  };
  const give = (): void => {
    const n = window.donate;
    if (n <= 0) return;
    void window.level(
      [subs.guildLevel.giveGil, n],
      ({ gained }) => translate("บริจาค {n} g แล้ว", { n: groupDigits(n) }) + (gained ? ` +${gained} GXP` : ""),
    );
  };
  layer.push(
    textButton(at.lessGil, `-${gilStep}`, step(-gilStep)),
    numberField(at.gil, "Gil", [window.donate, gil], (donate) => {
      window.donate = donate;
    }),
    textButton(at.moreGil, `+${gilStep}`, step(gilStep)),
    textButton(at.giveGil, translate("บริจาค"), give),
  );
  if (!lv) return;
  const rate = { g: lv.gilPerGxp, done: lv.today.gil, cap: lv.today.gilCap };
  layer.push(placedText(translate("{g} g = 1 GXP · วันนี้ {done}/{cap}", rate), at.gilRate, "ng-line small"));
}
