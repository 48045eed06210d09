// The way from a town back to the account's characters.
import { translate } from "../../../core/text";
import { sidePanel } from "../character/side-panel";
import type { Client } from "../client";
import { showLoading } from "../page/screens";

export async function backToLobby({ session, flow }: Client): Promise<void> {
  flow.leaveWorld();
  sidePanel.window?.close();
  showLoading(translate("กำลังโหลด..."));
  try {
    // Only a new log-in takes the character out of play.
    await session.relog();
    await flow.showCharacterList();
  } catch {
    location.reload();
  }
}
