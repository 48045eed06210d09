// A rabbit's stall is the one skill that works in a town: he sits down on a rug, and the window of his stall opens.
import { ownValue } from "../../../core/read";
import { Scope } from "../../../core/scope";
import { translate } from "../../../core/text";
import { raceSkills } from "../../../ui/windows/character/skills/skill-commands";
import { placeStallMat, stallClosed, stallHold, stallTimeline } from "../../../world/items/stall-mat";
import { stallScenes } from "../../rules/economy/stalls";
import type { Client, TownRecord } from "../client";
import { currentEntry } from "../place-entry";
import { emotePlayer } from "./emotes";

/** Lasts as long as the pose. */
let sitting: Scope | null = null;

/** True when the skill is that one. */
export function openRabbitStall(client: Client, id: number): boolean {
  const { game, state, hud, flow } = client;
  const { ch, data } = game;
  const { town } = state;
  if (!town || ch?.race !== "rab" || ownValue(raceSkills(data, "rab"), id)?.anim !== "mall") return false;
  if (!ch.skills.includes(id)) return true;
  const pose = sitDown(client, town, ch.skin, id);
  if (!stallScenes.has(town.scene)) hud.gameMessage(translate("เปิดแผงขายของในบริเวณนี้ไม่ได้"));
  else
    void flow.openWindow("stalls", { tab: "mine" }).then((window) => window?.scope.add(() => pose.dispose()));
  return true;
}

function sitDown(client: Client, town: TownRecord, skin: number, skill: number): Scope {
  const { engine, state } = client;
  const { player } = town;
  const emotes = emotePlayer(client);
  const pose = new Scope();
  sitting?.dispose();
  sitting = pose;
  currentEntry()?.scope.add(() => pose.dispose());
  player.playSkill(stallTimeline, { hold: stallHold });
  const { run } = player.motion;
  emotes.send(skill, player);
  pose.add(placeStallMat(town.effects(), engine.scene, player.pos, player.yaw, skin));
  pose.add(
    engine.onUpdate(() => {
      if (player.motion.run !== run) pose.dispose();
    }),
  );
  pose.add(() => {
    if (player.motion.run === run) player.stopSkill();
    if (state.town === town) emotes.send(stallClosed, player);
  });
  return pose;
}
