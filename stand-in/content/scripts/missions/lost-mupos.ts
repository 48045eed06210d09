// Lost Mupos: five of them have strayed, run from whoever prods them, and belong in the pen.
import { headline } from "../kit/controls";
import { defineScript } from "../kit/define";
import type { Game, Steps } from "../kit/game";
import { pasture } from "../places";

// biome-ignore format: a text a line
const texts = {
  milo:   ["Milo", "Milo"],
  gone:   ["ฉันงีบไปแป๊บเดียวเอง มูโปหลุดออกจากคอกหมดเลย!", "I only closed my eyes for a moment, and all my Mupos are out!"],
  how:    ["แตะมันเบาๆ มันจะวิ่งหนีจากเธอ อ้อมไปข้างหลังแล้วต้อนเข้ากลางคอกทีนะ เบาๆ นะ!", "Give one a tap and it runs away from you. Get behind them and drive them to the middle of the pen. Gently!"],
  penned: ["มูโปในคอก", "Mupos in the pen"],
} as const;

/** Metres from the pen's middle. */
const pennedWithin = 9;
/** Seconds. */
const mendEvery = 1;
// biome-ignore format: a spot a pair
const strays = [[-7, -6], [-2, -8], [-8, 0], [-1, -1], [3, -4]] as const;

function* opening(game: Game<keyof typeof texts>): Steps {
  const milo = game.friend("milo", "milo");
  yield* game.say(milo, "gone");
  yield* game.shot("PenView", 2);
  yield* game.say(milo, "how");
}

export default defineScript({
  name: "M102_LostMupos",
  spawns: true,
  texts,
  fields: () => ({ _inside: 0, _living: 0, _told: false, _mendAt: 0 }),
  methods: {
    SetupActors(game, self) {
      for (const spot of strays) game.spawn(self, "Mupo1", game.point(spot, pasture.ground));
    },
    StartGame: (game) => game.cutScene(opening(game)),
    onDeadPlayer: (game) => game.menuAfterFall(),
    onActorDead(game) {
      if (game.foes.length === 0) game.tell("lost");
    },
    Update(game, self) {
      // They soon get over a prod. A strong hero would else have worn them out on the way.
      if (game.time >= self._mendAt) {
        self._mendAt = game.time + mendEvery;
        for (const mupo of game.foes) {
          const body = game.part(mupo, "CharacterControl");
          if (Number(body["hp"]) > 0) body["hp"] = body["mhp"];
        }
      }
      const [x, z] = pasture.pen;
      const places = game.foes.map((mupo) => game.placeOf(mupo));
      self._living = places.length;
      self._inside = places.filter((at) => Math.hypot(at.x - x, at.z - z) <= pennedWithin).length;
      if (self._told || self._living === 0 || self._inside < self._living) return;
      self._told = true;
      game.tell("penned");
    },
    OnGUI(game, self) {
      if (game.running) headline(game, `${game.text("penned")} ${self._inside}/${self._living}`);
    },
  },
});
