// Where Is the Cat?: Milo has slept through it, but his nose hasn't. She sits in a bread basket, and not alone.
import { defineTalks } from "../kit/talks";

// biome-ignore format: a text a line
const texts = {
  milo:    ["Milo", "Milo"],
  cat:     ["แมว", "Cat"],
  asleep:  ["Zzz... หือ? แมวเหรอ? เห็นหางแวบๆ ฉันหลับตาไปแป๊บเดียวเอง ลืมตาอีกทีเหลือแต่กลิ่นขนมปัง", "Zzz... Hm? The cat? I saw her tail go by, and shut my eyes for one moment. Then there was only a smell of bread."],
  follow:  ["ตามกลิ่นไปที่ตลาดตรงโน้นสิ มีตะกร้าขนมปังอยู่ข้างแผง... Zzz", "Follow your nose to the market over there. There's a bread basket by the stalls... Zzz."],
  kittens: ["ลูกแมวเหรอ! น่ารักจัง ไปบอก Mimi เลย... Zzz", "Kittens! How lovely. Do tell Mimi... Zzz."],
  purr:    ["ตะกร้าขนมปังส่งเสียงครืดคราด...", "The bread basket purrs."],
  early:   ["Milo ที่ถนนน่าจะรู้อะไรบ้าง", "Perhaps Milo knows why. He stands in the street."],
  meow:    ["เหมียว", "Meow."],
  found:   ["ที่แท้แม่แมวก็พาลูกๆ มานอนข้างขนมปังอุ่นๆ นี่เอง", "So this is where she was: with her kittens, beside the warm bread."],
  yours:   ["ตัวเล็กสุดปีนขึ้นไหล่คุณแล้วหลับปุ๋ย ดูท่าคุณจะมีแมวแล้วล่ะ Mimi มีปลอกคอให้นะ", "The smallest one climbs onto your shoulder and falls asleep. It seems you have a cat now. Mimi has a collar for it."],
} as const;

export default defineTalks("Q5_Cat", texts, {
  TalkMilo: { who: ["milo", "milo"], to: 1, says: [["asleep", "follow"], ["follow"], ["kittens"]] },
  TalkBasket: {
    who: null,
    to: 2,
    says: [
      ["purr", "early"],
      [
        "purr",
        { view: "BasketView", seconds: 1.5 },
        { by: ["minicat", "cat"], says: "meow" },
        "found",
        "yours",
      ],
    ],
  },
});
