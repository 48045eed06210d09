// What the keepers of a town's windows say, in writing and in voice.

import { keepLoading } from "../../../core/assets/load-retry";
import { loadTableIfThere } from "../../../core/assets/load-table";
import { type Random, random, randomInt } from "../../../core/random";
import { listOr, ownValue, recordOr, textOr } from "../../../core/read";
import { englishOn } from "../../../core/text";
import { labSkills } from "../economy/crafting";

/** The number of the written line, and the file of the spoken one. */
type NpcLine = readonly [id: number, voice: string | null];

/** The lines of one visit, drawn anew for each. */
export interface NpcLineSet {
  /** The stations of a lab have no name. */
  readonly name?: string;
  /** When the player starts to talk. */
  readonly greet: NpcLine;
  /** When the window closes. */
  readonly bye: NpcLine;
  /** At the quest board: a quest accepted, completed, given up. */
  readonly taken?: NpcLine;
  readonly done?: NpcLine;
  readonly dropped?: NpcLine;
  /** When the airship takes off. */
  readonly go?: NpcLine;
  // Voice files without a written line: when the window opens, and after making something.
  readonly open?: string;
  readonly ok?: string;
  readonly fail?: string;
}

type Speaker = "shop" | "quest" | "transport" | "compound" | "tutorial";

const voicePath = (speaker: Speaker, n: number): string => `Sound/Voice/${speaker}${n}`;

// By shop type: the keeper, and how many greetings and farewells he has.
const shopKeepers: readonly (readonly [name: string, greetings: number, farewells: number])[] = [
  ["Xinfu", 2, 4],
  ["Linlin", 3, 3],
  ["Abette", 2, 2],
  ["Stein", 3, 3],
  ["Yves", 2, 2],
  ["Akola", 4, 4],
  ["Carvi", 3, 3],
  ["Panther", 1, 1],
];

const ownNames: Readonly<Record<string, string>> = {
  QuestGui: "Mimi",
  TransportGui: "Gaza",
  TutorialGui: "Kuru",
  BankGui: "Dwukphu",
  CollectorGui: "Peddo",
};
const smiths = ["Razan", "Jamon"];

/** The name of the keeper himself, or null when he has none. */
export function npcOwnName(gui: string | undefined, type = 0): string | null {
  if (gui === "ShopGui") return shopKeepers[type]?.[0] ?? null;
  if (gui === "CompoundGui") return smiths[type] ?? null;
  return (gui === undefined ? undefined : ownValue(ownNames, gui)) ?? null;
}

/** The lines of a window's keeper, or null for a window without any. */
export function npcVoiceLines(
  gui: string,
  type = 0,
  hasSkill: (skill: number) => boolean = () => false,
  source: Random = random,
): NpcLineSet | null {
  const below = (n: number): number => randomInt(0, n - 1, source);
  const spoken = (speaker: Speaker, id: number, voice = id): NpcLine => [id, voicePath(speaker, voice)];
  const written = (id: number): NpcLine => [id, null];
  const name = npcOwnName(gui, type);
  const named = name === null ? {} : { name };
  switch (gui) {
    case "ShopGui": {
      const [, greetings, farewells] = shopKeepers[type] ?? ["", 1, 1];
      const first = 101 + 100 * type;
      return {
        ...named,
        greet: spoken("shop", first + below(greetings)),
        bye: spoken("shop", first + 10 + below(farewells)),
      };
    }
    case "QuestGui": {
      const mood = below(2);
      return {
        ...named,
        greet: spoken("quest", 101 + mood),
        bye: spoken("quest", 106),
        taken: written(106),
        done: spoken("quest", 111 + mood),
        dropped: spoken("quest", 116),
      };
    }
    case "TransportGui": {
      const mood = below(2);
      return {
        ...named,
        greet: spoken("transport", 101),
        go: spoken("transport", 201 + mood),
        bye: written(301 + below(5)),
      };
    }
    case "CompoundGui":
      return { ...named, ...compoundLines(type, hasSkill, below, spoken) };
    case "TutorialGui": {
      const first = type === 1 ? 200 : 100;
      return {
        ...named,
        greet: written(first + 1 + below(5)),
        open: voicePath("tutorial", 100),
        bye: spoken("tutorial", first + 21 + below(5), 200),
      };
    }
    case "BankGui":
    case "CollectorGui":
      return { ...named, greet: written(101 + below(5)), bye: written(201 + below(5)) };
    default:
      return null;
  }
}

function compoundLines(
  type: number,
  hasSkill: (skill: number) => boolean,
  below: (n: number) => number,
  spoken: (speaker: Speaker, id: number, voice?: number) => NpcLine,
): NpcLineSet {
  const results = (first: number): { ok: string; fail: string } => ({
    ok: voicePath("compound", first + 20),
    fail: voicePath("compound", first + 30),
  });
  if (type === 0)
    return {
      greet: spoken("compound", 101 + below(5), 100),
      bye: spoken("compound", 111 + below(5), 110),
      ...results(100),
    };
  if (type === 1)
    return {
      greet: spoken("compound", 201 + below(5)),
      bye: spoken("compound", 211 + below(5)),
      ...results(200),
    };
  const first = type === 2 ? 300 : 400;
  // The more of its skills a character has learnt, the warmer the welcome of a lab.
  const learnt = (labSkills[type] ?? []).filter(hasSkill).length;
  return {
    greet: spoken("compound", first + learnt, first),
    bye: spoken("compound", first + 11 + learnt, first + 10),
    ...results(first),
  };
}

// The written lines ------------------------------------------------------------------------------------------

let texts: Readonly<Record<string, unknown>> = {};
/** Fetches the written lines once. Until they come, the keepers stay silent. */
export async function loadGuiLines(): Promise<void> {
  texts = await keepLoading(() => loadTableIfThere("data/guiLines.json", recordOr));
}

/** A written line in the player's language; null when there is none. */
export function guiLine(gui: string, id: number): string | null {
  const [thai, english] = listOr(ownValue(recordOr(ownValue(texts, gui)), id)).map((text) => textOr(text));
  return (englishOn ? english || thai : thai || english) || null;
}
