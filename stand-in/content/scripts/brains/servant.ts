// The AI of a fallen player whom a bat has raised: it runs at the nearest foe and strikes with its race's plain attack.
import type { Runtime } from "../kit/game";
import { ask, type Body, type Control, controlOf, flatLength, placeOf, wayTo } from "./senses";

declare const given: { readonly race: string; readonly move: string; readonly reach: number };
const { race, move, reach } = given;
const script = `Shadow${race}_AI`;

interface Self {
  cc: Control;
  me: unknown;
  summoner: Body | null;
  AI_state: "hunt" | "none";
}

const sight = 24;
const heel = 3;

export default {
  structs: { [script]: { cc: "CharacterControl", me: race, summoner: "GameObject", AI_state: "text" } },
  types: {
    [script]: {
      Awake(rt: Runtime, self: Self): void {
        self.cc = controlOf(rt, self);
        self.me = ask(rt, "Component.GetComponent", self, race);
      },
      AddAISummoner(_rt: Runtime, self: Self, summoner: Body): void {
        self.summoner = summoner;
      },
      Update(rt: Runtime, self: Self): void {
        const { cc } = self;
        const own = cc.gameObject;
        const foe = ask<Body | null>(rt, "Hate.findClosestEnemy", null, placeOf(own), sight, own.layer);
        const goal = foe ?? (rt.truthy(self.summoner) ? self.summoner : null);
        const way = goal && wayTo(rt, own, placeOf(goal));
        const runs = way !== null && flatLength(way) > (foe ? reach + foe.radius : heel);
        self.AI_state = foe ? "hunt" : "none";
        cc.myAttackTarget = foe;
        cc.actionState = runs ? "run" : "standby";
        cc.moveSpeed = runs ? cc.runSpeed : 0;
        if (runs) cc.vMovement = way;
        else if (foe && cc.isTimeOut("nAttack") <= 0)
          ask(rt, `${race}.RPC_${move}`, self.me, null, way, controlOf(rt, foe).ActorNr, 1);
      },
    },
  },
};
