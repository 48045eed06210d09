// Puts the skin's pictures on the creation screen. Every control also works and shows without them.

import { keepLoading, loadIfThere } from "../../../core/assets/load-retry";
import { loadPicture } from "../../../core/assets/pictures";
import { setVariable } from "../../../ui/kit/show";
import { skinImage } from "../../../ui/kit/skin";

export const createImage = (name: string): string => skinImage(`lobby/createchar/${name}`);

const arrived = new Map<string, Promise<true | null>>();

/** Whether a picture can be had. */
export const hasPicture = async (source: string): Promise<boolean> =>
  (await keepLoading(() => loadIfThere(arrived, source, () => loadPicture(source).then(() => true)))) !==
  null;

/** Shows a picture, or hides the image while there is none. Tells whether there is one. */
export async function showPicture(image: HTMLImageElement, source: string): Promise<boolean> {
  image.dataset["wanted"] = source;
  const there = await hasPicture(source);
  // Another picture may have been asked for meanwhile.
  if (image.dataset["wanted"] !== source) return there;
  image.classList.toggle("missing", !there);
  if (there) image.src = source;
  else image.removeAttribute("src");
  return there;
}

/**
 * Draws a button as a picture, with another one under the pointer; where there is only one of them, as that one. A word on
 * it stays the page's own text.
 */
export async function drawButton(button: HTMLElement, name: string): Promise<void> {
  const source = createImage(name);
  const hovered = createImage(`${name}_h`);
  const [there, hoverThere] = await Promise.all([hasPicture(source), hasPicture(hovered)]);
  if (!there && !hoverThere) return;
  setVariable(button, "--n", `url("${there ? source : hovered}")`);
  setVariable(button, "--h", `url("${hoverThere ? hovered : source}")`);
  button.classList.add("drawn");
}
