// Says that an NPC's service is none of this client's.
import { translate } from "../../../core/text";
import { makeElement } from "../../kit/elements";
import { GameWindow } from "../shared/game-window";
import "./town-windows.css";

export class NotInBrowserWindow extends GameWindow {
  constructor(title: string, what: string) {
    super(title);
    this.root.classList.add("textwin");
    this.body.append(
      makeElement("p", null, translate("{what} ยังไม่เปิดในเวอร์ชันเบราว์เซอร์", { what })),
      makeElement("p", "muted", translate("ใช้งานได้ในตัวเกมปกติ (Desktop client) ระหว่างนี้")),
    );
  }
}
