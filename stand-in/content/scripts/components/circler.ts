// Walks its object round and round a spot.
import { defineScript } from "../kit/define";

export default defineScript({
  name: "Circler",
  /** The speed is in radians a second. */
  fields: () => ({ centre: [0, 0], radius: 3, speed: 0.5 }),
  methods: {
    Update(game, self) {
      const { centre, radius, speed } = self;
      const at = (angle: number) =>
        game.point([centre[0] + radius * Math.cos(angle), centre[1] + radius * Math.sin(angle)]);
      const transform = game.call("Component.get_transform", self);
      game.call("Transform.set_position", transform, at(game.time * speed));
      game.call("Transform.LookAt", transform, at(game.time * speed + 0.1));
    },
  },
});
