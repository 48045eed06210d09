// Action Yard: its keeper shows the party round, sets a small trial without charged attacks, and opens the way out.
import { button, plate, screenSize } from "../kit/controls";
import { defineScript } from "../kit/define";
import { type Game, narrator, type Steps } from "../kit/game";

// biome-ignore format: a text a line
const texts = {
  keeper:  ["ผู้ดูแลลาน", "Yard Keeper"],
  heckler: ["เสียงจากกรง", "A Voice from the Cages"],
  arrive:  ["เลยโรงสีไปมีลานกว้าง ที่เหล่านักผจญภัยมาลองแรงกัน", "Beyond the mill lies a wide yard, where adventurers try their strength."],
  hold:    ["กดปุ่มโจมตีค้างไว้เพื่อชาร์จ แล้วปล่อย แต่ละเผ่ามีท่าของตัวเอง ถนนมีไว้ให้พาหนะ ส่วนเนินนั่นมีไว้ตั้งปืนใหญ่", "Hold the attack button to charge, then let go: each race has its own move. The road is for mounts, the hill for cannons."],
  taunt:   ["พวกเราเก้าตัวเชียวนะ! เจ้าไม่มีทางหาเจอครบหรอก", "Nine of us, mind! You will never find us all."],
  offer:   ["อยากรู้ไหมว่าถ้าไม่มีท่าชาร์จจะเป็นยังไง? แค่สิบวินาทีเอง แล้วประตูข้างหลังฉันจะเปิดให้", "Care to feel what it is like without your charge? Ten seconds only. After that, the gate behind me is open to you."],
  choose:  ["จะตอบว่าอย่างไร?", "What do you say?"],
  eager:   ["[Y] เอาเลย", "[Y] Gladly"],
  wary:    ["[N] ไม่ค่อยอยาก", "[N] Rather not"],
  good:    ["ใจสู้ดีมาก เริ่มนับล่ะนะ", "That's the spirit. I am counting."],
  anyway:  ["ใครๆ ก็พูดแบบนั้น เริ่มนับล่ะนะ", "So they all say. I am counting."],
  back:    ["ใช้ท่าชาร์จได้อีกครั้งแล้ว", "Your charged attack is back."],
  closed:  ["คุยกับผู้ดูแลลานก่อนออกไป", "Speak to the keeper before you leave."],
} as const;

type Yard = Game<keyof typeof texts>;

interface Fields {
  /** The keeper has been heard out. */
  mayLeave: number;
  _asking: boolean;
  _answer: "good" | "anyway" | null;
  _trialEnd: number;
}

const keys = { y: 121, n: 110 };
/** Seconds. Whoever gives no answer has said no. */
const patience = 12;
const trial = 10;

const keeperOf = (game: Yard) => game.friend("tomo", "keeper");

function* opening(game: Yard): Steps {
  yield* game.say(narrator, "arrive");
  yield* game.shot("YardView", 3);
  yield* game.say(keeperOf(game), "hold");
  // Nobody has ever seen him, so he has no picture.
  yield* game.say({ portrait: "heckler", name: game.text("heckler"), bar: 2 }, "taunt");
  game.call("StoryGui.close");
  yield* game.shot("RoadView", 1);
  yield game.wait(3);
}

function* question(game: Yard, self: Fields): Steps {
  yield* game.say(keeperOf(game), "offer");
  game.call("StoryGui.close");
  const end = game.time + patience;
  self._answer = null;
  self._asking = true;
  while (!self._answer && game.time < end) {
    yield null;
    if (game.call("Input.GetKeyDown", null, keys.y)) self._answer = "good";
    if (game.call("Input.GetKeyDown", null, keys.n)) self._answer = "anyway";
  }
  self._asking = false;
  yield* game.say(keeperOf(game), self._answer ?? "anyway");
}

export default defineScript({
  name: "M104_ActionYard",
  texts,
  fields: (): Fields => ({ mayLeave: 0, _asking: false, _answer: null, _trialEnd: 0 }),
  methods: {
    onCreatePlayer: (game) => game.cutScene(opening(game)),
    onDeadPlayer: (game) => game.menuAfterFall(),
    *TalkKeeper(game, self): Steps {
      yield* game.cutScene(question(game, self));
      self.mayLeave = 1;
      self._trialEnd = game.time + trial;
      game.call("GameGui.enableChargeAttack", null, 0);
    },
    Update(game, self) {
      if (self._trialEnd === 0 || game.time < self._trialEnd) return;
      self._trialEnd = 0;
      game.call("GameGui.enableChargeAttack", null, 1);
      game.notice("back");
    },
    LeaveYard(game, self, who: unknown) {
      if (!game.isPlayer(who)) return;
      if (self.mayLeave) game.tell("left");
      else game.notice("closed");
    },
    OnGUI(game, self) {
      if (!self._asking) return;
      const [width, height] = screenSize(game);
      const [middle, top] = [width / 2, 0.55 * height];
      const eager = game.text("eager").replace("Y", game.keyName(keys.y, "Y"));
      const wary = game.text("wary").replace("N", game.keyName(keys.n, "N"));
      plate(game, [middle - 165, top, 330, 40], game.text("choose"));
      if (button(game, [middle - 165, top + 46, 160, 40], eager)) self._answer = "good";
      if (button(game, [middle + 5, top + 46, 160, 40], wary)) self._answer = "anyway";
    },
  },
});
