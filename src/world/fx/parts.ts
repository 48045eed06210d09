// Makes the parts of a node from the components that its description names, in their fixed order.
import { type Material, Mesh, MeshBasicMaterial, type Object3D, Vector3 } from "three";
import { listOr, ownValue, recordOr, textOr } from "../../core/read";
import { Bolt } from "./bolt";
import { Cards } from "./cards";
import { BranchLife, Fade, SparksSwitch, veilDefaults } from "./controls";
import { CurveParticles } from "./curve-particles";
import { Emblem } from "./emblem";
import { ProjectileMotion } from "./flight";
import { HandItemCopy, handItemBones } from "./hand-item";
import { emitterMaterial, modelMaterial } from "./materials";
import { NeedlePrisonRing } from "./needles";
import { readOnce } from "./params";
import { Rings } from "./rings";
import { Sparks } from "./sparks";
import { Spiral } from "./spiral";
import { Streaks } from "./streaks";
import { MotionTrail, Ribbon } from "./trails";
import type { EffectNodeSpec, EffectOwner, EffectPart, EffectWorld, LiveEffect, MaterialSpec } from "./types";

const place = new Vector3();

/** What a part may ask for when it is made. */
interface Making {
  readonly node: Object3D;
  readonly spec: EffectNodeSpec;
  readonly components: Readonly<Record<string, unknown>>;
  /** A material for what an emitter draws. */
  readonly material: () => Material;
  readonly world: EffectWorld;
  readonly effect: LiveEffect;
  readonly owner: EffectOwner | null;
  readonly target: MakingTarget;
}
type MakingTarget = ConstructorParameters<typeof Bolt>[3];

type Maker = (component: unknown, making: Making) => EffectPart | readonly EffectPart[];

/** Nodes with one of these draw what it emits, and not their own mesh. */
const emitters: readonly (readonly [name: string, make: Maker])[] = [
  ["RingEmitter", (own, { node, material }) => new Rings(node, own, material())],
  ["LineEmitter", (own, { node, material }) => new Streaks(node, own, material())],
  ["ImageEmitter", (own, { node, material }) => new Cards(node, own, material())],
  ["VortexEmitter", (own, { node, material, world }) => new Spiral(node, own, material(), world)],
  ["TrailEmitter", (own, { node, material, world }) => new Ribbon(node, own, material(), world)],
  ["BoltEmitter", (own, { node, material, target }) => new Bolt(node, own, material(), target)],
  ["trail", (own, { node, material }) => new MotionTrail(node, own, material())],
];

const others: readonly (readonly [name: string, make: Maker])[] = [
  [
    "EmblemEmitter",
    (own, { node, world }) => (textOr(recordOr(own)["image"]) ? new Emblem(node, own, world) : []),
  ],
  ["AlphaTimer", (own, { node, world }) => new Fade(node, own, world)],
  [
    "Penguin_arcticEmperor",
    (own, { node, world }) => new Fade(node, own, world, { defaults: veilDefaults, scale: 1 }),
  ],
  [
    "emitter",
    (_own, { node, components, material, world }) => {
      const sparks = new Sparks(node, components, material(), world);
      const control = components["EmitterControl"];
      return control ? [sparks, new SparksSwitch(node, control, sparks)] : sparks;
    },
  ],
  [
    "ProjectileControl",
    (own, { node, components }) =>
      new ProjectileMotion(
        node,
        own,
        listOr(components["scripts"]).map((script) => textOr(script)),
      ),
  ],
  [
    "shuriken",
    (own, { node, components, material, world }) =>
      new CurveParticles(node, own, components["psr"], material(), world),
  ],
  [
    "scripts",
    (own, { node, spec, owner, effect }) => {
      const scripts = listOr(own).map((script) => textOr(script));
      const isClear = spec.n === "clearArrow";
      const items = scripts
        .map((script) => ownValue(handItemBones, script))
        .filter((item) => item !== undefined)
        .map((item) => new HandItemCopy(node, item, owner, isClear));
      return scripts.includes("Chameleon_needlePrison")
        ? [...items, new NeedlePrisonRing(node, effect)]
        : items;
    },
  ],
  [
    "OnGround",
    (_own, { node, world }) => {
      layOnGround(node, world);
      return [];
    },
  ],
  ["EffectControl", (own, { node, effect }) => new BranchLife(node, own, effect.parts)],
];

/** Lays a node on the ground, however high in the air its effect is played. */
function layOnGround(node: Object3D, { groundBelow }: EffectWorld): void {
  const { y } = node.getWorldPosition(place);
  const ground = groundBelow?.(place) ?? null;
  if (ground === null) return;
  node.position.y += ground - y;
  node.updateMatrix();
}

const emitting = new Set([...emitters.map(([name]) => name), "emitter", "shuriken"]);

/** Stays in its place for what hangs on it, and is never seen. */
const unseen = new MeshBasicMaterial({ visible: false });

/** Gives a node the look that its description asks for, and makes its parts. */
export function setUpNode(
  node: Object3D,
  spec: EffectNodeSpec,
  making: Pick<Making, "world" | "effect" | "owner" | "target">,
  parts: EffectPart[],
): void {
  if (spec.a === false) {
    node.visible = false;
    return;
  }
  const { world, effect, owner, target } = making;
  const { components, emits, makers } = readOnce(spec, emitting, () => planOf(spec));
  if (emits) {
    if (node instanceof Mesh) node.material = unseen;
  } else if (spec.m) dress(node, world.assets, spec.m);
  const material = () => emitterMaterial(world.assets, spec.m);
  const all: Making = { node, spec, components, material, world, effect, owner, target };
  for (const { own, make } of makers) {
    const made = make(own, all);
    if ("update" in made) parts.push(made);
    else parts.push(...made);
  }
}

/** What a node's description asks for, which is the same each time. */
function planOf(spec: EffectNodeSpec) {
  const components = recordOr(spec.c);
  const makers = [...emitters, ...others].map(([name, make]) => ({ own: components[name], make }));
  return {
    components,
    emits: [...emitting].some((name) => components[name] != null),
    makers: makers.filter(({ own }) => own !== undefined && own !== null),
  };
}

/** The material of a node is that of all meshes under it. */
function dress(node: Object3D, assets: string, spec: MaterialSpec): void {
  node.traverse((mesh) => {
    if (mesh instanceof Mesh) mesh.material = modelMaterial(assets, spec, mesh.material.map ?? null);
  });
}
