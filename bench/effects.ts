// Moving and writing the particles of a busy fight, beside a plain loop that only writes as many vertices.
import { Group, Object3D, PerspectiveCamera, Scene } from "three";
import { seededRandom } from "../src/core/random";
import { CameraFrame } from "../src/world/fx/effect-space";
import { effectPair } from "../src/world/fx/files";
import { EffectInstance } from "../src/world/fx/instance";
import type { EffectWorld } from "../src/world/fx/types";
import type { GLTF } from "../src/world/scene/gltf";

const instances = 100;
/** Alive at any time in each instance. */
const particles = 50;
const tick = 1 / 60;
const runs = 600;

/**
 * Four colours that differ only in alpha: 1, 1, 0.5 and 0. With the transparent one put before
 * them in the animator, the sparks fade in and then out over five colours.
 */
const rise = [1, 1, 0.5, 0].map((alpha) => [1, 0.8, 0.4, alpha]);
/**
 * Each key serves as the name of a scene node, of its spec and of the effect that is made from
 * them, so the three agree.
 */
const kinds: Readonly<Record<string, object>> = {
  sparks: {
    emitter: {
      emit: true,
      enabled: true,
      worldSpace: true,
      minEmission: particles,
      maxEmission: particles,
      minSize: 0.1,
      maxSize: 0.3,
      ellipsoid: [1, 1, 1],
      localVelocity: [0, 2, 0],
      rndVelocity: [1, 1, 1],
      rndRotation: true,
      rndAngularVelocity: 90,
    },
    animator: { force: [0, -1, 0], damping: 0.6, animateColor: true, colors: [[1, 0.8, 0.4, 0], ...rise] },
  },
  fountain: {
    shuriken: {
      loop: true,
      rate: particles,
      shape: { type: 4, r: 0.1, angle: 25 },
      v0: ["r", 3, 4],
      grav: 1,
      rotOL: ["r", -3, 3],
      sizeOL: [
        "c",
        1,
        [
          [0, 0.4, 0, 3],
          [0.2, 1, 0, 0],
          [1, 0.5, 0, 0],
        ],
      ],
      colOL: [
        "g",
        {
          c: [
            [0, 1, 1, 1],
            [1, 1, 1, 1],
          ],
          a: [
            [0, 1],
            [0.7, 1],
            [1, 0],
          ],
        },
      ],
    },
  },
};

function makeWorld(): EffectWorld {
  // A world without a renderer: the canvas is an empty object and spawn gives null, so effects
  // measured here must need neither. The fixed seed repeats the same random numbers in each run of
  // the bench.
  const camera = new PerspectiveCamera();
  camera.position.set(0, 5, 20);
  return {
    time: 0,
    cam: new CameraFrame().read(camera),
    camera,
    canvas: {} as HTMLCanvasElement,
    scene: new Scene(),
    assets: "",
    random: seededRandom(3),
    spawn: async () => null,
  };
}

/** Half of them are of the older kind of particles, half of the newer. */
function makeInstances(): EffectInstance[] {
  const scene = new Group();
  const specs: Record<string, object> = {};
  for (const [name, c] of Object.entries(kinds)) {
    const node = new Object3D();
    node.name = name;
    // The node's fx and the tree's i are both 0, since each kind consists of a single node.
    node.userData["fx"] = 0;
    scene.add(node);
    // The bench makes 900 updates of a 60th, which come to 15, far below this life of 600.
    specs[name] = { control: { life: 600 }, tree: { i: 0, c } };
  }
  const file = effectPair("", { scene, animations: [] } as unknown as GLTF, specs);
  const world = makeWorld();
  const names = Object.keys(kinds);
  // Even places get sparks and odd ones fountain. All instances share one file and one world, and
  // so one stream of random numbers.
  return Array.from({ length: instances }, (_, i) => {
    return new EffectInstance(world, { rc: "", name: names[i % names.length], file });
  });
}

/** Microseconds of the typical run: other work of the machine only ever adds. */
function microseconds(run: () => void): number {
  const times = Array.from({ length: runs }, () => {
    const began = performance.now();
    run();
    return (performance.now() - began) * 1000;
  });
  // The comparator is needed because sort would otherwise compare the times as text. Of 600 sorted
  // times this takes the one at index 150, the lower quartile, which slow outliers hardly touch.
  return times.sort((a, b) => a - b)[runs >> 2];
}

interface Cards {
  /** Place, half size and colour of each particle. */
  readonly particles: Float32Array;
  /**
   * Nine numbers for each of a particle's four corners, in the order that writePlainly fills them.
   */
  readonly vertices: Float32Array;
}

const makeCards = (): Cards => ({
  particles: Float32Array.from({ length: particles * 8 }, (_, i) => i / 8),
  vertices: new Float32Array(particles * 4 * 9),
});

/** Writes the four corners of each particle: place, colour and place in the picture. */
function writePlainly({ particles, vertices }: Cards): void {
  let to = 0;
  // A particle takes eight numbers: x, y, z, half size and four of colour. With 50 particles, 400
  // numbers are read and 1800 written.
  for (let from = 0; from < particles.length; from += 8) {
    const half = particles[from + 3];
    for (let corner = 0; corner < 4; corner += 1) {
      // The two bits of corner give u and v, so corner 2 is u 1, v 0. For the first particle, at
      // 0, 0.125 with half size 0.375, that corner lands at x 0.375 and y -0.25.
      const u = corner >> 1;
      const v = corner & 1;
      vertices[to] = particles[from] + (2 * u - 1) * half;
      vertices[to + 1] = particles[from + 1] + (2 * v - 1) * half;
      vertices[to + 2] = particles[from + 2];
      vertices[to + 3] = particles[from + 4];
      vertices[to + 4] = particles[from + 5];
      vertices[to + 5] = particles[from + 6];
      vertices[to + 6] = particles[from + 7];
      vertices[to + 7] = u;
      vertices[to + 8] = v;
      to += 9;
    }
  }
}

export default function benchEffects(): void {
  // Each effect has a counterpart with buffers of its own, so the plain loop walks over as many
  // separate arrays as there are effects.
  const cards = Array.from({ length: instances }, makeCards);
  const plain = microseconds(() => {
    for (const list of cards) writePlainly(list);
  });
  const live = makeInstances();
  // The same function first runs untimed 300 times, which is five seconds of effect time, and is
  // then timed.
  const update = () => {
    for (const effect of live) effect.update(tick);
  };
  // After some seconds as many particles die as are born.
  for (let i = 0; i < 300; i += 1) update();
  const own = microseconds(update);
  console.log(`${instances} effects, ${instances * particles} particles   ${own.toFixed(0)} µs`);
  console.log(`a plain loop                  ${plain.toFixed(0)} µs`);
  console.log(`ratio                         ${(own / plain).toFixed(2)} (at most 3)`);
}
