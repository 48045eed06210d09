// Snow around the camera. The flakes stay where they are in the world, while the box that holds them follows the view.
import { BufferAttribute, BufferGeometry, CanvasTexture, Points, PointsMaterial, Vector3 } from "three";
import { random } from "../../core/random";
import type { RenderEngine } from "../engine/engine";

const snowFlakeCount = 2000;
/** The box in metres: this far to each side of the camera, and this high. */
const reach = 13;
const height = 14;
const fallSpeed = 1.4;
const sway = 0.6;

export interface SnowField {
  /** Once a frame; nothing is seen and done while it is off. */
  update(dt: number, on: boolean): void;
}

function flakePicture(): CanvasTexture {
  const canvas = document.createElement("canvas");
  canvas.width = canvas.height = 32;
  const on = canvas.getContext("2d");
  if (on) {
    const light = on.createRadialGradient(16, 16, 0, 16, 16, 16);
    light.addColorStop(0, "rgba(255,255,255,1)");
    light.addColorStop(0.5, "rgba(255,255,255,0.6)");
    light.addColorStop(1, "rgba(255,255,255,0)");
    on.fillStyle = light;
    on.fillRect(0, 0, 32, 32);
  }
  return new CanvasTexture(canvas);
}

/** Brings a flake that has left the box in again on the other side. */
const wrapped = (place: number, low: number, high: number): number =>
  place < low ? place + high - low : place > high ? place - high + low : place;

export function snowField(engine: Pick<RenderEngine, "scene" | "camera">): SnowField {
  const places = new Float32Array(3 * snowFlakeCount);
  const phases = new Float32Array(snowFlakeCount);
  for (let i = 0; i < snowFlakeCount; i++) {
    places[3 * i] = (2 * random() - 1) * reach;
    places[3 * i + 1] = random() * height;
    places[3 * i + 2] = (2 * random() - 1) * reach;
    phases[i] = random() * 2 * Math.PI;
  }
  const attribute = new BufferAttribute(places, 3);
  const flakes = new Points(
    new BufferGeometry().setAttribute("position", attribute),
    new PointsMaterial({ map: flakePicture(), size: 0.2, transparent: true, depthWrite: false, fog: false }),
  );
  flakes.name = "snow";
  flakes.frustumCulled = false;
  flakes.renderOrder = 5;
  flakes.visible = false;
  engine.scene.add(flakes);

  const seenFrom = new Vector3();
  const moved = new Vector3();
  let shown = false;
  let time = 0;

  return {
    update(dt, on) {
      flakes.visible = on;
      if (!on) {
        shown = false;
        return;
      }
      const { position } = engine.camera;
      if (shown) moved.subVectors(position, seenFrom);
      else moved.set(0, 0, 0);
      shown = true;
      seenFrom.copy(position);
      flakes.position.set(position.x, position.y - height / 2, position.z);
      time += dt;
      for (let i = 0; i < snowFlakeCount; i++) {
        const at = 3 * i;
        const phase = phases[i] ?? 0;
        // Each flake keeps a speed of its own.
        const fall = fallSpeed * dt * (0.7 + 0.6 * ((7 * phase) % 1));
        const x = (places[at] ?? 0) + Math.sin(time + phase) * sway * dt - moved.x;
        places[at] = wrapped(x, -reach, reach);
        places[at + 1] = wrapped((places[at + 1] ?? 0) - fall - moved.y, 0, height);
        places[at + 2] = wrapped((places[at + 2] ?? 0) - moved.z, -reach, reach);
      }
      attribute.needsUpdate = true;
    },
  };
}
