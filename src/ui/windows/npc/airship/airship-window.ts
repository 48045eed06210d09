// The airship: a map that slides to one camp after the other, its ticket, and the take-off.
import { groupDigits } from "../../../../core/numbers";
import { englishOn, translate } from "../../../../core/text";
import { airshipCamps } from "../../../../game/rules/economy/airship";
import { makeElement } from "../../../kit/elements";
import { guiSound } from "../../../kit/gui-sound";
import { worldMapCorner, worldMapSize } from "../../settings/geometry";
import { placeAt, placedImage, placedText } from "../../shared/placing";
import type { NpcWindowContext } from "../kit/context";
import { hotButton } from "../kit/controls";
import { type Layer, NpcGuiWindow } from "../kit/npc-window";
import { airshipPlaces as at } from "./geometry";
import "./airship.css";

export interface AirshipOptions {
  readonly npc: string;
  readonly ctx: NpcWindowContext;
  /** The town that the player is in, and the one that is shown first. */
  readonly here: number;
  readonly to?: number | null;
  townName(id: number): string;
  onGo(town: number, fare: number): void;
}

const skin = `transport/${englishOn ? "english" : "thai"}`;

export class AirshipWindow extends NpcGuiWindow {
  private stop: number;
  private readonly map = placedImage("gamewindow/optionmenu/worldmap", [0, 0, worldMapSize, worldMapSize]);
  private readonly pointer = makeElement("div");
  private readonly campName = placedText("", [14, 31, 156, 20], "ng-line small bold");

  constructor(private readonly flight: AirshipOptions) {
    const [x, y, width, height] = at.background;
    super({
      title: flight.npc,
      width,
      centre: 300,
      bg: [`${skin}/transportwindow`, x, width, height, y],
      portrait: ["pilotmole", 438, 428, 596],
      close: [...at.close, "transport/button_close_h"],
      notice: at.notice,
      used: at.used,
      ctx: flight.ctx,
    });
    this.stop = Math.max(
      0,
      airshipCamps.findIndex(({ town }) => town === flight.to),
    );
    const view = placeAt(makeElement("div", "ng-mapview"), at.mapView);
    this.pointer.append(placedImage("gamewindow/optionmenu/mappointer", [0, 3, 170, 62]), this.campName);
    view.append(this.map, this.pointer);
    this.frame.prepend(view);
    this.render();
  }

  protected draw(layer: Layer): void {
    const { town, fare, x, y, ticket } = airshipCamps[this.stop];
    const [left, top] = worldMapCorner(x, y);
    placeAt(this.map, [left, top]);
    placeAt(this.pointer, [x + left, y + top]);
    this.campName.textContent = this.flight.townName(town);
    const step = (by: number) => (): void => {
      guiSound("shuffle");
      this.stop = (this.stop + by + airshipCamps.length) % airshipCamps.length;
      this.render();
    };
    if (ticket) layer.push(placedImage(`${skin}/ticket_${ticket}`, at.ticket));
    const price = fare > 0 ? `${groupDigits(fare)}g` : translate("ฟรี");
    layer.push(
      hotButton(at.previous, "transport/button_left_h", step(-1), translate("ก่อนหน้า")),
      hotButton(at.next, "transport/button_right_h", step(1), translate("ถัดไป")),
      hotButton(at.takeOff, "transport/button_takeoff_h", () => this.takeOff(), `Take Off (${price})`),
    );
  }

  private takeOff(): void {
    guiSound("beep");
    const { town, fare } = airshipCamps[this.stop];
    if (fare > this.gil || town === this.flight.here) {
      this.notice(fare > this.gil ? "Not enough gil" : "You are already there!", 1);
      guiSound("toggle");
      return;
    }
    this.quiet = true;
    this.close();
    this.flight.onGo(town, fare);
  }
}
