// Textures of picture files.
import { Texture } from "three";
import { openPicture } from "../../core/assets/pictures";

/** Has no image until its picture has come. */
export function fileTexture(address: string): Texture {
  const texture = new Texture();
  const image = openPicture(address);
  image.addEventListener("load", () => {
    texture.image = image;
    texture.needsUpdate = true;
  });
  return texture;
}
