// What fishing does to the water: splashes, spreading rings, and the catch that flies to its angler.
import {
  Group,
  Mesh,
  MeshBasicMaterial,
  type Object3D,
  RingGeometry,
  Sprite,
  SpriteMaterial,
  SRGBColorSpace,
  type Vector3,
} from "three";
import { config } from "../../core/config";
import { itemIconUrl } from "../../game/rules/items/items";
import type { RenderEngine } from "../engine/engine";
import { EffectsManager } from "../fx/manager";
import { fileTexture } from "../graphics/file-texture";
import { disposeMeshTree } from "./tackle";

interface Ripple {
  readonly node: Object3D;
  /** Seconds in which `t` goes from 0 to 1. */
  readonly span: number;
  /** The `t` at which it is gone. */
  readonly end: number;
  t: number;
  show(t: number): void;
}

const ringOpacity = 0.7;
/** Metres over the angler's feet. */
const catchHeight = 1.4;

export class Ripples {
  /** Holds all that is drawn of fishing, but for the rods. */
  readonly group = new Group();
  private readonly fx: EffectsManager;
  private readonly live: Ripple[] = [];

  constructor(engine: RenderEngine) {
    this.fx = new EffectsManager(engine, config.assetBase);
    this.group.name = "fishing";
    engine.scene.add(this.group);
  }

  splash(at: Vector3, big = false): void {
    void this.fx.spawn("mount:KrathongMount", "wave_ring", at);
    if (big) void this.fx.spawn("special", "waterBall_hit", at);
    this.ring(at, big ? 1.6 : 0.8);
  }

  ring(at: Vector3, size: number): void {
    const material = new MeshBasicMaterial({ color: "#e8f6ff", transparent: true, depthWrite: false });
    const node = new Mesh(new RingGeometry(0.16, 0.22, 28).rotateX(-Math.PI / 2), material);
    node.position.copy(at).y += 0.02;
    this.start(node, 1.2, 1, (t) => {
      const width = 1 + t * 5 * size;
      node.scale.set(width, 1, width);
      material.opacity = ringOpacity * (1 - t);
    });
  }

  /** The item's picture flies in an arc to the angler, wherever he is by then, and fades there. */
  flyCatch(code: string, from: Vector3, angler: { readonly pos: Vector3 }): void {
    const map = fileTexture(itemIconUrl(code));
    map.colorSpace = SRGBColorSpace;
    const material = new SpriteMaterial({ map, transparent: true, depthWrite: false });
    const node = new Sprite(material);
    node.scale.setScalar(0.8);
    this.start(node, 0.7, 1.35, (t) => {
      const r = Math.min(1, t);
      node.position.lerpVectors(from, angler.pos, r).y += catchHeight * r + Math.sin(r * Math.PI) * 2.2;
      material.opacity = Math.max(0, 1 - (t - r) * 3);
    });
  }

  private start(node: Object3D, span: number, end: number, show: (t: number) => void): void {
    // Sorted by distance alone, a wide sheet of water would often be drawn over what lies on it.
    node.renderOrder = 1;
    show(0);
    this.group.add(node);
    this.live.push({ node, span, end, t: 0, show });
  }

  update(dt: number): void {
    for (let i = this.live.length - 1; i >= 0; i--) {
      const ripple = this.live[i];
      ripple.t += dt / ripple.span;
      if (ripple.t < ripple.end) ripple.show(ripple.t);
      else {
        disposeMeshTree(ripple.node);
        this.live.splice(i, 1);
      }
    }
  }

  dispose(): void {
    this.fx.dispose();
    disposeMeshTree(this.group);
  }
}
