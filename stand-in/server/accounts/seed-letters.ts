// The letters that wait for the first ready-made account: more than a page, and one of each kind.
import type { NewLetter } from "../game/mail";

const stack = (code: string, qty: number) => ({ code, qty, meta: null });

// biome-ignore format: a letter a line, the oldest first
export const seedLetters: readonly NewLetter[] = [
  { from: "Kuru",    subject: "ยินดีต้อนรับ · Welcome", text: "แพนด้าแดงมีงานให้ทำ\nหลงทางเมื่อไรก็มาหาฉันได้\n\nThe red panda has work for you.\nCome and see me, too, when you are lost." },
  { from: "Mimi",    subject: "ตอบแทน · For your trouble",  text: "ขอบคุณสำหรับซุปนะ!\n\nThank you for the soup!", gil: 1200 },
  { from: "Jamon",   subject: "ยังอุ่นอยู่ · Still warm", text: "รีบกินนะ\n\nEat them soon.", item: stack("d_pie1", 3) },
  { from: "Razan",   subject: "แร่กับค่าแรง · Ore and your pay", text: "เอามาที่เตาของฉันนะ\n\nBring it to my forge.", item: stack("m_ore1", 6), gil: 300 },
  { from: "Orla",    subject: "น้ำผึ้งชั้นดี · Such good honey", text: "พรุ่งนี้ไปทุ่งก้อนกรวดด้วยกันนะ\n\nCome to Pebble Meadow with me tomorrow." },
  { from: "Peddo",   subject: "ใบไม้ · Leaves", text: "ห้าใบทำเครื่องดื่มได้หนึ่งแก้ว\n\nFive of these make a drink.", item: stack("m_leaf1", 5) },
  { from: "Dwukphu", subject: "ทองไม่เน่า · Gold keeps", text: "ทองแท่งเดียวพกง่ายกว่าเหรียญหมื่นเหรียญ\n\nA bar is easier to carry than ten thousand coins." },
];
