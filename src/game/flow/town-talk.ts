// Somebody of the town greets a player who talks to him.
import { random, randomInt } from "../../core/random";
import { englishOn } from "../../core/text";
import { playVoice } from "../../world/npc-voice";
import type { PlayerController } from "../../world/player/controller";
import { yawOf } from "../../world/space";
import { guiLine, npcVoiceLines } from "../rules/npc-lines";
import { npcTitle } from "../rules/npc-names";
import type { Client } from "./client";
import type { TownNpc } from "./town-interaction";

const voiceDelay = 0.5;

export function greetBy({ game, hud }: Client, player: PlayerController, npc: TownNpc): void {
  player.target = null;
  player.yaw = yawOf(npc.at.x - player.pos.x, npc.at.z - player.pos.z);
  const own = npc.say?.[randomInt(0, (npc.say?.length ?? 1) - 1, random)];
  if (own) {
    hud.chatText("area", npcTitle(npc), englishOn ? own[1] : own[0], true);
    return;
  }
  const lines =
    npc.gui && npcVoiceLines(npc.gui, npc.type, (skill) => game.ch?.skills.includes(skill) ?? false);
  if (!npc.gui || !lines) return;
  const [id, voice] = lines.greet;
  const text = guiLine(npc.gui, id);
  if (text) hud.chatText("area", lines.name ?? npcTitle(npc), text, true);
  playVoice(voice, voiceDelay);
}
