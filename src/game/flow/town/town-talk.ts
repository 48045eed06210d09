// Talking to the people of a town: they answer in the talk box, and the player stands still for it.
import { pageClock, type TimerId } from "../../../core/clock";
import type { Scope } from "../../../core/scope";
import { translate } from "../../../core/text";
import { bodyClasses } from "../../../ui/kit/class-names";
import { isTyping, keyRanks, onKeyDown } from "../../../ui/kit/key-stack";
import { StoryBox } from "../../../ui/story/story-box";
import type { PlayerController } from "../../../world/player/controller";
import { playVoice } from "../../../world/sound/npc-voice";
import { yawOf } from "../../../world/space";
import { guiLine, npcVoiceLines } from "../../rules/npcs/npc-lines";
import { guiName, npcTitle } from "../../rules/npcs/npc-names";
import { craftRefusal, isProp, npcPortraitKey, npcSay } from "../../rules/npcs/npc-talk";
import type { Client } from "../client";
import type { TownNpc } from "./town-interaction";

/** Seconds. */
const voiceDelay = 0.5;
/** How long a line stays that nobody clicks away. */
const readingTime = 5000;

export interface TownTalk {
  talk(npc: TownNpc): void;
}

/** Lets the player talk until the scope ends. */
export function openTownTalk(client: Client, player: PlayerController, scope: Scope): TownTalk {
  const { engine, game, hud } = client;
  const box = new StoryBox(end);
  let timer: TimerId | null = null;
  scope.add(() => {
    end();
    box.dispose();
  });

  function hold(talking: boolean): void {
    player.enabled = !talking;
    document.body.classList.toggle(bodyClasses.talking, talking);
  }

  function end(): void {
    pageClock.clearTimeout(timer);
    box.hide();
    hold(false);
  }

  function showLine(npc: TownNpc, name: string, text: string): void {
    pageClock.clearTimeout(timer);
    hold(true);
    const prop = isProp(npc);
    box.show(prop ? null : npcPortraitKey(npc.shop ?? npc.name, npc.gui), name, text, prop ? 0 : 1);
  }

  box.onTyped = () => {
    timer = pageClock.setTimeout(end, readingTime);
  };
  box.box.addEventListener("click", () => {
    if (!box.typing) end();
  });
  scope.add(
    onKeyDown(keyRanks.list, (event) => {
      if (event.key !== "Escape" || !box.args || isTyping(event.target)) return false;
      end();
      return true;
    }),
  );
  // A press on the town goes on with the line instead of walking there.
  let taken = false;
  const onTown = (event: Event): boolean => event.target === engine.canvas;
  for (const type of ["pointerdown", "pointerup", "click"] as const)
    scope.listen(
      window,
      type,
      (event: MouseEvent) => {
        if (type === "pointerdown") taken = event.button === 0 && onTown(event) && box.next();
        if (taken) event.stopImmediatePropagation();
        if (type === "click") taken = false;
      },
      true,
    );

  return {
    talk(npc) {
      if (box.args) return;
      player.target = null;
      player.yaw = yawOf(npc.at.x - player.pos.x, npc.at.z - player.pos.z);
      const { race = "", skills = [] } = game.ch ?? {};
      const refusal = craftRefusal(npc, race, skills);
      if (refusal !== null) {
        if (refusal) hud.gameMessage(refusal);
        return;
      }
      const own = npcSay(npc);
      if (own) {
        showLine(npc, npcTitle(npc), own);
        return;
      }
      const lines = npc.gui && npcVoiceLines(npc.gui, npc.type, (skill) => skills.includes(skill));
      const greeting = npc.gui && lines ? guiLine(npc.gui, lines.greet[0]) : null;
      if (lines && greeting) {
        showLine(npc, lines.name ?? npcTitle(npc), greeting);
        playVoice(lines.greet[1], voiceDelay);
        return;
      }
      const name = npcTitle(npc);
      const what = guiName(npc.gui) ?? name;
      if (npc.gui || npc.handler === "UseLifeAltar")
        hud.gameMessage(translate("{what} ยังไม่เปิดในเวอร์ชันเบราว์เซอร์", { what }));
      else client.chat?.system(translate("{name} ไม่ได้พูดอะไร", { name }));
    },
  };
}
