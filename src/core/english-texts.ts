// The English texts of lang/en as one table. Only an English page downloads this file.
import core from "../../lang/en/core.json";
import economy from "../../lang/en/economy.json";
import events from "../../lang/en/events.json";
import hud from "../../lang/en/hud.json";
import lobby from "../../lang/en/lobby.json";
import misc from "../../lang/en/misc.json";
import panel from "../../lang/en/panel.json";
import signs from "../../lang/en/signs.json";
import system from "../../lang/en/system.json";
import windows from "../../lang/en/windows.json";

/** From the Thai source text to the English one. */
export const englishTexts = {
  ...core,
  ...economy,
  ...events,
  ...hud,
  ...lobby,
  ...misc,
  ...panel,
  ...signs,
  ...system,
  ...windows,
};
