// Free texts of players, made fit for the lists that the wire carries as texts.

const lookAlikes: Readonly<Record<string, string>> = { ",": "‚", "%": "٪", "@": "＠", "#": "＃", "|": "ǀ" };

/** Without control characters, and not longer than so many characters. */
export const plainText = (text: string, length: number): string =>
  Array.from(text.replace(/[\p{Cc}\u2028-\u202e\u2066-\u2069]/gu, " ").trim())
    .slice(0, length)
    .join("");

/** The same for a text that enters a list: the signs that part its entries become look-alikes. */
export const listText = (text: string, length: number): string =>
  plainText(text, length).replace(/[,%@#|]/g, (sign) => lookAlikes[sign] ?? " ");
