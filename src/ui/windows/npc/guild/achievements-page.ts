// How far the guild is from its next level, what its members get for it, and what it has achieved.
import { clamp01, groupDigits } from "../../../../core/numbers";
import { ownValue } from "../../../../core/read";
import { translate } from "../../../../core/text";
import type { GuildLevelBuff, GuildLevelState } from "../../../../game/rules/guild/guild-level";
import { placedText } from "../../shared/placing";
import { listRow } from "../kit/controls";
import type { Layer } from "../kit/npc-window";
import { guildPlaces as at, guildRows } from "./geometry";
import type { GuildWindow } from "./guild-window";
import { rowPlace, rowWords } from "./rows";

const shownRows = 6;

const kindLabels: Readonly<Record<string, string>> = {
  members: translate("สมาชิก"),
  money: translate("เงินกิลด์"),
  level: translate("เลเวลรวม"),
  guildlv: translate("กิลด์เลเวล"),
  item: translate("ไอเทมกิลด์"),
};

type Line = readonly [text: string, look: string];

const buffLines = (buff: GuildLevelBuff, look: string): Line[] => [
  [translate("EXP +{exp}% · Gil +{gil}% · ดรอป +{drop}%", buff), look],
  [translate("ฟื้นฟู +{rec}% · MaxHP/MP +{hpmp}%", buff), look],
];

function buffState({ lv, cap, nextCap, buff, nextBuff, buffIn, buffHours }: GuildLevelState): Line[] {
  const wait = { hours: buffHours, left: Math.ceil(buffIn / 3600) };
  const now: Line =
    buffIn > 0
      ? [translate("บัฟกิลด์เริ่มใช้หลังอยู่ครบ {hours} ชม. (อีก {left} ชม.)", wait), "tiny bold short"]
      : [translate("บัฟกิลด์ Lv {lv} (มีผลแล้ว) · สมาชิกสูงสุด {cap} คน", { lv, cap }), "tiny bold"];
  const next: Line[] = nextBuff
    ? [
        [translate("ถัดไป Lv {lv} · สมาชิก {cap} คน", { lv: lv + 1, cap: nextCap }), "tiny bold"],
        ...buffLines(nextBuff, "small faint"),
      ]
    : [[translate("ขั้นบัฟสูงสุดแล้ว"), "tiny bold"]];
  return [now, ...buffLines(buff, "small"), ...next];
}

export function achievements(window: GuildWindow, layer: Layer, state: GuildLevelState): void {
  const { lv, gxp, from, to } = state;
  const [x, y, w] = at.head;
  const goal = to > 0 ? ` / ${groupDigits(to)}` : translate(" (สูงสุด)");
  const bar = placedText("", [x, y + 44, w - 4, 18], "gxp");
  bar.style.setProperty("--part", String(to > from ? clamp01((gxp - from) / (to - from)) : 1));
  layer.push(
    placedText(
      translate("กิลด์เลเวล {lv}  ·  GXP {gxp}", { lv, gxp: groupDigits(gxp) }) + goal,
      at.head,
      "ng-line bold",
    ),
    bar,
    ...buffState(state).map(([text, look], i) =>
      placedText(text, [x, y + 78 + 31 * i, w, 30], `ng-line ${look}`),
    ),
  );
  const { shown, pages } = window.pageOf(state.ach, shownRows);
  shown.forEach(({ name, kind, need, gxp: reward, done }, row) => {
    const place = rowPlace(guildRows - shownRows + row);
    const sub = `${ownValue(kindLabels, kind) ?? kind} ${groupDigits(need)}`;
    layer.push(
      listRow(place, null, name),
      placedText(done ? "✔" : "", [place[0], place[1], 56, 54], "ng-line bold done"),
      ...rowWords(place, { name, sub, warn: false, price: reward ? `+${reward} GXP` : "" }),
    );
  });
  window.pageButtons(layer, pages);
}
