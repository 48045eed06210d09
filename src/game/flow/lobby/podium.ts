// The character that turns on the podium of the character screens.
import { Box3, Group, type Object3D, SpotLight, Vector3 } from "three";
import { keepLoading } from "../../../core/assets/load-retry";
import { config } from "../../../core/config";
import { Scope } from "../../../core/scope";
import type { RenderEngine } from "../../../world/engine/engine";
import { buildHeroModel, type HeroModel } from "../../../world/heroes/heroes";
import { disposeObjectTree } from "../../../world/scene/scene";
import type { LobbyLayout, LobbyPodium, LobbyScene } from "../client";

/** Radians a second: by itself, and while a turn button is held. */
const idleTurn = 0.5;
const heldTurn = 2.4;
const lowest = 1.2;

/** Shines on the character alone, from beside the camera: the scene around it lies in the dusk. */
function makeKeyLight(): Object3D[] {
  const light = new SpotLight(0xfff0d8, 30, 7, 0.42, 0.7, 1.6);
  light.position.set(1.6, 3.2, 3.4);
  light.target.position.set(0, 0.9, 0);
  return [light, light.target];
}

export class Podium implements LobbyPodium {
  private readonly group = new Group();
  private hero: HeroModel | null = null;
  private race: string | null = null;
  private angle = 0;
  private held = 0;
  /** An angle was asked for. */
  private faced = false;
  /** The player has turned the character himself, so it stays as he left it. */
  private turned = false;
  private height = 1.6;
  /** Counts what was asked to be shown: a model that arrives late is not wanted any more. */
  private asked = 0;
  private readonly scope = new Scope();

  constructor(
    engine: RenderEngine,
    private readonly lobby: LobbyScene,
    layout: LobbyLayout,
  ) {
    this.group.add(...makeKeyLight());
    engine.scene.add(this.group);
    this.scope.add(() => this.group.removeFromParent());
    this.scope.add(engine.onUpdate((dt) => this.update(dt)));
    this.layout(layout);
  }

  layout(name: LobbyLayout): void {
    this.lobby.present(this.group, this.height, name);
  }

  face(angle: number | null = null): void {
    this.faced = angle !== null;
    if (angle !== null) this.angle = angle;
    this.turned = false;
  }

  turnBy(radians: number): void {
    this.turned = true;
    this.angle += radians;
  }

  hold(speed: number): void {
    this.held = speed;
    if (speed !== 0) this.turned = true;
  }

  pose(clip: string): void {
    this.hero?.play(clip);
  }

  async show(
    race: string | null,
    armour = "none",
    skin = 100,
    weapon: string | null = null,
    accessory: string | null = null,
    trinket: string | null = null,
  ): Promise<void> {
    const number = ++this.asked;
    if (race !== this.race) {
      this.turned = false;
      this.held = 0;
      if (!this.faced) this.angle = 0;
      this.race = race;
    }
    if (race === null) {
      this.replaceHero(null);
      return;
    }
    const stale = (): boolean => number !== this.asked || this.scope.disposed;
    const hero = await keepLoading(
      () => buildHeroModel(config.assetBase, race, armour, skin, weapon, accessory, trinket),
      stale,
    );
    if (stale()) disposeObjectTree(hero.root);
    else this.replaceHero(hero);
  }

  dispose(): void {
    this.replaceHero(null);
    this.scope.dispose();
  }

  private replaceHero(hero: HeroModel | null): void {
    if (this.hero) {
      this.hero.root.removeFromParent();
      disposeObjectTree(this.hero.root);
    }
    this.hero = hero;
    if (!hero) return;
    const { root } = hero;
    hero.play("root", { fade: 0 });
    root.rotation.y = 0;
    this.group.add(root);
    root.updateWorldMatrix(true, true);
    const size = new Box3().setFromObject(root).getSize(new Vector3());
    this.height = Math.max(lowest, size.y);
    this.lobby.fit(this.height, Math.max(size.x, size.z));
    root.rotation.y = this.angle;
  }

  private update(dt: number): void {
    if (this.held !== 0) this.angle += dt * this.held * heldTurn;
    else if (!this.faced && !this.turned) this.angle += dt * idleTurn;
    if (!this.hero) return;
    this.hero.root.rotation.y = this.angle;
    this.hero.mixer.update(dt);
  }
}
