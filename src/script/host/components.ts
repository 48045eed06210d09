// The components that scripts ask game objects for: small views onto what the mission really has.

import type { Material } from "three";
import { listOr } from "../../core/read";
import { isMesh } from "../../world/scene/node-kinds";
import type { SoundLoop } from "../../world/sound/audio";
import { fieldOf, flag, NullObject, type ScriptRecord, type ScriptValue, truthy } from "../core/values";
import { charOf, withLiveFields } from "./character-views";
import { playClip, ScriptGameObject } from "./game-object";
import type { ScriptHost } from "./host";
import { fakeShadowGod } from "./shadow-god";

export interface AudioView extends ScriptRecord {
  clip: ScriptValue;
  /** The camera's plays the music. */
  readonly music: boolean;
  volume: number;
  /** The name of the object's own looping sound, and that sound while it plays. */
  readonly own: string;
  sound: SoundLoop | null;
}

export const audioOf = (host: ScriptHost, go: ScriptGameObject): AudioView =>
  go.componentOnce<AudioView>("AudioSource", () => {
    const music = go === host.camera.go;
    const own = music ? "" : go.name.charAt(0).toLowerCase() + go.name.slice(1);
    return { __t: "AudioSource", clip: null, music, volume: music ? 1 : 0, own, sound: null };
  });

const faintest = 0.003;
const ownSoundLevel = 0.8;

export function ownSound({ ctx, life }: ScriptHost, view: AudioView, volume: number): void {
  if (!view.sound && volume > faintest && ctx.loopSound) {
    const sound = ctx.loopSound(view.own);
    life.add(() => sound.stop());
    view.sound = sound;
  }
  view.sound?.set(ownSoundLevel * volume);
}

export const emitterView = ({ ctx }: ScriptHost, go: ScriptGameObject): ScriptValue =>
  go.obj
    ? go.componentOnce("ParticleEmitter", () => {
        const emitters = ctx.sceneEmitters?.(go.name) ?? [];
        let on = emitters.some(({ emit }) => emit);
        const turn = (value: ScriptValue): void => {
          on = truthy(value);
          for (const emitter of emitters) emitter.emit = on;
        };
        return withLiveFields({ __t: "ParticleEmitter" }, { emit: [() => flag(on), turn] });
      })
    : NullObject;

export const colliderOf = (go: ScriptGameObject): ScriptRecord =>
  go.componentOnce("Collider", () => ({ __t: "Collider", go }));

export const rendererOf = (go: ScriptGameObject): ScriptRecord => ({ __t: "Renderer", go });

export function animation({ ctx, objects }: ScriptHost, go: ScriptValue): ScriptValue {
  if (!(go instanceof ScriptGameObject)) return NullObject;
  return go.componentOnce("Animation view", () => ({
    __t: "Animation",
    play(clip?: string): void {
      const { rig, monster, node } = go;
      if (rig) ctx.rigs?.s.useProp(rig, clip);
      if (monster) objects.director?.play(monster, clip ?? "", true);
      else if (go.anim) playClip(go, clip ?? "");
      else if (node && node !== rig) ctx.map?.useProp(node, clip);
    },
    isPlaying: () => (go.rig ? ctx.rigs?.s.playing(go.rig) : go.node && ctx.map?.playing(go.node)),
  }));
}

const materialOwners = new WeakMap<Material, ScriptGameObject>();

/** Bodies share their materials, so an object gets copies before a script may change them. */
export function materialsOf({ life }: ScriptHost, go: ScriptGameObject | null): ScriptRecord[] {
  const views: ScriptRecord[] = [];
  const own = (shared: Material): Material => {
    let material = shared;
    if (go && materialOwners.get(shared) !== go) {
      material = shared.clone();
      // A copy doesn't take these over by itself, and would lose what they add to its shader.
      material.onBeforeCompile = shared.onBeforeCompile;
      material.customProgramCacheKey = shared.customProgramCacheKey;
      materialOwners.set(material, go);
      life.add(() => material.dispose());
    }
    views.push({ __t: "Material", mats: [material] });
    return material;
  };
  go?.obj?.traverse((mesh) => {
    if (isMesh(mesh))
      mesh.material = Array.isArray(mesh.material) ? mesh.material.map(own) : own(mesh.material);
  });
  return views;
}

/** A quest's class is there once for each host, on the camera, whoever asks for it. */
export function questComponent(host: ScriptHost, type: string): ScriptRecord | null {
  if (type === host.cls || !/^Q\d+_[A-Za-z]+/.test(type) || !host.classes.has(type)) return null;
  const { go } = host.camera;
  const known = go.components.get(type);
  if (known) return known;
  const object = Object.assign(host.classes.newObject(type), { __go: go });
  go.components.set(type, object);
  host.initFields(object);
  return object;
}

/** A record that each host has one of. */
export const hostRecord = (host: ScriptHost, type: string): ScriptRecord =>
  host.camera.go.componentOnce(type, () => ({ __t: type }));

type Maker = (host: ScriptHost, go: ScriptGameObject, type: string) => ScriptValue;

const heldOnce: Maker = (_host, go, type) => go.componentOnce(type, () => ({ __t: type, go }));
const renderer: Maker = (_host, go) => rendererOf(go);
const icon: Maker = (_host, { node }, type) => (node ? { __t: type, icon: node } : NullObject);
const collider: Maker = (_host, go) => (go.node ? colliderOf(go) : NullObject);

const objectComponents: ReadonlyMap<string, Maker> = new Map(
  Object.entries<Maker>({
    CharacterControl: charOf,
    CharacterController: heldOnce,
    ParticleEmitter: emitterView,
    AudioSource: audioOf,
    MeshRenderer: renderer,
    SkinnedMeshRenderer: renderer,
    Renderer: renderer,
    IconControl: icon,
    NPCControl: icon,
    Collider: collider,
    BoxCollider: collider,
    MeshCollider: collider,
    DancerControl: (host, go, type) => (go.dancer ? heldOnce(host, go, type) : NullObject),
    FakeShadowGod: (host, go, type) => (go.monster?.name === type ? fakeShadowGod(host, go) : NullObject),
  }),
);

/** What is the same whichever object is asked. */
function hostComponent(host: ScriptHost, type: string): ScriptValue {
  if (type === host.cls) return host.self;
  if (type === "StoryGui" || type === "GameGui") return hostRecord(host, type);
  if (type === "PlayerCameraControl") return host.camera.control;
  if (type !== "ChangeGui") return questComponent(host, type);
  return host.camera.go.componentOnce(type, () =>
    withLiveFields({ __t: type }, { mState: () => host.ctx.altarState?.() ?? 0 }),
  );
}

/** A structure's view becomes a class, so that calls by name reach its functions. */
function structureView(host: ScriptHost, { monster }: ScriptGameObject, type: string): ScriptValue {
  const view = monster?.struct && host.objects.director?.structures.view(monster, type);
  if (view && !host.classes.has(type)) {
    const forward =
      (name: string) =>
      (_rt: unknown, self: ScriptValue, ...args: ScriptValue[]): ScriptValue => {
        const method = fieldOf(self, name);
        return typeof method === "function" ? method.apply(self, args) : null;
      };
    const methods = Object.fromEntries(
      listOr(fieldOf(view, "methods")).map((name) => [name, forward(String(name))]),
    );
    host.classes.merge({ types: { [type]: methods } });
  }
  return view || null;
}

export const behaviourOfClass = (go: ScriptGameObject, type: string): ScriptRecord | undefined =>
  go.behaviours.find(({ object }) => object.__t === type)?.object;

export function component(host: ScriptHost, go: ScriptValue, type: string): ScriptValue {
  if (!go) return null;
  const shared = hostComponent(host, type);
  if (shared) return shared;
  if (!(go instanceof ScriptGameObject)) return type === "CharacterControl" ? null : NullObject;
  const make = objectComponents.get(type);
  if (make) return make(host, go, type);
  return structureView(host, go, type) ?? behaviourOfClass(go, type) ?? NullObject;
}
