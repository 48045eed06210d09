// Thai is written without spaces, and browsers break its lines by a dictionary. That one lacks the game's words, so it
// cuts them in two, and often the word beside them as well. Invisible marks in the page's texts tell it better.

/** Loan words, compounds, names, and words that are taken for two. */
export const wholeWords = new Set(
  `กรรไกร กรอก กระบอก กระบอง กระโจน กรุณา กลับ กลีบ กังหัน กากบาท การ์ด กำลัง กิจกรรม กิลด์ กิ้งก่า กุสตาฟ ขนมปัง ขายของ
  ข้อความ คริติคอล คริติคัล คร่อก คลาส คลาสสิก ควบคุม คอมโบ คะแนน คำหยาบ คูลดาวน์ คู่มือ ค้างคาว จัดสรร จำกัด ชาร์จ
  ช่วยที ซินฟู ซีซัน ดรอป ดาบ ดาวน์โหลด ดาเมจ ตราบ ตลบ ตัวละคร ตาราง ตำแหน่ง ต้องการ ถาวร ทอร์นาโด ธนาคาร น็อกเอาท์
  น้ำเงิน น้ำแข็ง บรินเดิล บรินเดิลกรีน บรินเดิลมัวร์ บล็อก บอท บอส บันทึก บัฟ บาซูก้า บีช บ๊อท ปลาย ปาร์ตี้ ปีก ผจญภัย ผสม
  พร้อม พลัง พลาด พอยต์ พาหนะ ฟื้นฟู ภายใน ภารกิจ มอนสเตอร์ มังกร มัดจำ มาก มากกว่า มาโคร มินิเกม มินิแมพ มุสตาฟา มูโป
  ยกเลิก ยศ ยาก รถบด รสชาติ รหัส รองเท้า ระหว่าง รางวัล รีเซ็ต รีเฟรช ฤดูกาล ลบ ลอย ลูก ล่องหน วัตถุดิบ วาร์ป วิศวกร
  ว่องไว สกิล สตาฟ สถานะ สมาชิก สมุนไพร สวัสดี สับสน สารบัญ สารานุกรม สเตตัส ส่วนตัว หงุดหงิด หน้าต่าง หมวก หมาก หมาป่า
  หมุน หรอก หลบ หิ่งห้อย อมตะ อยาก อวยพร ออฟไลน์ ออโต้ อังกฤษ อันดับ อัมพาต อีโมต อุปกรณ์ ฮิปโป ฮีล ฮีโร่ เครือข่าย
  เครื่องจักร เควส เควสต์ เคอร์เซอร์ เงื่อนไข เจี้ยน เฉลี่ย เซิร์ฟเวอร์ เซ็ต เดียวกัน เนอะ เบราว์เซอร์ เป้าหมาย
  เรนเดียร์ เรื่อง เลย์เอาต์ เลเวล เวอร์ชัน เหตุผล เหรอ เหลือ เหลือง แกลลอน แข็งแกร่ง แคมป์ แชต แชท แต้ม แทงก์ แท็บ
  แท่นวาร์ป แนะนำ แผนที่ แพนด้า แพนเธอร์ แฟชั่น แม่กุญแจ แรงก์ แสดง แอดมิน แอมโมไนท์ โคลอสเซียม โคอาล่า โจมตี โทเท็ม
  ไคเซอร์ ไอคอน ไอดี ไอเทม ไอเท็ม`.split(/\s+/),
);
/** Firefox breaks before the usual mark. WebKit would draw the other one as an empty box. */
const joiner = /Firefox\//.test(globalThis.navigator?.userAgent) ? "\u034f" : "\u2060";
const gap = "\u200b";
const marks = new RegExp(`[${gap}${joiner}]`, "g");
const thaiLetter = /[ก-๎]/;
/** Where a letter begins, with its vowels and tones. */
const letterStart = /(?<=[ก-๎])(?<![เ-ไ])(?=[เ-ไก-ฮ])/g;
/** Firefox would begin a line with such a mark. */
const beforeClosing = /(?<=[ก-๎])(?=[)\]!:?.,…ๆ])/g;
const held = /(?<=\d) (?=[เ-ไก-ฮ])| (?=ๆ)/g;
/** Chromium breaks after a common space, whatever follows. The joiner tells the mark from a text's own. */
const heldSpace = `${joiner}\u00a0`;
/** What these hold is the player's or a form's. */
const untouched = "textarea, option, style, script";

let pattern: RegExp | null = null;

function makePattern(): RegExp {
  const longestFirst = [...wholeWords].sort((a, b) => b.length - a.length);
  // A vowel or a tone that follows makes it another word.
  return new RegExp(`([ก-๎]??)(?<![เ-ไ])(${longestFirst.join("|")})(?![ะ-ฺ็-๎])(?=([เ-ไก-ฮ]?))`, "g");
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
    .replace(held, heldSpace)
    .replace(beforeClosing, joiner)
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

const words = new Intl.Segmenter("th", { granularity: "word" });

/** The text in pieces, between which a line may end: for what isn't drawn by the browser. */
export function splitWords(text: string): string[] {
  pattern ??= makePattern();
  const starts = new Set(Array.from(words.segment(text), ({ index }) => index));
  for (const { index, 1: before = "", 2: word = "" } of text.matchAll(pattern)) {
    const [start, end] = [index + before.length, index + before.length + word.length];
    for (let at = start + 1; at < end; at++) starts.delete(at);
    starts.add(start).add(end);
  }
  for (const { index } of text.matchAll(beforeClosing)) starts.delete(index);
  const sorted = [...starts].sort((a, b) => a - b);
  return sorted.map((start, i) => text.slice(start, sorted[i + 1]));
}

/** Marks whatever the page shows, for as long as it lives. */
export function keepThaiWords(): void {
  new MutationObserver((changes) => {
    for (const { type, target, addedNodes } of changes)
      for (const node of type === "characterData" ? [target] : addedNodes) markTexts(node);
  }).observe(document.body, { subtree: true, childList: true, characterData: true });
  markTexts(document.body);
}
