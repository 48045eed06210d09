// A button that is one of the skin's pictures.
import { makeButton, makeImage } from "../../kit/elements";
import { skinImage } from "../../kit/skin";
import { type Place, placeAt } from "./placing";
import { tellWhenHeld } from "./tooltip";
import "./skin-button.css";

/** Its picture with "_h" shows under the pointer. */
export function skinButton(
  skin: string,
  place: Place,
  title: string,
  onClick: () => void,
): HTMLButtonElement {
  const button = placeAt(makeButton("skinbtn"), place);
  tellWhenHeld(button).title = title;
  button.append(makeImage(skinImage(skin)), makeImage(skinImage(`${skin}_h`), "over"));
  button.addEventListener("click", onClick);
  return button;
}
