// A rack of tridents, from which whoever swims by fills his hands.
import { swimScript } from "../../../../src/game/rules/swim-script";
import { defineScript } from "../kit/define";

const reach = 5;

export default defineScript({
  name: swimScript.pickUp,
  fields: () => ({ _near: false }),
  methods: {
    Update(game, self) {
      const transform = game.call("Component.get_transform", self);
      const near =
        game.call<number>("Vector3.Distance", null, game.placeOf(transform), game.placeOf(game.player)) <
        reach;
      game.call("Transform.Rotate", transform, 0, 60 * game.call<number>("Time.get_deltaTime"), 0);
      if (near && !self._near) game.call("GameObject.SendMessage", game.camera, "Refill");
      self._near = near;
    },
  },
});
