// The models that a stage makes its monsters from: those of its map, of the model files, and of the players' bodies.
import { MeshLambertMaterial, type Object3D } from "three";
import { clone } from "three/addons/utils/SkeletonUtils.js";
import { keepLoading } from "../../core/assets/load-retry";
import { isMesh } from "../../world/scene/node-kinds";
import { materialsOf } from "../../world/scene/scene";
import { loadCachedMonsterModel } from "./models";
import { usualStats } from "./stats";
import type { MonsterDirectorOptions, MonsterTemplate, MonsterWorld } from "./types";

const shadowName = "ShadowCopy";
/** Seconds. A player's body comes with his clothes, which may take a while. */
const bodyWait = { step: 0.25, most: 30 } as const;

export class Templates {
  private readonly byName = new Map<string, MonsterTemplate>();
  private readonly byUid = new Map<number | null, MonsterTemplate>();

  constructor(
    private readonly options: Pick<MonsterDirectorOptions, "assets" | "hooks" | "chapter">,
    private readonly life: MonsterWorld["life"],
  ) {}

  /** The first of a name counts. A snowman's stages are only in its own file. */
  addFromMap(name: string, template: () => MonsterTemplate): void {
    if (name !== "Snowman" && !this.byName.has(name)) this.byName.set(name, template());
  }

  async ensure(name: string, copyUid: number | null = null): Promise<MonsterTemplate | null> {
    const known = this.byName.get(name);
    if (known) return known;
    if (name === shadowName) return this.copyTemplate(copyUid);
    // Without it the goal may be out of reach.
    const loaded = await keepLoading(
      () => loadCachedMonsterModel(this.options.assets, name),
      () => this.life.disposed,
    ).catch(() => null);
    if (loaded) this.byName.set(name, loaded);
    return loaded;
  }

  /** Waits for the player's body while he is in the party. */
  private async copySource(uid: number | null) {
    for (let waited = 0; waited < bodyWait.most; waited += bodyWait.step) {
      const source = this.options.hooks.copySource?.(uid);
      if (!source || source.avatar) return source;
      await new Promise<void>((go) => this.life.later(bodyWait.step, go));
    }
    return null;
  }

  /** A player's body, in the colours of a shadow. */
  private async copyTemplate(uid: number | null): Promise<MonsterTemplate | null> {
    const known = this.byUid.get(uid);
    if (known) return known;
    const source = await this.copySource(uid);
    const body = source?.avatar?.root.children[0];
    if (!source?.avatar || !body) return null;
    const node = clone(body);
    node.traverse((part) => this.darken(part));
    const stats = { ...usualStats(this.options.chapter), ...source.stats };
    const template = { node, clips: source.avatar.clips, stats, copy: true };
    this.byUid.set(uid, template);
    return template;
  }

  private darken(part: Object3D): void {
    if (!isMesh(part)) return;
    const dark = materialsOf(part).map((material) => {
      const copy = material.clone();
      if (copy instanceof MeshLambertMaterial) copy.setValues({ color: 0x3a2f52, emissive: 0x1c0d33 });
      this.life.add(() => copy.dispose());
      return copy;
    });
    part.material = Array.isArray(part.material) ? dark : dark[0];
  }
}
