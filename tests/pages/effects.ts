// Effects on an empty meadow, each at some moments of its life; a test asks for single ones.
//   ?key=special          the effect key: a sheet with one row each
//   &names=bomb1,heal1    only these   &from=0&rows=12   or this many, from here on
//   &at=0.2,0.6,1.2       seconds      &size=150         pixels of a cell
//   &race=wlf&look=w_wlf1 who casts them: his front is to the lower left, the target 4 m before him
//   &zoom=1               less for a wider view      &ahead=1        metres before the caster
//   &fps=30               frames a second: few, as on a slow page
import {
  Color,
  DefaultLoadingManager,
  DirectionalLight,
  Group,
  HemisphereLight,
  Mesh,
  MeshLambertMaterial,
  type Object3D,
  PerspectiveCamera,
  PlaneGeometry,
  Scene,
  Vector3,
  WebGLRenderer,
} from "three";
import { skillExceptions } from "../../src/combat/view/skill-exceptions";
import { randomInt, seededRandom } from "../../src/core/random";
import { EffectsManager } from "../../src/world/fx/manager";
import type { EffectStep, LiveEffect } from "../../src/world/fx/types";
import { buildHeroFromLook, type HeroModel } from "../../src/world/heroes/heroes";

const query = new URLSearchParams(location.search);
const number = (name: string, otherwise: number): number => Number(query.get(name) ?? otherwise);
const list = (name: string, otherwise = ""): string[] =>
  (query.get(name) ?? otherwise).split(",").filter(Boolean);

const scene = new Scene();
scene.background = new Color(0x9fc4e8);
const sun = new DirectionalLight(0xffffff, 1.3);
sun.position.set(30, 60, 20);
const meadow = new Mesh(new PlaneGeometry(200, 200), new MeshLambertMaterial({ color: 0x6f9a4e }));
meadow.rotation.x = -Math.PI / 2;
scene.add(new HemisphereLight(0xffffff, 0x667755, 1.8), sun, meadow);
const camera = new PerspectiveCamera(40, 1, 0.1, 500);
const renderer = new WebGLRenderer({ antialias: query.has("key"), preserveDrawingBuffer: true });
document.body.append(renderer.domElement);

const updates = new Set<(dt: number) => void>();
const manager = new EffectsManager(
  {
    scene,
    camera,
    canvas: renderer.domElement,
    onUpdate: (fn) => {
      updates.add(fn);
      return () => updates.delete(fn);
    },
  },
  "/assets",
  skillExceptions,
);

const step = 1 / number("fps", 30);
function pass(seconds: number): void {
  for (let t = 0; t < seconds - step / 2; t += step) for (const update of updates) update(step);
}

function look(zoom: number): void {
  const far = 5 / zoom;
  camera.position.set(far * 0.62, 1 + far * 0.34, far * 0.72);
  camera.lookAt(0, 0.9, 0.3);
}

async function start(key: string, name: string, caster: HeroModel | null): Promise<LiveEffect | null> {
  const root = caster?.root ?? null;
  const place = new Vector3(0, 0, number("ahead", 0));
  const target = new Vector3(0, 1, 4);
  return manager.spawn(key, name, place, root?.quaternion ?? null, { root, local: true }, target);
}

function end(): void {
  for (const effect of manager.live) {
    effect.persist = false;
    effect.t = Number.POSITIVE_INFINITY;
  }
  pass(2 * step);
}

function label(text: string, x: number, y: number): void {
  const made = document.createElement("b");
  made.textContent = text;
  made.style.cssText = `left: ${x + 4}px; top: ${y + 4}px`;
  document.body.append(made);
}

async function sheet(key: string): Promise<void> {
  const file = await manager.load(key);
  const all = [...(file?.byName.keys() ?? [])];
  const first = number("from", 0);
  const names = query.has("names") ? list("names") : all.slice(first, first + number("rows", 12));
  const moments = list("at", "0.2,0.6,1.2,2").map(Number);
  const size = number("size", 150);
  const race = query.get("race") ?? "wlf";
  const hero = await buildHeroFromLook("/assets", race, query.get("look") ?? `w_${race}1`, 100);
  hero.play("root");
  scene.add(hero.root);
  // Two blocks of rows stand beside each other.
  const columns = moments.length * 2;
  const rows = Math.ceil(names.length / 2);
  renderer.setSize(size * columns, size * rows);
  renderer.setScissorTest(true);
  look(number("zoom", 1));
  // Textures load when they are first asked for.
  for (const name of names) await start(key, name, hero);
  renderer.render(scene, camera);
  await new Promise((done) => setTimeout(done, 1500));
  end();
  for (const [i, name] of names.entries()) {
    await start(key, name, hero);
    let now = 0;
    const row = Math.floor(i / 2);
    for (const [k, moment] of moments.entries()) {
      pass(moment - now);
      now = moment;
      await settled();
      const x = ((i % 2) * moments.length + k) * size;
      renderer.setViewport(x, (rows - 1 - row) * size, size, size);
      renderer.setScissor(x, (rows - 1 - row) * size, size, size);
      renderer.render(scene, camera);
      label(k === 0 ? name : `${moment}`, x, row * size);
    }
    end();
  }
}

// What follows is for the test.

/** Once all pictures are there that have been asked for. */
function allLoaded(): Promise<void> {
  const loaded = new Promise<void>((done) => {
    DefaultLoadingManager.onLoad = done;
  });
  // The loader only tells when it ends something.
  DefaultLoadingManager.itemStart("");
  DefaultLoadingManager.itemEnd("");
  return loaded;
}

/** Once the effects have started that others have spawned. */
const settled = () => new Promise((done) => setTimeout(done, 0));

function draw(size: number): Uint8Array {
  if (renderer.domElement.width !== size) renderer.setSize(size, size);
  renderer.render(scene, camera);
  const pixels = new Uint8Array(size * size * 4);
  const gl = renderer.getContext();
  gl.readPixels(0, 0, size, size, gl.RGBA, gl.UNSIGNED_BYTE, pixels);
  return pixels;
}

/** Plays every effect of a key, and names those that never change the picture. */
async function unseen(key: string): Promise<string[]> {
  const names = [...((await manager.load(key))?.byName.keys() ?? [])];
  const hero = await buildHeroFromLook("/assets", "whl", "w_whl1", 100);
  scene.add(hero.root);
  look(0.6);
  for (const name of names) await playBeside(hero.root, key, name);
  pass(0.1);
  renderer.render(scene, camera);
  await allLoaded();
  end();
  const missed = await neverSeen(key, names, hero.root, 80, 0);
  // Some are drawn far from their caster, some downward from the height of a chest, and a ribbon only when he runs.
  // He has no body now, since its running would change the picture too.
  const runner = new Group();
  runner.position.y = 1;
  scene.remove(hero.root).add(runner);
  look(0.12);
  const missedFromAfar = await neverSeen(key, missed, runner, 320, 6);
  scene.remove(runner);
  return missedFromAfar;
}

const playBeside = (root: Object3D, key: string, name: string) =>
  manager.spawn(
    key,
    name,
    new Vector3(0.8, root.position.y, 1),
    root.quaternion,
    { root, local: true },
    new Vector3(0, 1, 4),
  );

/** The effects that change no picture of so many pixels, while their caster moves at so many metres a second. */
async function neverSeen(
  key: string,
  names: string[],
  caster: Object3D,
  size: number,
  speed: number,
): Promise<string[]> {
  const before = draw(size);
  const isSeen = (): boolean => {
    const changed = draw(size).filter((value, i) => Math.abs(value - before[i]) > 8);
    return changed.length > 6 || [...document.images].some((image) => !image.hidden);
  };
  const missed: string[] = [];
  for (const name of names) {
    caster.position.z = 0;
    await playBeside(caster, key, name);
    let played = 0;
    do {
      caster.position.z += 0.1 * speed;
      pass(0.1);
      await settled();
      played += 0.1;
    } while (!isSeen() && played < 2);
    if (played >= 2) missed.push(name);
    end();
  }
  return missed;
}

/** How far ahead of a hero's hand, and how far to its right, the red left feather of an arrow in it is drawn. */
async function marksInHand(
  degrees: number,
  step: Partial<EffectStep>,
): Promise<[ahead: number, right: number]> {
  const hero = await buildHeroFromLook("/assets", "chm", "", 100);
  hero.root.rotation.y = (degrees * Math.PI) / 180;
  scene.add(hero.root);
  const owner = { root: hero.root };
  await manager.load("chm");
  manager.schedule("chm", [{ t: 0, fx: "needlePrison_arrow", ...step }], owner, []);
  pass(0.1);
  await settled();
  const [{ root: arrow }] = manager.live;
  const hand = hero.root.getObjectByName("mount_Hand_R")?.getWorldPosition(new Vector3()) ?? new Vector3();
  // Only the arrow is left, under a camera that looks down on the hand with the world's -z at the top.
  hero.root.updateWorldMatrix(true, true);
  scene.attach(arrow);
  hero.root.visible = meadow.visible = false;
  camera.position.copy(hand).y += 4;
  camera.rotation.set(-Math.PI / 2, 0, 0);
  const size = 200;
  const pixels = draw(size);
  let [x, z, count] = [0, 0, 0];
  for (let i = 0; i < size * size; i += 1) {
    const [red, green, blue] = pixels.subarray(4 * i);
    if (red < 2 * green || red < 2 * blue) continue;
    x += (i % size) - size / 2;
    z -= Math.floor(i / size) - size / 2;
    count += 1;
  }
  meadow.visible = true;
  arrow.removeFromParent();
  hero.root.removeFromParent();
  end();
  const metres = (2 * 4 * Math.tan((camera.fov * Math.PI) / 360)) / size;
  const mark = new Vector3(x, 0, z).multiplyScalar(metres / count);
  mark.applyQuaternion(hero.root.quaternion.invert());
  return [mark.z, -mark.x];
}

/** Plays effects of a key at random, whose owners end at random times; gives what is left when all have ended. */
async function playAtRandom(key: string, count: number, seed: number): Promise<object> {
  const random = seededRandom(seed);
  const names = [...((await manager.load(key))?.byName.keys() ?? [])];
  const owners = new Map<Object3D, LiveEffect[]>();
  const endOwner = (owner: Object3D): void => {
    owner.removeFromParent();
    for (const effect of owners.get(owner) ?? []) {
      effect.persist = false;
      // Those with a life of their own play on without him.
      if (effect.c.life > 10 || effect.attached) effect.t = Number.POSITIVE_INFINITY;
    }
    owners.delete(owner);
  };
  look(0.5);
  for (let i = 0; i < count; i += 1) {
    const owner = [...owners.keys()][randomInt(0, 9, random)] ?? new Group();
    scene.add(owner);
    owner.position.set(random() * 4 - 2, 0, random() * 4 - 2);
    const name = names[randomInt(0, names.length - 1, random)];
    const effect = await (random() < 0.5
      ? manager.attach(key, name, owner)
      : manager.spawn(key, name, owner.position, owner.quaternion, { root: owner }, new Vector3(0, 1, 0)));
    if (effect) owners.set(owner, [...(owners.get(owner) ?? []), effect]);
    if (random() < 0.1) endOwner(owner);
    pass(step);
    if (i % 10 === 0) renderer.render(scene, camera);
  }
  for (const owner of owners.keys()) endOwner(owner);
  pass(12);
  renderer.render(scene, camera);
  const { geometries, textures } = renderer.info.memory;
  const { size } = manager.live;
  return { live: size, nodes: scene.children.length, pictures: document.images.length, geometries, textures };
}

const key = query.get("key");
if (key) await sheet(key);
Object.assign(globalThis, { ready: true, scene, camera, renderer, unseen, marksInHand, playAtRandom });
