// The first page of a result: each member's level and experience, counted up with the Gil and the RP.
import { clamp } from "../../../core/numbers";
import { isSafeName } from "../../../core/read";
import { expForLevel, levelCap } from "../../../game/rules/characters/levels";
import type { MissionSuccess } from "../../../game/rules/mission-result";
import { makeElement } from "../../kit/elements";
import { showIf, showText } from "../../kit/show";
import { digitGlyphs } from "../shared/digit-glyphs";
import { moved, placeAt, placedImage, placedText } from "../shared/placing";
import { resultPlaces as places, resultSteps } from "./geometry";
import type { HeroProgress, ResultWindowOptions } from "./types";

/** Where a hero stood before the mission, and what it gave him. */
export interface Growth {
  readonly level: number;
  readonly before: number;
  readonly next: number;
  readonly gained: number;
}

const mostRows = 5;
const counterScale = 0.6;

const gainAt = (level: number, gained: number): number => (level >= levelCap ? 0 : Math.max(0, gained));

/** Works back from a hero's numbers after the pay: he may have reached a level by it. */
export function growthBefore({ level, exp, next }: HeroProgress, pay: number): Growth {
  const gained = gainAt(level, pay);
  if (level <= 1 || exp >= gained)
    return { level, next: next || expForLevel(level), before: Math.max(0, exp - gained), gained };
  const earlier = expForLevel(level - 1);
  return { level: level - 1, next: earlier, before: earlier - (gained - exp), gained };
}

/** A number of digit pictures that is drawn only when it changes. */
class Counter {
  readonly root = makeElement("div");
  private shown = -1;

  constructor(private readonly draw: (value: number) => Node[]) {}

  show(value: number): void {
    if (value !== this.shown) this.root.replaceChildren(...this.draw(value));
    this.shown = value;
  }
}

const bigCounter = ([x, y]: readonly [number, number], dy = 0): Counter =>
  new Counter((value) => digitGlyphs(value, "b", x, y + dy, false, counterScale));

class MemberRow {
  readonly root = makeElement("div", "rw-member");
  private readonly level: Counter;
  private readonly gained: Counter;
  private readonly fill: HTMLElement;
  private readonly text: HTMLElement;
  private readonly levelUp: HTMLElement;

  constructor(
    { name, folder, skin }: Pick<ResultWindowOptions["player"], "name" | "folder" | "skin">,
    dy: number,
    private readonly growth: () => Growth,
  ) {
    const face = `heroicons/${isSafeName(folder) ? folder : "mole"}${Math.floor((skin || 100) / 100)}`;
    this.level = new Counter((value) => digitGlyphs(value, "s", places.level[0], places.level[1] + dy, true));
    this.gained = bigCounter(places.gained, dy);
    this.fill = placeAt(makeElement("div", "rw-exp"), moved(places.expFill, 0, dy));
    this.text = placedText("", moved(places.expText, 0, dy), "rw-exptext");
    this.levelUp = placedImage("complete/levelup", moved(places.levelUp, 0, dy), "rw-levelup");
    const gain = makeElement("div", "rw-gain");
    gain.append(this.gained.root, placedImage("complete/exp", moved(places.gainedWord, 0, dy)));
    this.root.append(
      placedImage("complete/player_bar", moved(places.memberFrame, 0, dy)),
      this.fill,
      placedImage(face, moved(places.face, 0, dy)),
      placedText(name, moved(places.name, 0, dy), "rw-name"),
      this.level.root,
      this.text,
      gain,
      this.levelUp,
    );
  }

  show(part: number): void {
    const { level, before, next, gained } = this.growth();
    const counted = Math.floor(gained * part);
    const isUp = before + counted > next && level < levelCap;
    const full = places.expFill[2];
    showIf(isUp, this.levelUp);
    this.root.classList.toggle("up", isUp);
    this.level.show(isUp ? level + 1 : level);
    this.gained.show(counted);
    this.fill.style.width = `${Math.floor(clamp((full * (before + counted)) / next, 0, full))}px`;
    const numbers = [clamp(before + counted, 0, next), next];
    showText(this.text, numbers.map((value) => value.toLocaleString("en-US")).join("/"));
  }
}

export class PlayersPage {
  /** Makes way for the loot page's chat. */
  readonly rows = makeElement("div", "rw-players");
  /** Stays. */
  readonly pay = makeElement("div", "rw-pay");
  private readonly members: MemberRow[];
  private readonly gil = bigCounter(places.gil);
  private readonly rp = bigCounter(places.rp);

  constructor(
    private readonly result: MissionSuccess,
    { player, live }: Pick<ResultWindowOptions, "player" | "live">,
  ) {
    this.members = result.members.slice(0, mostRows).map((member, i) => {
      const { level, exp, gained } = member;
      const growth = {
        level,
        before: Math.max(0, exp),
        next: expForLevel(level),
        gained: gainAt(level, gained),
      };
      return new MemberRow(member, i * resultSteps.member, () => growth);
    });
    if (this.members.length === 0)
      this.members.push(new MemberRow(player, 0, () => growthBefore(live?.() ?? player, result.exp)));
    this.rows.append(...this.members.map(({ root }) => root));
    this.pay.append(this.gil.root, this.rp.root);
    this.show(0);
  }

  /** `part` goes from 0 to 1. */
  show(part: number): void {
    this.gil.show(Math.floor(this.result.gil * part));
    this.rp.show(Math.floor(this.result.rp * part));
    for (const member of this.members) member.show(part);
  }
}
