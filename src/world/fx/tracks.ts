// Sparks that belong to things instead of effects: the sparkle of a worn trinket, the smoke of a chimney. They move when
// they are drawn, and cost nothing out of sight.
import { type Object3D, PropertyBinding } from "three";
import { pageClock } from "../../core/clock";
import { random } from "../../core/random";
import { numberOr, recordOr } from "../../core/read";
import { CameraFrame } from "./effect-space";
import { emitterMaterial } from "./materials";
import { PooledParticleMesh } from "./mesh";
import { Sparks, type SparksComponents } from "./sparks";
import type { MaterialSpec } from "./types";

export interface ParticleTrackSpec {
  /** The model's node that carries it. */
  readonly n: string;
  readonly c: SparksComponents;
  readonly m?: MaterialSpec;
}

const longestStep = 0.1;
/** More than one camera may draw the same picture. */
const shortestStep = 0.002;

/** Room for a third more than what flies on average. */
export function trackCapacity(component: unknown): number {
  const { oneShot, maxEmission, maxEnergy } = recordOr(component);
  const most = oneShot ? numberOr(maxEmission) : numberOr(maxEmission) * numberOr(maxEnergy);
  return Math.max(4, Math.min(256, Math.ceil(most * 1.3) + 2));
}

/** Hangs the tracks on the nodes of a model, and gives their emitters in the same order. */
export function attachTrackParticles(
  assets: string,
  model: Object3D,
  tracks: readonly ParticleTrackSpec[] | null | undefined,
): Sparks[] {
  return (tracks ?? []).map((track) => {
    const name = `trk_${PropertyBinding.sanitizeNodeName(track.n)}`;
    return attachTrack(assets, model.getObjectByName(name) ?? model, track);
  });
}

function attachTrack(assets: string, node: Object3D, { c, m }: ParticleTrackSpec): Sparks {
  const material = emitterMaterial(assets, m);
  const pool = new PooledParticleMesh(node, material, trackCapacity(c.emitter));
  const sparks = new Sparks(node, c, material, pool);
  const isInWorld = Boolean(recordOr(c.emitter)["worldSpace"]);
  const frame = { cam: new CameraFrame(), random, isDrawing: true };
  let last: number | null = null;
  pool.mesh.onBeforeRender = (_renderer, _scene, camera) => {
    if (isInWorld) pool.mesh.matrixWorld.identity();
    const now = pageClock.now();
    const dt = last === null ? 0 : Math.min(longestStep, (now - last) / 1000);
    if (last !== null && dt < shortestStep) return;
    last = now;
    pool.showWritten();
    frame.cam.read(camera);
    if (dt > 0 && !sparks.dead) sparks.update(dt, frame);
  };
  return sparks;
}
