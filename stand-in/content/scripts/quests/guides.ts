// Ask the Guides: the second guide asks what the player wants to hear of, and any guide tests him afterwards.
import { button, screenSize } from "../kit/controls";
import { defineScript } from "../kit/define";
import type { Game, Steps } from "../kit/game";

// biome-ignore format: a text a line
const texts = {
  guide:    ["ไกด์", "Guide"],
  other:    ["Mimi ส่งมาสินะ? ไปหาเพื่อนฉันก่อน ไกด์คนที่สองน่ะ ยืนอยู่ถัดไปนี่เอง", "Mimi sent you? Go to my colleague first, the second guide. He stands just down the street."],
  hello:    ["อ้า หน้าใหม่! ถนนสายนี้ฉันรู้จักหินทุกก้อนเลยนะ", "Ah, a new face! I know every cobble of this street by name."],
  ask:      ["อยากรู้เรื่องไหนก่อนดี?", "What would you like to hear of?"],
  missions: ["ภารกิจ", "Missions"],
  travel:   ["การเดินทาง", "Travel"],
  aMissions:["แพนด้าแดงที่ทุ่งบรินเดิลมีงานให้เสมอ สร้างห้อง ชวนเพื่อน แล้วออกเดินทางได้เลย", "The red panda in Brindle Green always has work. Make a room, bring friends, and off you go."],
  aTravel:  ["เดินตามป้ายไปได้ทุกเมือง ส่วนค่ายไกลๆ ต้องขึ้นเรือเหาะของ Gaza", "Follow the signs to any town. For the far camps you need Gaza's airship."],
  again:    ["ลองคิดทบทวนดู แล้วคุยกับไกด์คนไหนก็ได้อีกครั้งนะ", "Think it over, then talk to any of us once more."],
  last:     ["จำได้หมดแล้วใช่ไหม? ข้อสุดท้าย ถ้าหลงทาง ให้เดินตามโคมไฟ", "Got it all? One last thing: when you are lost, follow the lanterns."],
  back:     ["เรียบร้อย! กลับไปบอก Mimi ที่กระดานเควสได้เลย", "That is all! Go and tell Mimi at the quest board."],
} as const;

type Talk = Game<keyof typeof texts>;

const name = "Q3_Guides";
/** Seconds after which the guide picks the subject himself. */
const patience = 30;

const guideOf = (game: Talk) => game.friend("guide", "guide");

function* ask(game: Talk): Steps {
  game.hold();
  yield* game.say(guideOf(game), "hello");
  game.show(guideOf(game), "ask");
  game.part(game.camera, name)["askedAt"] = game.time;
}

function* answer(game: Talk, key: "aMissions" | "aTravel"): Steps {
  yield* game.say(guideOf(game), key);
  yield* game.say(guideOf(game), "again");
  game.advanceQuest(1);
}

function* finish(game: Talk): Steps {
  const { state } = game.quest;
  if (state === 1) yield* game.say(guideOf(game), "last");
  yield* game.say(guideOf(game), state === 0 ? "other" : "back");
  game.advanceQuest(2);
}

export default defineScript({
  name,
  texts,
  fields: () => ({ askedAt: -1 }),
  methods: {
    TalkSecond: (game) => game.start(game.quest.state === 0 ? ask(game) : game.cutScene(finish(game))),
    TalkAny: (game) => game.start(game.cutScene(finish(game))),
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
