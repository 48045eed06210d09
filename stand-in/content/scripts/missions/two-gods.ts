// Two Gods: the first of the party is the god of fire, the second the god of wind.
import { keepBody } from "../kit/bodies";
import { defineScript } from "../kit/define";

export default defineScript({
  name: "M992_TwoGods",
  fields: () => ({ _askAt: 0 }),
  methods: {
    Update: (game, self) =>
      keepBody(game, self, game.call("Game.getPlayerSlot") === 2 ? "WindGod_gm" : "FireGod_gm"),
    onDeadPlayer: (game) => game.menuAfterFall(),
  },
});
