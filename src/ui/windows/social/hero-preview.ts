// A hero who turns slowly in a small picture with a renderer of its own.
import {
  Box3,
  DirectionalLight,
  HemisphereLight,
  MathUtils,
  PerspectiveCamera,
  Scene,
  Vector3,
  WebGLRenderer,
} from "three";
import type { Scope } from "../../../core/scope";
import type { HeroModel } from "../../../world/heroes/heroes";
import { disposeObjectTree } from "../../../world/scene/scene";
import { isPadPointer } from "../../input/pad-pointers";

const width = 200;
const height = 266;
const fieldOfView = 30;
/** Radians: at first, a second, and for each pixel of a drag. */
const firstYaw = 0.35;
const turnSpeed = 0.4;
const dragTurn = 0.012;

function cameraFor({ root }: HeroModel): PerspectiveCamera {
  const camera = new PerspectiveCamera(fieldOfView, width / height, 0.1, 100);
  const box = new Box3().setFromObject(root, true);
  const [size, centre] = [box.getSize(new Vector3()), box.getCenter(new Vector3())];
  const distance =
    0.94 * Math.max(size.y / (2 * Math.tan(MathUtils.degToRad(fieldOfView / 2))), size.x * 1.45);
  camera.position.set(centre.x, centre.y + 0.06 * size.y, centre.z + distance);
  camera.lookAt(centre);
  return camera;
}

/** The picture stays empty when the model doesn't come. All is freed when the scope ends. */
export async function showHeroPreview(
  canvas: HTMLCanvasElement,
  loading: Promise<HeroModel>,
  scope: Scope,
): Promise<void> {
  const hero = await loading.catch(() => null);
  if (!hero) return;
  scope.add(() => disposeObjectTree(hero.root));
  if (scope.disposed) return;
  const renderer = new WebGLRenderer({ canvas, alpha: true, antialias: true });
  scope.add(() => {
    renderer.dispose();
    // A page has only a few drawing contexts, and the oldest is the game's.
    renderer.forceContextLoss();
  });
  renderer.setPixelRatio(Math.min(devicePixelRatio, 2) * 1.5);
  renderer.setSize(width, height, false);
  const sun = new DirectionalLight(0xffffff, 1.4);
  sun.position.set(2, 4, 5);
  const scene = new Scene().add(new HemisphereLight(0xffffff, 0x8a7a5a, 2.2), sun, hero.root);
  hero.play("root");
  hero.mixer.update(0);
  scene.updateMatrixWorld();
  const camera = cameraFor(hero);
  const { rotation } = hero.root;
  rotation.y = firstYaw;

  let heldAt: number | null = null;
  scope.listen(canvas, "pointerdown", (event: PointerEvent) => {
    if (!isPadPointer(event)) canvas.setPointerCapture(event.pointerId);
    heldAt = event.clientX;
  });
  scope.listen(canvas, "pointermove", ({ clientX }: PointerEvent) => {
    if (heldAt === null) return;
    rotation.y += (clientX - heldAt) * dragTurn;
    heldAt = clientX;
  });
  const letGo = (): void => {
    heldAt = null;
  };
  for (const type of ["lostpointercapture", "pointerup", "pointerleave"]) scope.listen(canvas, type, letGo);

  let last: number | null = null;
  requestAnimationFrame(function frame(time) {
    if (scope.disposed) return;
    requestAnimationFrame(frame);
    const dt = Math.min(0.1, (time - (last ?? time)) / 1000);
    last = time;
    if (heldAt === null) rotation.y += turnSpeed * dt;
    hero.mixer.update(dt);
    renderer.render(scene, camera);
  });
}
