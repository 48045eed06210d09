// Sky Ring: the golden king takes to the air, along the markers that lie beside this script.
import { defineScript } from "../kit/define";

// biome-ignore format: a text a line
const texts = {
  hint: ["Golden King Bug บินขึ้นฟ้าแล้ว ยิงให้เจ็บแล้วมันจะร่วงลงมา หรือรอจนมันลงมาเอง", "The golden king is in the air. Hurt him up there, or wait until he comes down."],
} as const;

/** Metres above the player. */
const highUp = 3;

export default defineScript({
  name: "M946_SkyRing",
  spawns: true,
  texts,
  fields: () => ({ flies: false }),
  methods: {
    Update(game, self) {
      const ground = game.placeOf(game.player).y;
      const flies = game.foes.some((king) => game.placeOf(king).y > ground + highUp);
      if (flies && !self.flies) game.notice("hint");
      self.flies = flies;
    },
    onDeadPlayer: (game) => game.menuAfterFall(),
  },
});
