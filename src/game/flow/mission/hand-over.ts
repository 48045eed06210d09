// The end of a run: the jingle, and the window that tells how it went.
import { showReleaseSpiritMenu } from "../../../ui/mission/death-menus";
import { audioPlayer } from "../../../world/sound/audio";
import type { MissionResult } from "../../rules/mission-result";
import type { Client } from "../client";

export async function handOverResult(_client: Client, _code: number, result: MissionResult): Promise<void> {
  showReleaseSpiritMenu(null);
  audioPlayer.music(`Sound/Jingle/${result.win ? "MissionComplete" : "MissionFail"}`, { loop: false });
}
