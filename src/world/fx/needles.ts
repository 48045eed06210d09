// A prison of arrows: one after the other they strike the ground in a ring, until sixteen stand there.

import type { Object3D } from "three";
import { Quaternion, Vector3 } from "three";
import { nodeFacing } from "../body/front";
import { contentAnglesToQuat } from "../space";
import type { EffectPart, EffectWorld, LiveEffect } from "./types";

const arrows = 16;
const period = 0.05;
/** Three turns in all. */
const angle = (67.5 * Math.PI) / 180;

/** Upright, once the spawn has turned it round. */
const standing = nodeFacing(contentAnglesToQuat(-90, 0, 0), new Quaternion());

export class NeedlePrisonRing implements EffectPart {
  private clock = 0;
  private started = 0;
  private readonly kids: LiveEffect[] = [];

  constructor(
    readonly node: Object3D,
    private readonly effect: LiveEffect,
  ) {}

  update(dt: number, world: EffectWorld): void {
    this.clock += dt;
    const radius = this.effect.cage ?? 1;
    for (; this.started < arrows && this.clock >= this.started * period; this.started += 1) {
      const around = this.started * angle;
      const point = new Vector3(radius * Math.sin(around), 0, -radius * Math.cos(around));
      const strike = world.spawn(
        this.effect.rc,
        "needlePrison_arrow",
        this.node.localToWorld(point),
        standing,
      );
      void strike.then((arrow) => this.keep(arrow));
    }
  }

  private keep(arrow: LiveEffect | null): void {
    if (!arrow) return;
    if (this.effect.disposed) {
      end(arrow);
      return;
    }
    this.node.attach(arrow.root);
    arrow.attached = arrow.persist = true;
    this.kids.push(arrow);
  }

  dispose(): void {
    for (const arrow of this.kids.splice(0)) end(arrow);
  }
}

function end(effect: LiveEffect): void {
  effect.persist = false;
  effect.t = Number.POSITIVE_INFINITY;
}
