// Effects on an empty meadow, each at some moments of its life; a test asks for single ones.
//   ?key=special          the effect key: a sheet with one row each
//   &names=bomb1,heal1    only these   &from=0&rows=12   or this many, from here on
//   &at=0.2,0.6,1.2       seconds      &size=150         pixels of a cell
//   &race=wlf&look=w_wlf1 who casts them: his front is to the lower right, the target 4 m before him
//   &zoom=1               less for a wider view      &ahead=1        metres before the caster
import {
  Color,
  DirectionalLight,
  HemisphereLight,
  Mesh,
  MeshLambertMaterial,
  PerspectiveCamera,
  PlaneGeometry,
  Scene,
  Vector3,
  WebGLRenderer,
} from "three";
import { EffectsManager } from "../../src/world/fx/manager";
import type { LiveEffect } from "../../src/world/fx/types";
import { buildHeroFromLook, type HeroModel } from "../../src/world/heroes";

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
const renderer = new WebGLRenderer({ antialias: true, preserveDrawingBuffer: true });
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
);

const step = 1 / 30;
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
      await new Promise((done) => setTimeout(done, 0));
      const x = ((i % 2) * moments.length + k) * size;
      renderer.setViewport(x, (rows - 1 - row) * size, size, size);
      renderer.setScissor(x, (rows - 1 - row) * size, size, size);
      renderer.render(scene, camera);
      label(k === 0 ? name : `${moment}`, x, row * size);
    }
    end();
  }
}

const key = query.get("key");
if (key) await sheet(key);
Object.assign(globalThis, { ready: true, manager, scene, camera, renderer, start, pass, end, look });
