// Bug Orchard: the farmer's trees have been taken by bugs of every kind, and by stranger things farther in.
import { defineScript } from "../kit/define";
import type { Game, Steps } from "../kit/game";
import { orchard } from "../siege-places";

// biome-ignore format: a text a line
const texts = {
  owl:    ["หมอนกฮูก", "Doctor Owl"],
  taken:  ["แมลงยึดสวนไปหมดแล้ว! ช่วยไล่ไปสักหกตัวที อย่าให้มันตามมาถึงพวกเรานะ", "Bugs have taken the whole orchard! Drive off six of them, and don't let them follow you to us."],
  advice: ["เริ่มจากตัวลายเหลืองกับรังของมันก่อน ตัวใหญ่ๆ ท้ายสวนน่ะดุมาก เจ็บเมื่อไหร่ก็กลับมาที่หอคอยนี้", "Begin with the yellow ones and their nest. The big ones at the far end bite hard. When it hurts, come back to our tower."],
  call:   ["แมลงสีฟ้าร้องเรียกพวก!", "The blue bug calls for its kin!"],
  burst:  ["ท่อไอน้ำระเบิดแล้ว!", "The steam pipe has burst!"],
} as const;

function* opening(game: Game<keyof typeof texts>): Steps {
  const owl = game.friend("owl2", "owl");
  yield* game.say(owl, "taken");
  yield* game.shot("OrchardView", 2);
  yield* game.say(owl, "advice");
}

export default defineScript({
  name: "M106_BugOrchard",
  spawns: true,
  texts,
  fields: () => ({}),
  methods: {
    SetupActors(game, self) {
      for (const [name, x, z] of orchard.wild) game.spawn(self, name, game.point([x, z]));
    },
    StartGame: (game) => game.cutScene(opening(game)),
    onDeadPlayer: (game) => game.menuAfterFall(),
    onYardCall: (game) => game.notice("call"),
    onZapperPipeExplode: (game) => game.notice("burst"),
  },
});
