// Water Fight: whoever gets wet gives the other team a point.
import { layerOfTeam } from "../../../../src/game/rules/sides";
import { defineScript } from "../kit/define";

/** The layers of the two teams. */
const [firstTeam, secondTeam] = [layerOfTeam(1), layerOfTeam(2)];

export default defineScript({
  name: "M967_WaterFight",
  fields: () => ({}),
  methods: {
    // Only the thrower's page hears of a hit. A ball that bursts close by wets him and his friends, too.
    onWaterBallHit(game, _self, layer: number) {
      if (layer === game.call("GameObject.get_layer", game.player)) return;
      if (layer === firstTeam || layer === secondTeam) game.tell("splash", [layer === firstTeam ? 2 : 1, 1]);
    },
  },
});
