// Pictures that fly apart from where they appear: petals, smoke, flashes, marks on the ground.

import { type Material, type Object3D, Vector3 } from "three";
import { clamp01 } from "../../core/numbers";
import { randomFloat } from "../../core/random";
import { NodeSpace } from "./effect-space";
import { QuadMesh } from "./mesh";
import { randomAround, readParams } from "./params";
import { TimedShape } from "./timed-shape";
import type { EffectWorld } from "./types";

const defaults = {
  Delay: 0,
  Life: 1,
  Emission: 1,
  EmissionTime: 0,
  repeatForever: false,
  startPosition: [0, 0, 0],
  /** Cards stay where in the world they have appeared. */
  useWorldSpace: false,
  localVelocity: 0,
  rndVelocity: 0,
  rndScale: 0,
  rndRotation: 0,
  startAngle: 0,
  spreadAngle: 0,
  rndLife: 0,
  worldVelocity: [0, 0, 0],
  Rotation: 0,
  startWidth: 0,
  endWidth: 0,
  startHeight: 0,
  endHeight: 0,
  /** 1 flat on the ground, 2 upright, 3 in the node's own plane, else facing the camera. */
  ImageEmitterMode: 0,
};

interface Card {
  readonly start: number;
  readonly point: Vector3;
  readonly velocity: Vector3;
  readonly scale: number;
  readonly angle: number;
  readonly lost: number;
  placed: boolean;
  /** How far through its life it is. Kept here, since a number that is handed to the drawing would become garbage. */
  part: number;
}

const mostAtOnce = 99;
const mostEachSecond = 999;

const space = new NodeSpace();
const at = new Vector3();
const height = new Vector3();
const width = new Vector3();
const heightUp = new Vector3();
const heightRight = new Vector3();
const widthUp = new Vector3();
const widthRight = new Vector3();

/** The emission that a component gets: too many cards would stop the game. */
function cappedEmission({ Emission, EmissionTime }: typeof defaults): number {
  const wanted = Math.max(1, Emission);
  if (EmissionTime === 0) return Math.min(mostAtOnce, wanted);
  return wanted / EmissionTime > mostEachSecond ? Math.trunc(mostEachSecond * EmissionTime) : wanted;
}

export class Cards extends TimedShape<Card, typeof defaults, QuadMesh> {
  protected readonly emission = cappedEmission(this.params);
  protected readonly window = this.params.EmissionTime;

  constructor(node: Object3D, component: unknown, material: Material) {
    super(node, component, readParams(defaults, component), new QuadMesh(node, material));
  }

  protected draw(time: number, _dt: number, world: EffectWorld): void {
    const { Life, EmissionTime } = this.params;
    space.read(this.node);
    this.aim(world);
    for (const card of this.pieces) {
      if (EmissionTime !== 0 && (time < card.start || time >= card.start + Life)) continue;
      const life = Life - card.lost;
      card.part = life <= 0 ? 0 : clamp01((time - card.start - card.lost) / life);
      this.mesh.colourAt(this.colours, card.part);
      this.drawCard(card, world);
    }
  }

  protected makePiece({ random }: EffectWorld): Card {
    const { params } = this;
    const i = this.pieces.length;
    const point = params.useWorldSpace ? new Vector3() : this.randomPlace(random);
    const speed = params.localVelocity + randomFloat(0, params.rndVelocity, random);
    return {
      start: (i * params.EmissionTime) / this.emission,
      point,
      velocity: point.clone().normalize().multiplyScalar(speed),
      scale: 1 + randomFloat(0, params.rndScale, random),
      angle: randomFloat(0, params.rndRotation, random) + params.startAngle + params.spreadAngle * i,
      lost: randomFloat(0, params.rndLife, random),
      placed: !params.useWorldSpace,
      part: 0,
    };
  }

  private randomPlace(random: EffectWorld["random"]): Vector3 {
    return randomAround([0, 0, 0], this.params.startPosition, random);
  }

  /** The axes that unturned cards of this frame lie along. */
  private aim({ cam }: EffectWorld): void {
    const mode = this.params.ImageEmitterMode;
    if (mode === 1) {
      heightUp.set(0, 0, 1);
      heightRight.set(1, 0, 0);
    } else if (mode === 2 || mode === 3) {
      heightUp.set(0, 1, 0);
      heightRight.set(1, 0, 0);
    } else {
      heightUp.copy(cam.up);
      heightRight.copy(cam.right);
    }
    widthUp.copy(mode === 2 ? cam.up : heightUp);
    widthRight.copy(mode === 2 ? cam.right : heightRight);
    if (mode === 3) return;
    space.toLocalDir(heightUp);
    space.toLocalDir(heightRight);
    space.toLocalDir(widthUp);
    space.toLocalDir(widthRight);
  }

  private drawCard(card: Card, { random }: EffectWorld): void {
    const { params, mesh } = this;
    const { part } = card;
    if (!card.placed) {
      card.placed = true;
      card.point.copy(space.toWorldPoint(this.randomPlace(random)));
    }
    // Not by `copy`: it has seen so many kinds of points that each number it reads becomes garbage.
    at.set(card.point.x, card.point.y, card.point.z);
    if (params.useWorldSpace) space.toLocalPoint(at);
    // Written out, since each number that is handed to a function here would become garbage.
    const { worldVelocity: drift, startHeight, startWidth } = params;
    at.x += (card.velocity.x + drift[0]) * part;
    at.y += (card.velocity.y + drift[1]) * part;
    at.z += (card.velocity.z + drift[2]) * part;
    const angle = card.angle + params.Rotation * part;
    const sin = Math.sin(angle);
    const cos = Math.cos(angle);
    const halfHeight = 0.5 * card.scale * (startHeight + (params.endHeight - startHeight) * part);
    const halfWidth = 0.5 * card.scale * (startWidth + (params.endWidth - startWidth) * part);
    height.x = (heightUp.x * cos - heightRight.x * sin) * halfHeight;
    height.y = (heightUp.y * cos - heightRight.y * sin) * halfHeight;
    height.z = (heightUp.z * cos - heightRight.z * sin) * halfHeight;
    width.x = (widthUp.x * sin + widthRight.x * cos) * halfWidth;
    width.y = (widthUp.y * sin + widthRight.y * cos) * halfWidth;
    width.z = (widthUp.z * sin + widthRight.z * cos) * halfWidth;
    mesh.card(at, height, width);
  }
}
