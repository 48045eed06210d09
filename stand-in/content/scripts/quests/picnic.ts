// Picnic: the pies are ready and nobody comes. From the hermit's terrace one sees why.
import { defineTalks } from "../kit/talks";

// biome-ignore format: a text a line
const texts = {
  jamon:  ["Jamon", "Jamon"],
  hermit: ["ฤๅษี", "Hermit"],
  pies:   ["พายหกสิบชิ้น อบเสร็จพอดีเป๊ะ! แต่ไม่มีใครมาสักคน", "Sixty pies, just out of the oven! And not a soul has come."],
  stairs: ["ขึ้นไปถามฤๅษีบนเนินทีสิ ตรงนั้นเห็นหมดทั้งหมู่บ้าน ฉันไปเองก็ได้หรอก แต่มีบันได แล้วฉันก็เป็นวาฬ", "Ask the hermit on his terrace: he sees the whole green. I'd go myself, but there are stairs, and I'm a whale."],
  early:  ["ได้กลิ่นพายลอยขึ้นมาถึงนี่เลย Jamon คงมีเรื่องให้ช่วยแน่", "I smell pie, all the way up here. Jamon seems to need you."],
  look:   ["ชู่ว... มองดูสิ", "Ssh. Look."],
  asleep: ["ก้อนหินหลับ ราชาหลับ ทั้งหมู่บ้านหลับกันหมด ครั้งแรกในรอบหลายสัปดาห์เลยนะ", "The stones are asleep. The king is asleep. The whole village is asleep, for the first time in weeks."],
  later:  ["ปิกนิกน่ะ ไว้พรุ่งนี้เถอะ อย่าไปปลุกใครเลย... ว่าแต่พายยังอุ่นอยู่ไหม?", "Let the picnic be tomorrow. Don't wake them... And are those pies still warm?"],
  well:   ["หลับกันหมดเลยเหรอ? งั้นฉันเก็บพายไว้ให้พรุ่งนี้ก็แล้วกัน เก็บไว้เกือบทุกชิ้น", "All asleep? Then I'll keep the pies for tomorrow. Most of them."],
} as const;

export default defineTalks("Q13_Picnic", texts, {
  TalkJamon: { who: ["humpback", "jamon"], to: 1, says: [["pies", "stairs"], ["stairs"], ["well"]] },
  TalkHermit: {
    who: ["hermit", "hermit"],
    to: 2,
    says: [["early"], ["look", { view: "GreenView", seconds: 3 }, "asleep", "later"], ["later"]],
  },
});
