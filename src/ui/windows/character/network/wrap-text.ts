// Breaks a text into lines of a given width.

const graphemes = new Intl.Segmenter(undefined, { granularity: "grapheme" });

/** After blanks where it can; inside a word only between graphemes, or a Thai mark would begin a line. */
export function wrapText(text: string, width: number, measure: (text: string) => number): string[] {
  const lines: string[] = [];
  let line = "";
  const closeLine = (): void => {
    lines.push(line.trimEnd());
    line = "";
  };
  for (const word of text.split(/(?<= )/)) {
    if (measure(line + word.trimEnd()) <= width) {
      line += word;
      continue;
    }
    if (line) closeLine();
    for (const { segment } of graphemes.segment(word)) {
      if (line && segment !== " " && measure(line + segment) > width) closeLine();
      line += segment;
    }
  }
  if (line.trim() || lines.length === 0) closeLine();
  return lines;
}
