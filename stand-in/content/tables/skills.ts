// All skill tables: the races' own, emotes, and the skills that one's own other heroes lend.
import { EmoteLabelOverrides } from "../../../src/core/key-tables";
import { RaceCodes } from "../../../src/game/rules/characters/races";
import { raceSkills } from "./race-skills";

interface Skill {
  code: string;
  name: string;
  anim?: string;
  step?: string;
  lv?: number;
  mode?: number;
  target?: number;
  mana?: number;
  race?: string;
  name_th?: string;
  name_en?: string;
  des_th?: string;
  des_en?: string;
}

// Thai name, then Thai and English description; the client's own shortcut is named at the end of the first.
const emotes: readonly (readonly [
  id: number,
  name: string,
  thai: string,
  does?: string,
  english?: string,
])[] = [
  [501, "wave", "โบกมือ", "โบกมือให้ทุกคน (Alt-W)", "Wave at everybody. (Alt-W)"],
  [502, "bow", "โค้ง", "โค้งอย่างสุภาพ", "A polite bow."],
  [503, "sit", "นั่ง", "นั่งพักสักหน่อย", "Take a seat."],
  [504, "sleep", "หลับ", "ง่วงแล้ว", "Time for a nap."],
  [511, "laugh", "หัวเราะ", "ขำมาก", "That was funny."],
  [512, "cry", "ร้องไห้", "เศร้าจัง", "So sad."],
  [513, "cheer", "เชียร์", "ไชโย!", "Hooray!"],
  [514, "beg", "ขอร้อง", "ขอร้องล่ะ", "Please, please."],
  [521, "chat", "คุย", "คุยกันหน่อย", "Have a chat."],
  [522, "pose", "โพสท่า", "ท่าประจำตัว", "Your own pose."],
  [523, "battle", "พร้อมสู้", "พร้อมสู้", "Ready to fight."],
  [524, "dance", "เต้น"],
  [531, "smile", "ยิ้ม", "ยิ้ม", "A smile."],
  [532, "haha", "ฮ่าฮ่า", "ฮ่าฮ่า", "Ha ha!"],
  [533, "happy", "ดีใจ", "มีความสุข", "Happy."],
  [534, "blush", "เขิน", "เขิน", "Oh, you..."],
  [541, "sad", "เศร้า", "เสียใจ", "Sad."],
  [542, "mad", "หงุดหงิด", "หงุดหงิด", "Grumpy."],
  [543, "wrath", "โกรธ", "โกรธจัด", "Furious."],
  [544, "panic", "ตกใจ", "ตกใจ", "Help!"],
  [551, "tear", "น้ำตา", "น้ำตาหยด", "A tear."],
  [552, "puke", "คลื่นไส้", "คลื่นไส้", "Not that cheese again."],
  [553, "sweat", "เหงื่อตก", "เหงื่อตก", "Phew."],
  [554, "pervert", "หน้าแดง", "หน้าแดง", "Oh my!"],
  [561, "question", "สงสัย", "อะไรนะ", "What?"],
  [562, "exclaim", "อ๊ะ", "อ๊ะ!", "Ah!"],
  [563, "angry", "ฮึ่ม", "ฮึ่ม", "Hmph."],
  [564, "heart", "หัวใจ", "รักนะ", "With love."],
  [571, "zzz", "คร่อก", "คร่อก", "Zzz."],
  [572, "rock", "ค้อน", "ค้อน", "Rock."],
  [573, "scissors", "กรรไกร", "กรรไกร", "Scissors."],
  [574, "paper", "กระดาษ", "กระดาษ", "Paper."],
];

const supports: readonly (readonly [
  race: string,
  anim: string,
  name: string,
  mode: 1 | 2,
  thai: string,
  english: string,
])[] = [
  ["Wolf", "obsidianFang", "Obsidian Fang", 1, "เขี้ยวดำฟันรอบตัว", "A dark fang strikes all around."],
  ["Bison", "stunningGround", "Stunning Ground", 1, "กระทืบจนมึน", "A stamp that stuns."],
  ["Panda", "psalmOfEnergy", "Psalm of Energy", 1, "บทเพลงฟื้นพละกำลัง", "A song that restores SP."],
  ["Whale", "seaAegis", "Sea Aegis", 1, "โล่น้ำคุ้มกัน", "A shield of water."],
  ["Cat", "assassinate", "Assassinate", 2, "โจมตีจากเงา", "A strike out of the shade."],
  ["Chameleon", "zephyrLore", "Zephyr Lore", 1, "ลมพัดให้ว่องไว", "A breeze that makes you quick."],
  ["Rabbit", "replenishment", "Replenishment", 2, "เติมพลังให้เพื่อน", "Fills up a friend."],
  ["Mole", "mineWalker", "Mine Walker", 1, "ทิ้งระเบิดตามทางเดิน", "Leaves mines where you walk."],
  ["Monkey", "elementalBound", "Elemental Bound", 1, "ผูกธาตุไว้กับตัว", "Binds the elements to you."],
  ["Penguin", "astralShift", "Astral Shift", 1, "ก้าวข้ามดวงดาว", "A step between the stars."],
  ["Sheep", "divineChannel", "Divine Channel", 1, "แสงศักดิ์สิทธิ์เยียวยา", "A light that heals."],
  ["Bat", "bloodCarnage", "Blood Carnage", 2, "ดูดพลังจากศัตรู", "Drinks the enemy's strength."],
];

const capital = (word: string) => word.charAt(0).toUpperCase() + word.slice(1);

export const skills: Readonly<Record<string, Readonly<Record<number, Skill>>>> = {
  ...Object.fromEntries(RaceCodes.map((race) => [race, raceSkills(race)])),
  _emotion: Object.fromEntries(
    emotes.map(([id, code, thai, does, english]) => {
      const name = EmoteLabelOverrides[code] ?? capital(code);
      const about = does && { des_th: does, des_en: english };
      return [id, { code: `emo_${code}`, name, name_th: thai, name_en: name, ...about }];
    }),
  ),
  _support: Object.fromEntries(
    supports.map(([race, anim, name, mode, thai, english], i) => [
      i + 1,
      {
        code: `sup_${anim}`,
        anim,
        name,
        mode,
        mana: 10,
        race,
        ...(mode === 2 && { target: anim === "replenishment" ? 1 : 2 }),
        des_th: thai,
        des_en: english,
      },
    ]),
  ),
};
