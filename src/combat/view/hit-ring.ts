// A ring of light that spreads and fades where something lands that has no effect of its own.
import {
  AdditiveBlending,
  CanvasTexture,
  type ColorRepresentation,
  Sprite,
  SpriteMaterial,
  type Vector3,
} from "three";
import type { RenderEngine } from "../../world/engine/engine";

const life = 0.6;
const lightBlue = 0x9fd8ff;
const side = 64;

function ringTexture(): CanvasTexture {
  const canvas = document.createElement("canvas");
  canvas.width = canvas.height = side;
  const context = canvas.getContext("2d");
  if (context) {
    const glow = context.createRadialGradient(side / 2, side / 2, 14, side / 2, side / 2, 31);
    glow.addColorStop(0, "rgba(255,255,255,0)");
    glow.addColorStop(0.7, "rgba(255,255,255,0.9)");
    glow.addColorStop(1, "rgba(255,255,255,0)");
    context.fillStyle = glow;
    context.fillRect(0, 0, side, side);
  }
  return new CanvasTexture(canvas);
}

export function hitRing(
  engine: Pick<RenderEngine, "scene" | "onUpdate"> | null | undefined,
  point: Readonly<Vector3> | null | undefined,
  color: ColorRepresentation = lightBlue,
  size = 3,
): void {
  if (!engine || !point) return;
  const map = ringTexture();
  const material = new SpriteMaterial({
    map,
    color,
    transparent: true,
    depthWrite: false,
    blending: AdditiveBlending,
  });
  const sprite = new Sprite(material);
  sprite.position.set(point.x, point.y + 0.9, point.z);
  sprite.scale.setScalar(0.4 * size);
  sprite.renderOrder = 6;
  engine.scene.add(sprite);
  let age = 0;
  const stop = engine.onUpdate((dt) => {
    age += dt;
    const part = age / life;
    sprite.scale.setScalar(size * (0.4 + 1.4 * part));
    material.opacity = 1 - part * part;
    if (part < 1) return;
    stop();
    sprite.removeFromParent();
    map.dispose();
    material.dispose();
  });
}
