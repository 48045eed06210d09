// The chameleon circles his target and shoots as he goes, while a ghost of him circles the other way.
import type { Vector3 } from "three";
import { withEffect } from "../../../world/fx/end-effect";
import type { LiveEffect } from "../../../world/fx/types";
import { yawOf } from "../../../world/space";
import type { CastContext, SkillFn } from "../../hero-api";
import { forward } from "../../space/directions";
import { flatDist } from "../../space/shapes";
import { beats, foesAtBarrel, lives, strike } from "../common";
import { noteSlain, rangeTier, rayLength, shootArrow } from "./arrows";
import { passives } from "./passives";

type At = Readonly<Vector3>;

export const strideGhosts = { l: "doubleStrider_left", r: "doubleStrider_right" } as const;
export type StrideSide = keyof typeof strideGhosts;

const ghostSpeed = 7.5;

/** It walks alike on the caster's page and on the others'. */
export class StrideGhost {
  effect: LiveEffect | null = null;

  constructor(
    private readonly side: StrideSide,
    readonly pos: Vector3,
    public heading: number,
    private readonly around: At | null,
  ) {}

  step(dt: number): void {
    const { pos, around, effect } = this;
    if (around) this.heading = yawOf(around.x - pos.x, around.z - pos.z);
    const step = (this.side === "l" ? ghostSpeed : -ghostSpeed) * dt;
    pos.x -= Math.cos(this.heading) * step;
    pos.z += Math.sin(this.heading) * step;
    effect?.root.position.copy(pos);
    effect?.root.rotation.set(0, this.heading + Math.PI, 0);
  }
}

function startGhost(c: CastContext, side: StrideSide, around: At | null): StrideGhost {
  const ghost = new StrideGhost(side, c.pos().clone(), c.yaw(), around);
  c.tell(`dbl:${side}`, around ? [around] : []);
  withEffect(c.fxAt(strideGhosts[side], c.pos(), "f", true), (effect) => {
    ghost.effect = effect;
  });
  return ghost;
}

/** Metres to the right of whoever shoots. The ghost's mirrors his own. */
const muzzles = { l: [-0.38, 0.4], r: [0.4, -0.38] } as const;

const stride =
  (side: StrideSide, shoot: (c: CastContext, from: At, dir: At, by: At, own: boolean) => void): SkillFn =>
  (c) => {
    const tooFar = lives(c.target) && flatDist(c.target.pos, c.pos()) >= 18 + 4 * rangeTier(c);
    const target = lives(c.target) && !tooFar ? c.target : null;
    const centre = target && { pos: target.pos.clone() };
    if (tooFar) c.say("Target too far");
    if (centre) c.face(centre);
    else c.faceCamera();
    const ghost = c.has(passives.strideGhost) ? startGhost(c, side, centre?.pos ?? null) : null;
    c.tick((dt) => {
      if (centre) c.face(centre);
      ghost?.step(dt);
    });
    const volley = (pos: At, yaw: number, own: boolean): void => {
      const from = c.local(muzzles[side][own ? 0 : 1], 1.2, 1, yaw).add(pos);
      shoot(c, from, lives(target) ? c.center(target).sub(from).normalize() : forward(yaw), pos, own);
    };
    for (const time of beats(0.366, 0.433, 2 * c.sLv + 1))
      c.at(time, () => {
        volley(c.pos(), c.yaw(), true);
        if (ghost) volley(ghost.pos, ghost.heading, false);
      });
  };

function pierce(c: CastContext, from: At, dir: At, by: At, own: boolean): void {
  const near = foesAtBarrel(c, from, by).map(({ t }) => t);
  const beyond = c.ray(from, dir, rayLength(c), { all: true, map: false }).flatMap(({ foe }) => foe ?? []);
  c.shotFx("rightStride_fire", from, dir);
  strike(c, new Set([...near, ...beyond]), {
    dmg: Math.trunc(0.4 * c.s.atk),
    ko: 2,
    code: 299 + 2 * c.sLv,
    force: dir.clone().setLength(0.2),
    sp: own ? 1 : 0,
    landed: (foe) => own && noteSlain(c, foe),
  });
}

export const strideSkills = { leftStride: stride("l", shootArrow), rightStride: stride("r", pierce) };
