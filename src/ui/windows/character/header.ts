// The head of the character window: who the character is, and how far the account has come.
import { numberOr } from "../../../core/read";
import { translate } from "../../../core/text";
import type { CharacterSlot } from "../../../game/rules/characters/characters";
import { raceRow } from "../../../game/rules/characters/races";
import { itemIconUrl } from "../../../game/rules/items/items";
import { keys } from "../../../net/codes";
import { makeImage } from "../../kit/elements";
import { nameImage } from "../shared/signs";
import type { CharacterContext } from "./context";
import { headLayout as at } from "./geometry";
import { fittedLabel, numberImage, picture, place } from "./widgets";

const rankStep = 5;
const highestRank = 100;

export function drawHeader(
  head: HTMLElement,
  { game, session }: CharacterContext,
  ch: CharacterSlot,
  pvpWins: number,
): void {
  const balance = (key: number): number => numberOr(session.login?.get(key));
  const rank = Math.max(0, Math.min(highestRank, balance(keys.money.rank)));
  const wins = translate("ชนะ PvP {n} ครั้ง", { n: pvpWins });
  const [rp, rpEarned] = [balance(keys.money.rp), balance(keys.money.rpEarned)];
  const guild = game.guild ? game.guild.name : "--";
  // Most redraws are about the bag.
  const shown = [ch.name, ch.level, ch.race, guild, rank, wins, rp, rpEarned].join("\n");
  if (head.dataset["shown"] === shown) return;
  head.dataset["shown"] = shown;
  head.replaceChildren();
  nameImage(picture(head, at.rank, `rank/${rank - (rank % rankStep)}`), translate("ยศ {rank}", { rank }));
  fittedLabel(head, at.name, ch.name, 30, "pname");
  numberImage(head, ch.level || 1, "b", at.level, 0.5);
  fittedLabel(head, at.race, raceRow(ch.race).name, 15);
  fittedLabel(head, at.guild, guild, 15);
  nameImage(place(head, makeImage(itemIconUrl("w_wlf2")), at.sword), wins);
  fittedLabel(head, at.wins, String(pvpWins), 16).title = wins;
  fittedLabel(head, at.rp, String(rp), 16);
  fittedLabel(head, at.rpEarned, `/${rpEarned}`, 14, "faint");
}
