// The letters that wait for the first ready-made account: more than a page, and one of each kind.
import type { NewLetter } from "../game/mail";

const stack = (code: string, qty: number) => ({ code, qty, meta: null });

// biome-ignore format: a letter a line, the oldest first
export const seedLetters: readonly NewLetter[] = [
  { from: "Kuru",    subject: "Welcome to Brindle Green", text: "The red panda has work for you.\nCome and see me, too, when you are lost." },
  { from: "Mimi",    subject: "For your trouble",  text: "Thank you for the soup!", gil: 1200 },
  { from: "Jamon",   subject: "Still warm",        text: "Eat them soon.", item: stack("d_pie1", 3) },
  { from: "Razan",   subject: "Ore and your pay", text: "Bring it to my forge.", item: stack("m_ore1", 6), gil: 300 },
  { from: "Orla",    subject: "Such good honey",   text: "Come to Pebble Meadow with me tomorrow." },
  { from: "Peddo",   subject: "Leaves",            text: "Five of these make a drink.", item: stack("m_leaf1", 5) },
  { from: "Dwukphu", subject: "Gold keeps",        text: "A bar is easier to carry than ten thousand coins." },
];
