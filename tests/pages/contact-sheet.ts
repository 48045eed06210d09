// A sheet of pictures of finished models of the sample content, to look at them while one makes them.
//   ?models=maps/try,pets/hen   files below /assets, one row each (default: none)
//   ?heroes=rab,wlf|all         heroes in their default looks, one row each
//   &look=a_%252,w_%251         what they wear, % for the race (default: w_%1)   &skin=203
//   &mount=o_all1               the heroes ride, and clips are the mount's
//   &clips=root,run@0.3         one column for each clip and moment (seconds); without: four sides
//   &turn=30                    degrees seen from the front   &size=200   pixels of a cell
//   &black=1                    silhouettes   &zoom=1.5   &aim=0.8 (height of the middle, as a part of the model's)
import {
  AnimationMixer,
  Box3,
  Color,
  DirectionalLight,
  HemisphereLight,
  type Material,
  type Mesh,
  MeshBasicMaterial,
  type Object3D,
  PerspectiveCamera,
  Scene,
  Vector3,
  WebGLRenderer,
} from "three";
import { GLTFLoader } from "three/examples/jsm/loaders/GLTFLoader.js";
import type { RenderEngine } from "../../src/world/engine/engine";
import { buildHeroFromLook } from "../../src/world/heroes/heroes";
import { Mount } from "../../src/world/mounts/mounts";

interface Shown {
  name: string;
  root: Object3D;
  play(clip: string, at: number): void;
}

const query = new URLSearchParams(location.search);
const list = (name: string): string[] => query.get(name)?.split(",").filter(Boolean) ?? [];
const number = (name: string, otherwise: number): number => Number(query.get(name) ?? otherwise);

async function loadModel(path: string): Promise<Shown> {
  const { scene, animations } = await new GLTFLoader().loadAsync(`/assets/${path}.glb`);
  const mixer = new AnimationMixer(scene);
  const name = path.split("/").at(-1) ?? path;
  return {
    name,
    root: scene,
    play(clip, at) {
      mixer.stopAllAction();
      const found = animations.find((one) => one.name === clip || one.name === `${name}|${clip}`);
      if (found) mixer.clipAction(found).play();
      mixer.setTime(at);
    },
  };
}

/** A hero as the game builds it. */
async function loadHero(race: string): Promise<Shown> {
  const look = (query.get("look") ?? "w_%1").replaceAll("%", race);
  const hero = await buildHeroFromLook("/assets", race, look, number("skin", 100));
  return {
    name: race,
    root: hero.root,
    play(clip, at) {
      hero.mixer.stopAllAction();
      const found = hero.clips.get(clip);
      if (!found) return console.warn(`${race} has no clip ${clip}`);
      const action = hero.mixer.clipAction(found);
      action.reset();
      action.play();
      // A body is posed only when some time has passed since it was last drawn.
      action.time = (at + found.duration - (0.2 % found.duration)) % found.duration;
      hero.mixer.update(0.2);
    },
  };
}

/** A hero on a mount, as the game seats it. */
async function loadRider(race: string, code: string): Promise<Shown> {
  const hero = await buildHeroFromLook(
    "/assets",
    race,
    (query.get("look") ?? "").replaceAll("%", race),
    number("skin", 100),
  );
  const stage = new Scene();
  const engine = { scene: stage, onUpdate: () => () => {} } as unknown as RenderEngine;
  const mount = new Mount({
    engine,
    owner: { pos: new Vector3(), yaw: 0, moving: false, avatar: hero },
    race,
  });
  if (!(await mount.set(code, { old: true }))) console.warn(`${race} cannot ride ${code}`);
  return {
    name: race,
    root: stage,
    play(clip, at) {
      mount.mixer?.stopAllAction();
      const found = mount.clips.get(clip);
      if (found) mount.mixer?.clipAction(found).play();
      mount.mixer?.setTime(at);
    },
  };
}

const allRaces = "rab,wlf,cat,mnk,pgn,shp,mol,chm,bat,pnd,bsn,whl";

const black = new MeshBasicMaterial({ color: 0 });

function draw(shown: readonly Shown[]): void {
  const size = number("size", 200);
  const clips = list("clips").map((text) => text.split("@"));
  const columns =
    clips.length > 0
      ? clips.map(([clip = "", at]) => ({ clip, at: Number(at ?? 0), turn: number("turn", 30) }))
      : [0, 45, 90, 180].map((turn) => ({ clip: "root", at: 0, turn: turn + number("turn", 0) }));
  const renderer = new WebGLRenderer({ antialias: true, preserveDrawingBuffer: true });
  renderer.setSize(size * columns.length, size * shown.length);
  renderer.setScissorTest(true);
  document.body.append(renderer.domElement);

  const scene = new Scene();
  scene.background = new Color(query.has("black") ? 0xfff3dc : 0x8db255);
  const sun = new DirectionalLight(0xffffff, 1.3);
  sun.position.set(30, 60, 20);
  scene.add(new HemisphereLight(0xffffff, 0x667755, 1.8), sun);
  const camera = new PerspectiveCamera(20, 1, 0.1, 1000);
  const box = new Box3();
  const extent = new Vector3();
  shown.forEach(({ root, play }, row) => {
    scene.add(root);
    if (query.has("black"))
      root.traverse((node) => {
        if ((node as Mesh).isMesh) (node as Mesh<never, Material>).material = black;
      });
    play("root", 0);
    root.updateMatrixWorld(true);
    box.setFromObject(root, true).getSize(extent);
    const middle = box.min.y + extent.y * number("aim", 0.5);
    const reach =
      (Math.max(extent.y, extent.x * 0.8) * 0.62) / number("zoom", 1) / Math.tan((10 * Math.PI) / 180);
    columns.forEach(({ clip, at, turn }, column) => {
      play(clip, at);
      const angle = (turn * Math.PI) / 180;
      camera.position.set(Math.sin(angle) * reach, middle + reach * 0.16, Math.cos(angle) * reach);
      camera.lookAt(0, middle, 0);
      renderer.setViewport(column * size, (shown.length - 1 - row) * size, size, size);
      renderer.setScissor(column * size, (shown.length - 1 - row) * size, size, size);
      renderer.render(scene, camera);
    });
    scene.remove(root);
  });
}

const mount = query.get("mount");
const heroes = query.get("heroes") === "all" ? allRaces.split(",") : list("heroes");
draw(
  await Promise.all([
    ...list("models").map(loadModel),
    ...heroes.map((race) => (mount ? loadRider(race, mount) : loadHero(race))),
  ]),
);
document.body.dataset["done"] = "1";
