// A small world for tests: a course of boxes, a hero without a body, and a clock that the test moves.
import {
  BoxGeometry,
  DoubleSide,
  Group,
  type Material,
  Mesh,
  MeshBasicMaterial,
  Object3D,
  PerspectiveCamera,
  Scene,
  Vector3,
} from "three";
import { vi } from "vitest";
import { CollisionWorld } from "../collision/collision";
import type { RenderEngine } from "../engine/engine";
import type { HeroModel } from "../heroes/heroes";
import type { Point } from "../space";
import { PlayerController } from "./controller";

export interface SentMove {
  at: number;
  position: Point;
  speed: number;
  dirX: number;
  dirZ: number;
}

const solid: Material = new MeshBasicMaterial();

/** A box by its middle and size, standing on its lower side. */
export function box(x: number, y: number, z: number, wide: number, high: number, deep: number): Mesh {
  const mesh = new Mesh(new BoxGeometry(wide, high, deep), solid);
  mesh.position.set(x, y + high / 2, z);
  return mesh;
}

/** A ramp that rises toward +z by an angle. */
export function ramp(x: number, z: number, degrees: number): Mesh {
  const mesh = new Mesh(new BoxGeometry(6, 0.2, 30), new MeshBasicMaterial({ side: DoubleSide }));
  mesh.position.set(x, 0, z);
  mesh.rotation.x = -(degrees * Math.PI) / 180;
  return mesh;
}

/** 60 m of ground whose top is at 0. */
export const floor = (): Mesh => box(0, -1, 0, 60, 1, 60);

export interface FakeHero extends HeroModel {
  /** Every clip asked for. */
  readonly played: string[];
}

export function fakeHero(race = "rab", clips = ["root", "run", "walk", "falling"]): FakeHero {
  const played: string[] = [];
  const hero = {
    root: new Group(),
    mixer: { timeScale: 1, update: () => {}, clipAction: () => null, stopAllAction: () => {} },
    clips: new Map(clips.map((name) => [name, null])),
    race,
    height: 1.5,
    skin: 100,
    played,
    action: null as { getClip(): { name: string } } | null,
    play(name: string) {
      if (!hero.clips.has(name)) return null;
      played.push(name);
      hero.action = { getClip: () => ({ name }) };
      return { timeScale: 1 };
    },
  };
  return hero as unknown as FakeHero;
}

/** The engine as far as the world's actors use it. */
export interface FakeEngine extends RenderEngine {
  /** One frame. */
  advance(dt: number): void;
}

export function fakeEngine(): FakeEngine {
  const updates = new Set<(dt: number) => void>();
  const engine = {
    scene: new Scene(),
    camera: new PerspectiveCamera(),
    canvas: new EventTarget(),
    rect: null,
    updates,
    onUpdate(fn: (dt: number) => void) {
      updates.add(fn);
      return () => updates.delete(fn);
    },
    advance(dt: number) {
      for (const fn of updates) fn(dt);
    },
  };
  return engine as unknown as FakeEngine;
}

/** Replaces what the controller takes from the page: for `beforeEach`, which undoes it after the test. */
export function fakePage(): () => void {
  vi.useFakeTimers({ toFake: ["performance", "setTimeout", "clearTimeout"] });
  vi.advanceTimersByTime(1000);
  vi.stubGlobal("window", new EventTarget());
  vi.stubGlobal("document", new EventTarget());
  vi.stubGlobal("HTMLInputElement", class {});
  vi.stubGlobal("HTMLTextAreaElement", class {});
  return () => {
    vi.useRealTimers();
    vi.unstubAllGlobals();
  };
}

/** A player of whom only these fields are there. Whoever turns or steers him writes to them, as the real one does. */
export function playerWith<T extends object>(fields: T): T & PlayerController {
  const player = Object.create(PlayerController.prototype);
  Object.defineProperties(player, Object.getOwnPropertyDescriptors(fields));
  player.own = player;
  return player;
}

export interface TrialOptions {
  race?: string;
  town?: boolean;
  at?: [x: number, y: number, z: number];
  camYaw?: number;
}

export class Trial {
  readonly engine = fakeEngine();
  readonly sent: SentMove[] = [];
  readonly hero: FakeHero;
  readonly player: PlayerController;

  /** Things to stand on and bump into, and a hero who looks toward +z with the camera behind him. */
  constructor(
    things: Object3D[],
    { race, town = false, at = [0, 0, 0], camYaw = Math.PI }: TrialOptions = {},
  ) {
    const map = new Object3D();
    map.add(...things);
    this.hero = fakeHero(race);
    this.player = new PlayerController({
      engine: this.engine,
      nav: new CollisionWorld(map),
      avatar: this.hero,
      session: {
        move: (position, speed, dirX, dirZ) => {
          this.sent.push({ at: performance.now(), position, speed, dirX, dirZ });
        },
      },
      position: new Vector3(...at),
      camYaw,
      town,
    });
  }

  press(...codes: string[]): void {
    for (const code of codes)
      window.dispatchEvent(Object.assign(new Event("keydown"), { code, repeat: false }));
  }

  release(...codes: string[]): void {
    for (const code of codes) window.dispatchEvent(Object.assign(new Event("keyup"), { code }));
  }

  /** Lets time pass in frames; calls `each` after every one of them. */
  run(seconds: number, each: () => void = () => {}, frame = 1 / 60): void {
    for (let left = seconds; left > frame / 2; left -= frame) {
      vi.advanceTimersByTime(frame * 1000);
      this.engine.advance(frame);
      each();
    }
  }
}
