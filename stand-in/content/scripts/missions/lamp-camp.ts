// Lamp Camp, by day and by night: the king of the stones wants the camp's lamp put out, and a badger stands before it.
import { playersTeam } from "../../../../src/game/rules/sides";
import { headline } from "../kit/controls";
import { defineScript } from "../kit/define";
import type { Game, Steps } from "../kit/game";
import { lampCamp } from "../siege-places";

// biome-ignore format: a text a line
const texts = {
  guard:  ["Camp Guard", "Camp Guard"],
  king:   ["Pebblit King", "Pebblit King"],
  alarm:  ["มาได้จังหวะพอดี! ถ้าตะเกียงดวงนี้ดับ คนเดินทางจะหาค่ายไม่เจออีกเลย", "You come just in time! If this lamp goes out, no traveler will ever find the camp again."],
  threat: ["แสงนั่นทำข้านอนไม่หลับมาร้อยปีแล้ว! เดี๋ยวข้าจะไปเหยียบมันเอง", "That light has kept me awake for a hundred years! I shall come and sit on it."],
  advice: ["รอให้มันเดินพ้นหอคอยของมันก่อน เห็นวงแดงบนพื้นเมื่อไหร่ให้รีบหลบ!", "Let him come out from under his tower. And when you see a red ring on the ground, jump clear!"],
  lamp:   ["ตะเกียงของค่าย", "The camp's lamp"],
} as const;

function* opening(game: Game<keyof typeof texts>): Steps {
  const guard = game.friend("keeper", "guard");
  yield* game.say(guard, "alarm");
  yield* game.shot("KingView", 2);
  yield* game.say({ portrait: "none", name: game.text("king"), bar: 2 }, "threat");
  yield* game.say(guard, "advice");
}

export default defineScript({
  name: "M941_LampCamp",
  spawns: true,
  texts,
  fields: () => ({}),
  methods: {
    // One who stood in the map would stay scenery.
    SetupActors: (game, self) => game.spawn(self, "CampGuard", game.point(lampCamp.guard), playersTeam),
    StartGame: (game) => game.cutScene(opening(game)),
    onDeadPlayer: (game) => game.menuAfterFall(),
    OnGUI(game) {
      const lamp = game.running && game.find("CampLamp");
      if (!lamp) return;
      const { hp, mhp } = game.part(lamp, "CharacterControl");
      headline(game, `${game.text("lamp")} ${Math.ceil((100 * Number(hp)) / Number(mhp))}%`);
    },
  },
});
