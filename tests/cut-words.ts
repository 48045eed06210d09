/** Runs in a page. Gives those of the words that it breaks in two where a line has no room at all. */
export async function cutWords(words: readonly string[]): Promise<string[]> {
  const box = document.body.appendChild(document.createElement("div"));
  box.style.cssText = "position: fixed; width: 1px";
  const lines = ["ก", ...words].map((word) => {
    const line = box.appendChild(document.createElement("p"));
    line.textContent = word;
    return line;
  });
  // The page marks its texts when it hears of them.
  await Promise.resolve();
  const [one = 0, ...heights] = lines.map((line) => line.offsetHeight);
  box.remove();
  return words.filter((_, i) => (heights[i] ?? 0) > 1.5 * one);
}
