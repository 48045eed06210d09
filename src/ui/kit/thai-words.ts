// Thai is written without spaces, and browsers break its lines by a dictionary. That one lacks the game's words, so it
// cuts them in two, and often the word beside them as well. Invisible marks in the page's texts tell it better.

/** Loan words, compounds, names, and words that are taken for two. */
export const wholeWords = new Set(
  `กระโจน กลับ กลีบ กิจกรรม กิลด์ กุสตาฟ คริติคอล คริติคัล คร่อก คลาสสิก ควบคุม คำหยาบ คูลดาวน์ ชาร์จ ช่วยที ซินฟู ซีซัน
  ดรอป ดาเมจ ตัวละคร ตำแหน่ง น็อกเอาท์ บรินเดิล บรินเดิลกรีน บรินเดิลมัวร์ บอท บอส บันทึก บัฟ บาซูก้า
  บ๊อท ผจญภัย พลัง พอยต์ ภารกิจ มอนสเตอร์ มินิเกม มินิแมพ มุสตาฟา มูโป รีเซ็ต วาร์ป สกิล สตาฟ สมาชิก ส่วนตัว สารานุกรม
  สเตตัส หรอก ออฟไลน์ ออโต้ อีโมต อุปกรณ์ ฮีล เครือข่าย เควส เควสต์ เจี้ยน เซ็ต เนอะ เป้าหมาย เรนเดียร์
  เลย์เอาต์ เลเวล เหรอ แกลลอน แคมป์ แชต แชท แทงก์ แท็บ แท่นวาร์ป แพนเธอร์ แรงก์ แสดง แอดมิน แอมโมไนท์ โคลอสเซียม
  โคอาล่า โทเท็ม ไคเซอร์ ไอดี ไอเทม ไอเท็ม`.split(/\s+/),
);
/** Firefox breaks before the usual mark. WebKit would draw the other one as an empty box. */
const joiner = /Firefox\//.test(globalThis.navigator?.userAgent) ? "\u034f" : "\u2060";
const gap = "\u200b";
const marks = new RegExp(`[${gap}${joiner}]`, "g");
const thaiLetter = /[ก-๎]/;
/** Where a letter begins, with its vowels and tones. */
const letterStart = /(?<=[ก-๎])(?<![เ-ไ])(?=[เ-ไก-ฮ])/g;
const beforeCounted = /(?<=\d) (?=[เ-ไก-ฮ])/g;
/** Chromium breaks after a common space, whatever follows. The joiner tells the mark from a text's own. */
const heldSpace = `${joiner}\u00a0`;
/** What these hold is the player's or a form's. */
const untouched = "textarea, option, style, script";

let pattern: RegExp | null = null;

function makePattern(): RegExp {
  const longestFirst = [...wholeWords].sort((a, b) => b.length - a.length);
  // A vowel or a tone that follows makes it another word.
  return new RegExp(`([ก-๎]?)(${longestFirst.join("|")})(?![ะ-ฺ็-๎])(?=([เ-ไก-ฮ]?))`, "g");
}

/** A name is one word, too. */
export function keepWhole(name: string): void {
  if (!/^[ก-๎]+$/.test(name) || name.search(letterStart) < 0 || wholeWords.has(name)) return;
  wholeWords.add(name);
  pattern = null;
}

export const withoutMarks = (text: string): string => text.replaceAll(heldSpace, " ").replace(marks, "");

/** The text with each of the words in one piece, and places for a break around it. A number stays with what it counts. */
export function markWords(text: string): string {
  pattern ??= makePattern();
  return text
    .replace(beforeCounted, heldSpace)
    .replace(pattern, (_, before: string, word: string, after: string) =>
      [before && before + gap, word.replace(letterStart, joiner), after && gap].join(""),
    );
}

function markTexts(node: Node): void {
  if (node instanceof Text) {
    if (!thaiLetter.test(node.data) || node.parentElement?.closest(untouched)) return;
    const marked = markWords(node.data);
    if (marked !== node.data) node.data = marked;
    return;
  }
  const walker = document.createTreeWalker(node, NodeFilter.SHOW_TEXT);
  while (walker.nextNode()) markTexts(walker.currentNode);
}

/** Marks whatever the page shows, for as long as it lives. */
export function keepThaiWords(): void {
  new MutationObserver((changes) => {
    for (const { type, target, addedNodes } of changes)
      for (const node of type === "characterData" ? [target] : addedNodes) markTexts(node);
  }).observe(document.body, { subtree: true, childList: true, characterData: true });
  markTexts(document.body);
}
