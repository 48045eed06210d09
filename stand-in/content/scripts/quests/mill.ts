// The Silent Mill: the elder in Main Street sends the player to the miller, who stands in his yard.
import { defineScript } from "../kit/define";
import type { Game, Steps } from "../kit/game";

// biome-ignore format: a text a line
const texts = {
  elder:    ["ผู้เฒ่า", "Elder"],
  miller:   ["คนโม่แป้ง", "Miller"],
  stopped:  ["ฟังสิ... ได้ยินไหม? ไม่ได้ยินอะไรเลยใช่ไหมล่ะ หกสิบปีมานี้ข้าหลับไปกับเสียงโรงโม่ทุกคืน", "Listen... do you hear it? No, you don't. For sixty years the mill has rumbled me to sleep."],
  go:       ["ไปถามคนโม่แป้งให้ข้าทีเถอะ แพนด้าแดงที่กระดานภารกิจจะบอกทางไปโรงสีเงียบให้เอง", "Go and ask the miller why. The red panda at the mission board knows the way to the Silent Mill."],
  thanks:   ["Pebblit หรอกรึ! ข้านึกว่าหูข้าตึงเสียอีก ไปรับรางวัลที่ Mimi เถิด", "Pebblits, was it! And I thought it was my ears. Mimi has your reward."],
  stranger: ["ผู้เฒ่าคงเป็นห่วงแย่ ถ้าผ่านถนนสายหลักก็แวะคุยกับแกก่อนนะ", "The elder must be worried. Do talk to him first, in Main Street."],
  why:      ["ผู้เฒ่าส่งมาหรือ? Pebblit น่ะสิ! มันนึกว่าหินโม่เป็นคุณย่าของมัน เลยไม่ยอมให้ใครหมุน", "The elder sent you? It's the Pebblits! They take my millstone for their grandmother, and won't have her turned."],
  tell:     ["ฝากบอกในเมืองด้วยนะ ว่าอีกไม่นานจะมีแป้งแล้ว", "Tell them in town that there will soon be flour again."],
} as const;

type Talk = Game<keyof typeof texts>;

function* withElder(game: Talk): Steps {
  const elder = game.friend("elder", "elder");
  const { state } = game.quest;
  if (state === 0) yield* game.say(elder, "stopped");
  yield* game.say(elder, state < 2 ? "go" : "thanks");
  game.advanceQuest(1);
}

function* withMiller(game: Talk): Steps {
  const miller = game.friend("miller", "miller");
  const { state } = game.quest;
  if (state === 1) yield* game.say(miller, "why");
  yield* game.say(miller, state === 0 ? "stranger" : "tell");
  game.advanceQuest(2);
}

export default defineScript({
  name: "Q4_Mill",
  texts,
  fields: () => ({}),
  methods: {
    TalkElder: (game) => game.start(game.cutScene(withElder(game))),
    TalkMiller: (game) => game.start(game.cutScene(withMiller(game))),
  },
});
