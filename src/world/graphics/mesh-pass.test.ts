import { BoxGeometry, Color, MeshLambertMaterial, Scene, SkinnedMesh, Texture } from "three";
import { expect, it } from "vitest";
import { Settings } from "../../core/settings";
import { hitGlow } from "../body/crowd";
import { MeshPass } from "./mesh-pass";

it("lets characters glow at night, but leaves the flash of a hit as it is", () => {
  Settings.sceneLight = false;
  const characters = [new Color(0), hitGlow].map(
    (emissive) =>
      new SkinnedMesh(new BoxGeometry(), new MeshLambertMaterial({ map: new Texture(), emissive })),
  );
  new MeshPass().run(new Scene().add(...characters), "off", 0);
  expect(characters.map(({ material }) => material.emissive.toArray())).toEqual([
    [0.85, 0.85, 0.85],
    hitGlow.toArray(),
  ]);
});
