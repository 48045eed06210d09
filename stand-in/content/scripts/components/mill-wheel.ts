// The mill's wheel: it turns, and four times as fast for a player who stands by it.
import { defineScript } from "../kit/define";

export default defineScript({
  name: "MillWheel",
  fields: () => ({ speed: 20, fast: 0, creak: null as unknown }),
  methods: {
    Update(game, self) {
      const turn = self.speed * (self.fast ? 4 : 1) * game.call<number>("Time.get_deltaTime");
      game.call("Transform.Rotate", game.call("Component.get_transform", self), 0, 0, turn);
    },
    OnTriggerEnter(game, self, other: unknown) {
      if (!game.isPlayer(other)) return;
      self.fast = 1;
      game.call("AudioSource.PlayOneShot", game.call("Component.get_audio", self), self.creak, 1);
    },
    OnTriggerExit(game, self, other: unknown) {
      if (game.isPlayer(other)) self.fast = 0;
    },
  },
});
