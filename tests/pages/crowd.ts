// A full town channel, once with the game's heroes and once as three.js alone would do it: a copied skeleton and
// a mixer for each body, every bone in every frame. The bench calls `makeCrowd` and `measureCrowd`.
import {
  AnimationMixer,
  DirectionalLight,
  Group,
  HemisphereLight,
  type Object3D,
  PerspectiveCamera,
  Scene,
  SkinnedMesh,
  WebGLRenderer,
} from "three";
import { clone } from "three/addons/utils/SkeletonUtils.js";
import { seededRandom } from "../../src/core/random";
import { RaceCodes } from "../../src/game/rules/characters/races";
import { sortWithoutGarbage } from "../../src/world/engine/draw-order";
import { loadHeroFile } from "../../src/world/heroes/hero-files";
import { buildHeroFromLook, heroSkinMaterial, loadHeroes } from "../../src/world/heroes/heroes";
import { disposeObjectTree } from "../../src/world/scene/scene";

interface Body {
  readonly root: Object3D;
  readonly mixer: { update(dt: number): unknown };
}

export interface CrowdFigures {
  /** Milliseconds of the page's thread for a frame, without the drawing itself. */
  readonly ms: number;
  readonly bytes: number;
}

const assets = "/assets";
const townRadius = 45;
const frames = 160;

const renderer = new WebGLRenderer({ antialias: false });
sortWithoutGarbage(renderer);
const camera = new PerspectiveCamera(50, 16 / 9, 0.1, 1500);
// Small, since only the work of the page's own thread counts here.
renderer.setSize(64, 36);
document.body.append(renderer.domElement);
const pixel = new Uint8Array(4);

async function ownBody(race: string, look: string): Promise<Body> {
  const hero = await buildHeroFromLook(assets, race, look, 100);
  hero.play("run");
  return hero;
}

async function plainBody(race: string, look: string): Promise<Body> {
  const entry = (await loadHeroes(assets))[race];
  const folder = `${assets}/heroes/${entry.folder}`;
  const file = (path: string) => loadHeroFile(`${folder}/${path}.glb`);
  const [rig, armor, material] = await Promise.all([
    file(entry.folder),
    file(`armors/${entry.armors[`a_${race}`].mesh}`),
    heroSkinMaterial(assets, race, 100),
  ]);
  const model = clone(armor.scene);
  const hang = async (node: string, path: string) => {
    model.getObjectByName(node)?.add(clone((await file(path)).scene));
  };
  const [weapon, hat] = look.split(",");
  await Promise.all([
    ...(entry.weapons[weapon] ?? []).map((part, i) => hang(entry.mounts[i], `weapons/${part}`)),
    hang("Head", `accessories/${entry.accessories[hat]}`),
  ]);
  model.traverse((node) => {
    node.frustumCulled = false;
    if (node instanceof SkinnedMesh && material) node.material = material;
  });
  const mixer = new AnimationMixer(model);
  const run = rig.animations.find(({ name }) => name === "run");
  if (run) mixer.clipAction(run).play();
  return { root: new Group().add(model), mixer };
}

/** The memory in use after a frame, to the byte when the browser was started for it. */
const heap = (): number =>
  (performance as Performance & { memory?: { usedJSHeapSize: number } }).memory?.usedJSHeapSize ?? 0;

let bodies: Body[] = [];
let scene = new Scene();

async function makeCrowd(kind: "own" | "plain", count: number): Promise<void> {
  const random = seededRandom(5);
  for (const { root } of bodies) disposeObjectTree(root);
  bodies = [];
  scene = new Scene().add(new HemisphereLight(), new DirectionalLight());
  for (let i = 0; i < count; i += 1) {
    const race = RaceCodes[i % RaceCodes.length];
    const body = await (kind === "own" ? ownBody : plainBody)(race, `w_${race}1,c_${race}1`);
    const away = Math.sqrt(random()) * townRadius;
    const angle = random() * 2 * Math.PI;
    body.root.position.set(Math.sin(angle) * away, 0, Math.cos(angle) * away);
    body.root.rotation.y = random() * 2 * Math.PI;
    scene.add(body.root);
    bodies.push(body);
  }
}

function drawFrame(frame: number): void {
  // The camera goes round the square and looks across it, as a player's does.
  const turn = (frame / frames) * 2 * Math.PI;
  camera.position.set(Math.sin(turn) * 20, 3, Math.cos(turn) * 20);
  camera.lookAt(Math.sin(turn + 1.5) * 10, 1, Math.cos(turn + 1.5) * 10);
  for (let i = 0; i < bodies.length; i += 1) {
    bodies[i].root.translateZ(0.02);
    bodies[i].mixer.update(1 / 60);
  }
  renderer.render(scene, camera);
}

async function measureCrowd(): Promise<CrowdFigures> {
  const times: number[] = [];
  const heaps: number[] = [];
  const gl = renderer.getContext();
  for (let frame = -60; frame < frames; frame += 1) {
    const before = heap();
    const began = performance.now();
    drawFrame(frame);
    const spent = performance.now() - began;
    const grown = heap() - before;
    if (frame >= 0) {
      times.push(spent);
      if (grown >= 0) heaps.push(grown);
    }
    // Waits for the drawing, which would otherwise hold up a later frame's commands.
    gl.readPixels(0, 0, 1, 1, gl.RGBA, gl.UNSIGNED_BYTE, pixel);
    if (frame % 20 === 0) await new Promise(requestAnimationFrame);
  }
  // Other work of the machine only ever adds to a frame, so the quicker frames tell more.
  const typical = (values: number[]) => values.sort((a, b) => a - b)[values.length >> 2] ?? 0;
  return { ms: typical(times), bytes: typical(heaps) };
}

Object.assign(globalThis, { makeCrowd, measureCrowd });
