// The chameleon's cage: a ring of walls that nobody walks through, and the rain of arrows that he sends into it.
import { BufferGeometry, DoubleSide, Mesh, MeshBasicMaterial, Vector3 } from "three";
import type { Undo } from "../../../core/scope";
import type { CollisionWorld } from "../../../world/collision/collision";
import { endEffect } from "../../../world/fx/end-effect";
import type { SkillFn } from "../../hero-api";
import { laterHere, lives, raceMemory, sameStage, strike, wholeDamage } from "../common";
import { noteSlain } from "./arrows";

export const cageEffect = "finalEntrapment";

type Ring = readonly [xRadius: number, zRadius: number, height: number];

// biome-ignore format: one band a line
const cageRing: readonly (readonly [lower: Ring, upper: Ring, facing: 1 | -1])[] = [
  [[4.918, 4.827, -2.245], [3.953, 3.862, 3.631], -1],
  [[5.132, 5.037, -2.342], [4.124, 4.029, 3.789],  1],
];
const segments = 24;

function pointOf([xRadius, zRadius, height]: Ring, k: number): Vector3 {
  const angle = (2 * Math.PI * k) / segments;
  return new Vector3(xRadius * Math.sin(angle), height, -zRadius * Math.cos(angle));
}

function cageCorners(): Vector3[] {
  const corners: Vector3[] = [];
  for (const [lower, upper, facing] of cageRing)
    for (let k = 0; k < segments; k++) {
      const [a, b, c, d] = [
        pointOf(lower, k),
        pointOf(lower, k + 1),
        pointOf(upper, k + 1),
        pointOf(upper, k),
      ];
      corners.push(...(facing < 0 ? [a, b, c, a, c, d] : [a, c, b, a, d, c]));
    }
  return corners;
}

/** Raises the walls, and gives what takes them down. */
export function cageWalls(nav: CollisionWorld | null, centre: Readonly<Vector3>): Undo {
  if (!nav) return () => {};
  const mesh = new Mesh(
    new BufferGeometry().setFromPoints(cageCorners()),
    new MeshBasicMaterial({ side: DoubleSide }),
  );
  mesh.position.copy(centre);
  const remove = nav.addWall(mesh);
  return () => {
    remove();
    mesh.geometry.dispose();
    mesh.material.dispose();
  };
}

/** He has one cage at a time. */
const memoryOf = raceMemory("chmCage", (): { end: Undo | null } => ({ end: null }));

const finalEntrapment_cast: SkillFn = (c) => {
  const { target } = c;
  if (!lives(target)) return;
  c.at(0.4, () => {
    const memory = memoryOf(c);
    const seconds = Math.floor(c.cha(2 * c.sLv + 3));
    const [centre, until, here] = [target.pos.clone(), c.now() + seconds, sameStage(c)];
    memory.end?.();
    const effect = c.fxAt(cageEffect, centre, null, false, seconds);
    const removeWalls = cageWalls(c.nav, centre);
    const end = (): void => {
      memory.end = null;
      endEffect(effect);
      removeWalls();
    };
    memory.end = end;
    c.setCage(centre, seconds);
    c.every(() => {
      if (memory.end === end && (c.now() >= until || !here())) end();
      return memory.end === end;
    });
  });
};

const tormentRain: SkillFn = (c) => {
  const { cage } = c;
  if (!cage) return;
  c.face(cage);
  c.at(1.2, () => {
    const yaw = c.yaw();
    laterHere(c, 0.8, () => c.fxAt("tormentRain_fire", cage.pos, yaw));
    laterHere(c, 1, () =>
      strike(c, c.area(8, 10, cage.pos), {
        dmg: wholeDamage(c, 0.5, 60),
        ko: 1,
        code: 273,
        landed: (foe) => noteSlain(c, foe),
      }),
    );
  });
};

export const cageSkills = { finalEntrapment_cast, tormentRain };
