// Heroes on an empty stage: in all looks at once (heroes.html?all), or as a test asks for them.
import { type Mesh, SkinnedMesh, Vector3 } from "three";
import { RaceCodes } from "../../src/game/rules/characters/races";
import { RenderEngine } from "../../src/world/engine/engine";
import { buildHeroFromLook, type HeroModel } from "../../src/world/heroes/heroes";
import { disposeObjectTree } from "../../src/world/scene/scene";

const engine = new RenderEngine(document.querySelector("#view") as HTMLElement);
const heroes = new Set<HeroModel>();
engine.onUpdate((dt) => {
  for (const hero of heroes) hero.mixer.update(dt);
});

async function add(race: string, look: string, skin: number, x = 0, z = 0): Promise<HeroModel> {
  const hero = await buildHeroFromLook("/assets", race, look, skin);
  hero.root.position.set(x, 0, z);
  hero.play("root");
  engine.scene.add(hero.root);
  heroes.add(hero);
  return hero;
}

function remove(hero: HeroModel): void {
  heroes.delete(hero);
  hero.root.removeFromParent();
  disposeObjectTree(hero.root);
}

/** How many points of a picture of the left or the right half show something. */
function drawn(half: "left" | "right"): number {
  engine.camera.position.set(0, 1.2, 6);
  engine.camera.lookAt(0, 0.8, 0);
  engine.render();
  const { canvas, renderer } = engine;
  const gl = renderer.getContext();
  const width = canvas.width >> 1;
  const pixels = new Uint8Array(width * canvas.height * 4);
  gl.readPixels(half === "left" ? 0 : width, 0, width, canvas.height, gl.RGBA, gl.UNSIGNED_BYTE, pixels);
  let count = 0;
  for (let i = 4; i < pixels.length; i += 4) if (pixels[i] !== pixels[0]) count += 1;
  return count;
}

const bodyOf = ({ root }: HeroModel): Mesh => {
  let body: Mesh | null = null;
  root.traverse((node) => {
    if (node instanceof SkinnedMesh) body ??= node;
  });
  return body as unknown as Mesh;
};

const handOf = ({ root }: HeroModel): number[] =>
  (root.getObjectByName("mount_Hand_L")?.getWorldPosition(new Vector3()) ?? new Vector3()).toArray();

/** Every race in rows of looks: suits, weapons, hats, trinkets, skin tones and faces. */
async function showAll(): Promise<void> {
  const looks = [
    () => "",
    (race: string) => `w_${race}1,a_${race}1,c_${race}1`,
    (race: string) => `w_${race}4,a_${race}7,c_all1,t_all1`,
    (race: string) => `w_${race}7,a_all1,c_all27,t_all2`,
  ];
  for (const [row, look] of looks.entries()) {
    for (const [column, race] of RaceCodes.entries()) {
      const skin = 100 * (1 + ((column + row) % 5)) + ((column * 2 + row * 6) % 23);
      await add(race, look(race), skin, (column - 5.5) * 2, -row * 4);
    }
  }
  engine.camera.fov = 22;
  engine.resize();
  engine.camera.position.set(0, 22, 26);
  engine.camera.lookAt(0, 0.6, -5.6);
}

if (location.search === "?all") await showAll();
Object.assign(globalThis, { engine, heroes, add, remove, drawn, bodyOf, handOf, ready: true });
