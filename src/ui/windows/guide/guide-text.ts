// The player's guide: a text file of the asset server with sections, and tips among them.
import { download } from "../../../core/assets/download";
import { isRetryableLoadError } from "../../../core/assets/load-retry";
import { config } from "../../../core/config";
import { deviceInUse } from "../../../core/device";
import { randomInt } from "../../../core/random";
import { englishOn } from "../../../core/text";
import { padHelpLines } from "../../pad/pad-help";
import { touchHelpLines } from "../../touch/touch-help";

export interface GuideSection {
  readonly title: string;
  readonly lines: readonly string[];
}

const sectionLine = /^##\s+(.*?)\s*(?:\{#[\w-]+\})?\s*$/;
const templateMark = /^\{\{.*\}\}$/;
const tipLine = /^\s*-\s+(.*)$/;
/** **Bold**, `a key` and [a label](address), of which only the label is shown. */
const marks = /\*\*(.+?)\*\*|`([^`]+)`|\[([^\]]*)\]\([^)]*\)/g;
/** A key, or the mouse. */
const deskWords = /`|เมาส์|คลิก|\b(?:mouse|(?:right-)?click)/i;

export function parseGuide(text: string): GuideSection[] {
  const sections: { title: string; lines: string[] }[] = [];
  for (const line of text.replaceAll("\r", "").split("\n")) {
    const title = sectionLine.exec(line)?.[1];
    if (title !== undefined) sections.push({ title, lines: [] });
    else if (!templateMark.test(line.trim())) sections.at(-1)?.lines.push(line);
  }
  return sections;
}

/** The text of a guide file; empty when there is none. */
async function loadGuideText(name: string): Promise<string> {
  try {
    const text = await download(`${config.assetBase}/data/${name}`, (reply) => reply.text());
    // Some servers answer with their front page instead of a missing file.
    return text.trimStart().startsWith("<") ? "" : text;
  } catch (error) {
    if (isRetryableLoadError(error)) throw error;
    return "";
  }
}

let guide: Promise<readonly GuideSection[]> | null = null;

async function readGuide(): Promise<readonly GuideSection[]> {
  try {
    const english = englishOn ? await loadGuideText("guide.en.md") : "";
    return parseGuide(english || (await loadGuideText("guide.md")));
  } catch {
    guide = null;
    return [];
  }
}

/** The guide in the player's language, or else in Thai. It is loaded once; none while the network keeps it back. */
export function loadGuide(): Promise<readonly GuideSection[]> {
  guide ??= readGuide();
  return guide;
}

export type InlinePart = readonly [kind: "text" | "bold" | "key", text: string];

/** Takes a line apart at its marks. */
export function inlineParts(line: string): InlinePart[] {
  const parts: InlinePart[] = [];
  let end = 0;
  for (const match of line.matchAll(marks)) {
    if (match.index > end) parts.push(["text", line.slice(end, match.index)]);
    const [whole, bold, key, label = ""] = match;
    if (bold !== undefined)
      parts.push(
        ...inlineParts(bold).map(([kind, text]): InlinePart => [kind === "key" ? kind : "bold", text]),
      );
    else if (key !== undefined) parts.push(["key", key]);
    else parts.push(...inlineParts(label));
    end = match.index + whole.length;
  }
  if (end < line.length) parts.push(["text", line.slice(end)]);
  return parts;
}

const plainText = (line: string): string =>
  inlineParts(line)
    .map(([, text]) => text)
    .join("");

/** Every bullet is a tip. Those about keys and the mouse make way for the help of another device. */
export function tipsOf(sections: readonly GuideSection[], deviceHelp: readonly string[] | null): string[] {
  const tips = sections.flatMap(({ lines }) =>
    lines.flatMap((line) => {
      const tip = tipLine.exec(line)?.[1];
      return tip && !(deviceHelp && deskWords.test(tip)) ? [plainText(tip.trim())] : [];
    }),
  );
  return [...tips, ...(deviceHelp ?? [])];
}

const deviceHelp = { keys: () => null, fingers: () => touchHelpLines, pad: padHelpLines } as const;

export const guideTips = async (): Promise<string[]> =>
  tipsOf(await loadGuide(), deviceHelp[deviceInUse()]());

/** A tip by chance; empty when there is none. */
export async function randomGuideTip(): Promise<string> {
  const tips = await guideTips();
  return tips[randomInt(0, tips.length - 1)] ?? "";
}
