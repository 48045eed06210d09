// A picture of a map from straight above, north up, drawn once from the scene itself.
import {
  Box3,
  Color,
  Fog,
  Light,
  type Object3D,
  OrthographicCamera,
  Sprite,
  SRGBColorSpace,
  Vector3,
  WebGLRenderTarget,
} from "three";
import { Scope } from "../../core/scope";
import type { RenderEngine } from "../engine/engine";

export interface AreaSnapshot {
  readonly url: string;
  /** The scene's point in the middle of the picture, and the metres of its side. */
  readonly cx: number;
  readonly cz: number;
  readonly size: number;
}

interface Engine extends Pick<RenderEngine, "renderer" | "scene"> {
  /** Frames are drawn right onto the screen, not into a chain of effects. */
  readonly ontoScreen?: boolean;
}

const pixels = 1024;
const mostKept = 8;
/** Metres. */
const aroundPoints = 30;
const aroundMap = 5;
const leastSide = 40;
const cameraHeight = 300;

const cache = new Map<string, AreaSnapshot>();

/** The frame holds the points with what lies around them. */
export function renderAreaSnapshot(
  engine: Engine,
  key: string,
  map: Object3D,
  points: Vector3[],
  height: number,
): AreaSnapshot {
  const kept = cache.get(key);
  if (kept) return kept;
  const wanted = new Box3().setFromPoints(points).expandByScalar(aroundPoints);
  const whole = new Box3().setFromObject(map).expandByScalar(aroundMap);
  const cut = wanted.clone().intersect(whole);
  const box = cut.isEmpty() ? wanted : cut;
  const { x: cx, z: cz } = box.getCenter(new Vector3());
  const size = Math.max(leastSide, box.max.x - box.min.x, box.max.z - box.min.z);
  const camera = new OrthographicCamera(-size / 2, size / 2, size / 2, -size / 2, 1, 4000);
  const top = whole.isEmpty() ? height : whole.max.y;
  camera.up.set(0, 0, -1);
  camera.position.set(cx, top + cameraHeight, cz);
  camera.lookAt(cx, top, cz);
  const shot = { url: encode(draw(engine, map, camera)), cx, cz, size };
  cache.set(key, shot);
  for (const old of [...cache.keys()].slice(0, -mostKept)) cache.delete(old);
  return shot;
}

function draw(
  { renderer, scene, ontoScreen }: Engine,
  map: Object3D,
  camera: OrthographicCamera,
): Uint8Array {
  const changes = new Scope();
  const change = <T extends object, Key extends keyof T>(owner: T, key: Key, value: T[Key]): void => {
    const before = owner[key];
    owner[key] = value;
    changes.add(() => {
      owner[key] = before;
    });
  };
  try {
    const { fog } = scene;
    if (fog instanceof Fog) {
      change(fog, "near", 1e6);
      change(fog, "far", 2e6);
    } else if (fog) change(fog, "density", 0);
    change(scene, "background", new Color(0x3a4a3a));
    // The picture is kept, so who and what happens to be there now stays out of it.
    for (const child of scene.children)
      if (child !== map && !(child instanceof Light)) change(child, "visible", false);
    map.traverseVisible(
      (node) => node instanceof Sprite && change<Object3D, "visible">(node, "visible", false),
    );

    // A target has a viewport and a scissor of its own, so the screen's stay as they are.
    const target = new WebGLRenderTarget(pixels, pixels, { colorSpace: SRGBColorSpace });
    // Any other target needs programs of its own for the whole map. The renderer takes this kind for a screen: its
    // programs encode the colours themselves.
    if (ontoScreen) {
      Object.assign(target, { isXRRenderTarget: true });
      target.texture.internalFormat = "RGBA8";
    }
    const before = renderer.getRenderTarget();
    changes.add(() => {
      renderer.setRenderTarget(before);
      target.dispose();
    });
    renderer.setRenderTarget(target);
    renderer.render(scene, camera);
    const bytes = new Uint8Array(4 * pixels * pixels);
    renderer.readRenderTargetPixels(target, 0, 0, pixels, pixels, bytes);
    return bytes;
  } finally {
    changes.dispose();
  }
}

/** The rows come from the bottom up. */
function encode(bytes: Uint8Array): string {
  const canvas = Object.assign(document.createElement("canvas"), { width: pixels, height: pixels });
  const context = canvas.getContext("2d");
  if (!context) return "";
  const image = context.createImageData(pixels, pixels);
  const row = 4 * pixels;
  // What is seen through leaves an alpha below 1, which would come out dark.
  for (let alpha = 3; alpha < bytes.length; alpha += 4) bytes[alpha] = 255;
  for (let y = 0; y < pixels; y += 1)
    image.data.set(bytes.subarray(y * row, (y + 1) * row), (pixels - 1 - y) * row);
  context.putImageData(image, 0, 0);
  return canvas.toDataURL("image/jpeg", 0.85);
}
