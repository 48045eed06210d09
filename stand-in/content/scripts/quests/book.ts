// A Bedtime Story: the library has the one book that works on stones. Or had it, sixty years ago.
import { defineTalks } from "../kit/talks";

// biome-ignore format: a text a line
const texts = {
  carvi:  ["Carvi", "Carvi"],
  peddo:  ["Peddo", "Peddo"],
  hush:   ["ชู่ว... ราชาก้อนหินนอนไม่หลับเหรอ? นิทานที่ได้ผลกับหินมีอยู่เรื่องเดียว \"ก้อนกรวดนับแกะ\"", "Hush... A king of stone who can't fall asleep? Only one story works on stones: \"The Pebble Who Counted Sheep\"."],
  shelf:  ["ที่ของมันอยู่บนชั้นนี้แหละ... เมื่อหกสิบปีก่อนน่ะนะ", "It belongs on this very shelf. And here it was, sixty years ago."],
  lent:   ["Peddo ยืมไป นักสะสมที่ทุ่งบรินเดิลไง เขาสะสมทุกอย่าง ค่าปรับก็ด้วย", "Peddo has borrowed it, the collector in Brindle Green. He collects everything. Even fines."],
  first:  ["ก้าบ! หนังสือ? หนังสืออะไร? ไปถาม Carvi ที่หอสมุดสิ ที่นี่ไม่มี ไม่มีเลย", "Quack! A book? What book? Ask Carvi in the library. There's no book here. None at all."],
  sheep:  ["ก้าบ... เล่มนั้นน่ะเหรอ อ่านมาหกสิบปี ยังไม่เคยถึงแกะตัวที่สี่เลย หลับก่อนทุกที", "Quack... that book. I've read it for sixty years and never met the fourth sheep. I always fall asleep."],
  price:  ["คืนให้ก็ได้ แต่ชั้นฉันจะโหว่น่ะสิ ต้องหาอะไรมาอุดหน่อย เดี๋ยวเขียนไว้ที่กระดานของ Mimi", "You may have it. But that leaves a hole on my shelf, and something must fill it. I'll write a list for Mimi's board."],
} as const;

export default defineTalks("Q9_Book", texts, {
  TalkCarvi: {
    who: ["reindeer", "carvi"],
    to: 1,
    says: [["hush", { view: "ShelfView", seconds: 2 }, "shelf", "lent"], ["lent"]],
  },
  TalkPeddo: { who: ["duck", "peddo"], to: 2, says: [["first"], ["sheep", "price"], ["price"]] },
});
