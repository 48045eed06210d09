// A school of fish on its way round the path. The mission's script tells it the time that the party has agreed on.
import { swimScript } from "../../../../src/game/rules/swim-script";
import { pathLeg, pathMarkers, pathPoint } from "../../missions/deep-plan";
import { defineScript } from "../kit/define";

export default defineScript({
  name: swimScript.march,
  fields: () => ({
    mID: 0,
    mLife: 1,
    mSpeed: 3,
    mAnnoniteMarchType: 0,
    from: 0,
    [swimScript.pathIndex]: 0,
    [swimScript.heading]: null as unknown,
  }),
  methods: {
    SwimTo(game, self, seconds: number) {
      const way = self.from + (self.mSpeed * seconds) / pathLeg;
      const transform = game.call("Component.get_transform", self);
      const heading = game.make("Vector3", ...pathPoint(way + 0.5));
      game.call("Transform.set_position", transform, game.make("Vector3", ...pathPoint(way)));
      game.call("Transform.LookAt", transform, heading);
      self[swimScript.pathIndex] = Math.round(way) % pathMarkers;
      self[swimScript.heading] = heading;
    },
    OnHit(_, self) {
      self.mLife -= 1;
    },
    OnDead(_, self) {
      self.mLife = 0;
    },
  },
});
