// Sky Ring: the golden king takes to the air, along the markers that lie beside this script.
import { defineScript } from "../kit/define";

// biome-ignore format: a text a line
const texts = {
  hint: ["Golden King Bug จะบินขึ้นฟ้า ยิงให้เจ็บแล้วมันจะร่วงลงมา", "The golden king will take to the air. Hurt him up there, and he comes down."],
} as const;

export default defineScript({
  name: "M946_SkyRing",
  spawns: true,
  texts,
  fields: () => ({}),
  methods: {
    StartGame: (game) => game.notice("hint"),
    onDeadPlayer: (game) => game.menuAfterFall(),
  },
});
