// Ask Juni: the guide of Main Street tells what the player wants to hear of, and then what she knows of the stones.
import { button, screenSize } from "../kit/controls";
import { defineScript } from "../kit/define";
import type { Game, Steps } from "../kit/game";

// biome-ignore format: a text a line
const texts = {
  juni:     ["Juni", "Juni"],
  hello:    ["อ้า หน้าใหม่! ฉัน Juni เอง หินบนถนนนี้ฉันเรียกชื่อถูกทุกก้อน ก้อนที่เธอเหยียบอยู่ชื่อสมชาย", "Ah, a new face! I'm Juni, and I know every cobble of this street by name. You are standing on Gerald."],
  ask:      ["อยากรู้เรื่องไหนก่อนดี?", "What would you like to hear of?"],
  missions: ["ภารกิจ", "Missions"],
  travel:   ["การเดินทาง", "Travel"],
  aMissions:["แพนด้าแดงที่ทุ่งบรินเดิลมีงานให้เสมอ สร้างห้อง ชวนเพื่อน แล้วออกเดินทางได้เลย", "The red panda in Brindle Green always has work. Make a room, bring friends, and off you go."],
  aTravel:  ["เดินตามป้ายไปได้ทุกเมือง ส่วนค่ายไกลๆ ต้องขึ้นเรือเหาะของ Gaza ถ้าหลงทาง ให้เดินตามโคมไฟ", "Follow the signs to any town. For the far camps you need Gaza's airship. And when you are lost, follow the lanterns."],
  stones:   ["ส่วนก้อนหินที่เดินได้น่ะ เดินผ่านหน้าบ้านฉันทุกคืน หาวไปตลอดทาง ตั้งแต่โรงโม่เงียบไปก็ไม่มีใครได้นอนเลย", "And those stones? They come by every night, and yawn all the way. Nobody sleeps since the mill fell silent."],
  back:     ["กลับไปเล่าให้ Mimi ฟังนะ ส่วนเรื่องโรงโม่ ผู้เฒ่าที่ยืนอยู่ฝั่งโน้นรู้ดีที่สุด", "Go and tell Mimi. And if it's about the mill, ask the Elder across the street."],
} as const;

type Talk = Game<keyof typeof texts>;

const name = "Q3_Juni";
/** Seconds after which she picks the subject herself. */
const patience = 30;

const juniOf = (game: Talk) => game.friend("juni", "juni");

function* ask(game: Talk): Steps {
  game.hold();
  yield* game.say(juniOf(game), "hello");
  game.show(juniOf(game), "ask");
  game.part(game.camera, name)["askedAt"] = game.time;
}

function* answer(game: Talk, key: "aMissions" | "aTravel"): Steps {
  if (key === "aTravel") yield* game.shot("LanternView", 2.5);
  yield* game.say(juniOf(game), key);
  yield* game.say(juniOf(game), "stones");
  yield* game.say(juniOf(game), "back");
  game.advanceQuest(1);
}

export default defineScript({
  name,
  texts,
  fields: () => ({ askedAt: -1 }),
  methods: {
    TalkJuni: (game) =>
      game.start(game.quest.state === 0 ? ask(game) : game.cutScene(game.say(juniOf(game), "back"))),
    OnGUI(game, self) {
      if (self.askedAt < 0) return;
      const [width, height] = screenSize(game);
      const offer = (x: number, key: "missions" | "travel"): boolean =>
        button(game, [width / 2 + x, 0.36 * height, 170, 48], game.text(key));
      const [missions, travel] = [offer(-180, "missions"), offer(10, "travel")];
      if (!missions && !travel && game.time - self.askedAt < patience) return;
      self.askedAt = -1;
      game.start(game.cutScene(answer(game, travel ? "aTravel" : "aMissions")));
    },
  },
});
