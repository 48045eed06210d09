// Parts that draw nothing themselves: they fade, switch and end the others.
import { type Material, Mesh, type Object3D } from "three";
import type { Outside } from "../../core/read";
import { cloneMaterial } from "./materials";
import { readParams } from "./params";
import type { Sparks } from "./sparks";
import type { EffectPart, EffectWorld } from "./types";

const fadeDefaults = {
  MinAlpha: 0,
  MaxAlpha: 1,
  FadeDelay: 0,
  FadeEaseIn: 0,
  FadeMiddle: 0,
  FadeEaseOut: 0,
  repeat: false,
  /** Nothing is left to see after the end. */
  endDestroy: false,
};

/** A veil round its caster is thinner than other things that fade. */
export const veilDefaults = { ...fadeDefaults, MaxAlpha: 0.195 };

/** Gives a mesh a material of its own, since others of the kind don't fade, and says how much of a fade it takes. */
function letFade(mesh: Mesh<Mesh["geometry"], Material>, scale: number): void {
  mesh.material = cloneMaterial(mesh.material);
  mesh.material.transparent = true;
  mesh.material.userData["fadeScale"] = scale;
}

function meshesBelow(node: Object3D): Mesh<Mesh["geometry"], Material>[] {
  const found: Mesh<Mesh["geometry"], Material>[] = [];
  node.traverse((mesh) => {
    if (mesh instanceof Mesh && !Array.isArray(mesh.material)) found.push(mesh);
  });
  return found;
}

interface Faded {
  readonly material: Material;
  readonly scale: number;
}

export class Fade implements EffectPart {
  dead = false;
  private readonly params;
  private start: number;
  private faded: readonly Faded[] | null = null;

  constructor(
    readonly node: Object3D,
    component: Outside,
    world: EffectWorld,
    { defaults = fadeDefaults, scale }: { defaults?: typeof fadeDefaults; scale?: number } = {},
  ) {
    this.params = readParams(defaults, component);
    this.start = world.time;
    for (const mesh of meshesBelow(node)) {
      const { userData, opacity } = mesh.material;
      letFade(mesh, scale ?? (userData["alphaDouble"] ? 2 : opacity || 1));
    }
  }

  /** The nodes below were dressed after this part was made, and have emitters and perhaps fades of their own. */
  private findFaded(): Faded[] {
    return meshesBelow(this.node).map((mesh) => {
      if (mesh.material.userData["fadeScale"] === undefined) letFade(mesh, 1);
      return { material: mesh.material, scale: mesh.material.userData["fadeScale"] };
    });
  }

  private alphaAt(time: number): number {
    const { MinAlpha, MaxAlpha, FadeDelay, FadeEaseIn, FadeMiddle, FadeEaseOut, repeat } = this.params;
    let since = time - this.start - FadeDelay;
    if (since < 0) return MinAlpha;
    if (since < FadeEaseIn) return MinAlpha + ((MaxAlpha - MinAlpha) * since) / FadeEaseIn;
    since -= FadeEaseIn + FadeMiddle;
    if (since < 0) return MaxAlpha;
    if (since < FadeEaseOut) return MaxAlpha + ((MinAlpha - MaxAlpha) * since) / FadeEaseOut;
    if (repeat) this.start = time;
    else if (this.params.endDestroy) this.dead = true;
    return MinAlpha;
  }

  update(_dt: number, { time }: EffectWorld): void {
    this.faded ??= this.findFaded();
    const alpha = this.alphaAt(time);
    if (this.dead) {
      this.node.visible = false;
      return;
    }
    for (let i = 0; i < this.faded.length; i += 1) {
      const { material, scale } = this.faded[i];
      material.opacity = Math.min(1, scale * alpha);
    }
  }
}

const switchDefaults = { Delay: 0, Life: 0, AfterLife: 0 };

/** Lets sparks fly for a while, also beyond the life of their effect. */
export class SparksSwitch implements EffectPart {
  dead = false;
  private readonly params;
  private clock = 0;

  constructor(
    readonly node: Object3D,
    component: Outside,
    private readonly sparks: Sparks,
  ) {
    this.params = readParams(switchDefaults, component);
    if (this.params.Delay > 0) sparks.emit = false;
  }

  update(dt: number): void {
    const { Delay, Life, AfterLife } = this.params;
    this.clock += dt;
    if (this.clock >= Life + Delay) this.sparks.emit = false;
    else if (this.clock > Delay) this.sparks.emit = true;
    if (this.clock < Life + Delay + AfterLife) return;
    this.sparks.forget();
    this.dead = true;
  }
}

const lifeDefaults = { life: 0, afterLife: 0, followState: false, followPosition: false };

const isUnder = (node: Object3D | null | undefined, top: Object3D): boolean => {
  for (let above = node; above; above = above.parent) if (above === top) return true;
  return false;
};

/** Ends the parts below a node before the rest of their effect. */
export class BranchLife implements EffectPart {
  dead = false;
  private readonly params;
  private clock = 0;
  private isStopped = false;

  constructor(
    readonly node: Object3D,
    component: Outside,
    private readonly all: readonly EffectPart[],
  ) {
    this.params = readParams(lifeDefaults, component);
  }

  private below(): EffectPart[] {
    return this.all.filter((part) => part !== this && isUnder(part.node, this.node));
  }

  update(dt: number): void {
    const { life, afterLife, followState, followPosition } = this.params;
    this.clock += dt;
    if (this.clock >= life + afterLife) {
      this.node.visible = false;
      for (const part of this.below()) {
        part.dead = true;
        part.dispose?.();
      }
      this.dead = true;
    } else if (this.clock < life) {
      if (followState || followPosition) this.clock = life;
    } else if (!this.isStopped) {
      this.isStopped = true;
      for (const part of this.below()) {
        if (part.emit !== undefined) part.emit = false;
        if (part.repeats !== undefined) part.repeats = false;
      }
    }
  }
}
