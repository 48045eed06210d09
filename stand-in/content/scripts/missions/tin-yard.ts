// Tin Yard: everybody drives a GallonBot, which has to be wound up again every two minutes.
import { keepBody } from "../kit/bodies";
import { defineScript } from "../kit/define";

const texts = {
  hello: [
    "ตีให้ได้ 50 SP แล้วกดค้างใส่หุ่นตรงหน้าเพื่อใช้สว่าน",
    "Strike until you have 50 SP, then hold the button to drill the post ahead.",
  ],
} as const;

export default defineScript({
  name: "M801_TinYard",
  texts,
  fields: () => ({ _askAt: 0 }),
  methods: {
    StartGame: (game) => game.notice("hello"),
    Update: (game, self) => keepBody(game, self, "GallonBot", 120),
    onDeadPlayer: (game) => game.menuAfterFall(),
  },
});
