// Pictures that fly apart from where they appear: petals, smoke, flashes, marks on the ground.

import { type Material, type Object3D, Vector3 } from "three";
import { clamp01 } from "../../core/numbers";
import type { Random } from "../../core/random";
import { NodeSpace } from "./effect-space";
import { QuadMesh } from "./mesh";
import { randomAround, readParams } from "./params";
import { TimedShape } from "./timed-shape";
import type { EffectWorld } from "./types";
import { copyVector, readVector, writeVector } from "./vectors";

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

// The numbers of a card. Its place and its velocity are three each.
const START = 0;
const PLACE = 1;
const VELOCITY = 4;
const SCALE = 7;
const ANGLE = 8;
/** The seconds by which its life begins late. */
const LOST = 9;
const perCard = 10;

const mostAtOnce = 99;
const mostEachSecond = 999;

const origin = [0, 0, 0];
const sideways = new Vector3(1, 0, 0);
const upright = new Vector3(0, 1, 0);
const forward = new Vector3(0, 0, 1);
const space = new NodeSpace();
const at = new Vector3();
const height = new Vector3();
const width = new Vector3();
const eye = new Vector3();
const heightUp = new Vector3();
const heightRight = new Vector3();
const widthUp = new Vector3();
const widthRight = new Vector3();

/** Metres round the player's middle that are his own. */
const bodyDepth = 0.6;

/** How far the player's back is from the camera, which is at `eye`, as the node that was read last measures it. */
function subjectFrom(eye: Readonly<Vector3>, { subject, position }: EffectWorld["cam"]): number {
  if (subject === 0) return 0;
  const metres = position.distanceTo(space.position);
  return metres > 0 ? ((subject + bodyDepth) * eye.length()) / metres : 0;
}

/** The emission that a component gets: too many cards would stop the game. */
function cappedEmission({ Emission, EmissionTime }: typeof defaults): number {
  const wanted = Math.max(1, Emission);
  if (EmissionTime === 0) return Math.min(mostAtOnce, wanted);
  return wanted / EmissionTime > mostEachSecond ? Math.trunc(mostEachSecond * EmissionTime) : wanted;
}

export class Cards extends TimedShape<typeof defaults, QuadMesh> {
  constructor(node: Object3D, component: unknown, material: Material) {
    const params = readParams(defaults, component);
    const cycle = { emission: cappedEmission(params), window: params.EmissionTime, perPiece: perCard };
    super(node, component, params, new QuadMesh(node, material), cycle);
  }

  protected makePieces(random: Random): void {
    const { params, pieces } = this;
    const emission = cappedEmission(params);
    for (let i = 0, card = 0; card < pieces.length; i += 1, card += perCard) {
      if (params.useWorldSpace) at.set(0, 0, 0);
      else randomAround(origin, params.startPosition, random, at);
      writeVector(at, pieces, card + PLACE);
      at.normalize().multiplyScalar(params.localVelocity + random() * params.rndVelocity);
      writeVector(at, pieces, card + VELOCITY);
      pieces[card + START] = (i * params.EmissionTime) / emission;
      pieces[card + SCALE] = 1 + random() * params.rndScale;
      pieces[card + ANGLE] = random() * params.rndRotation + params.startAngle + params.spreadAngle * i;
      pieces[card + LOST] = random() * params.rndLife;
      // It gets its place in the world when it first shows.
      if (params.useWorldSpace) pieces[card + PLACE] = Number.NaN;
    }
  }

  /** Written out, since each number that is handed to a function here would become garbage. */
  protected draw(world: EffectWorld): void {
    const { params, pieces, mesh, time } = this;
    const { Life, EmissionTime, worldVelocity: drift, startHeight, startWidth } = params;
    space.read(this.node);
    this.aim(world);
    const mode = params.ImageEmitterMode;
    const facesCamera = mode !== 1 && mode !== 2 && mode !== 3;
    /** In the node's own measure: what is farther off stays behind the player. */
    let subject = 0;
    let isEyeKnown = false;
    for (let card = 0; card < pieces.length; card += perCard) {
      const start = pieces[card + START];
      if (EmissionTime !== 0 && (time < start || time >= start + Life)) continue;
      const lost = pieces[card + LOST];
      const part = Life <= lost ? 0 : clamp01((time - start - lost) / (Life - lost));
      if (Number.isNaN(pieces[card + PLACE])) {
        space.toWorldPoint(randomAround(origin, params.startPosition, world.random, at));
        writeVector(at, pieces, card + PLACE);
      }
      readVector(pieces, card + PLACE, at);
      if (params.useWorldSpace) space.toLocalPoint(at);
      at.x += (pieces[card + VELOCITY] + drift[0]) * part;
      at.y += (pieces[card + VELOCITY + 1] + drift[1]) * part;
      at.z += (pieces[card + VELOCITY + 2] + drift[2]) * part;
      const angle = pieces[card + ANGLE] + params.Rotation * part;
      const sin = Math.sin(angle);
      const cos = Math.cos(angle);
      const half = 0.5 * pieces[card + SCALE];
      let halfHeight = half * (startHeight + (params.endHeight - startHeight) * part);
      let halfWidth = half * (startWidth + (params.endWidth - startWidth) * part);
      if (facesCamera) {
        if (!isEyeKnown) {
          space.toLocalPoint(copyVector(world.cam.position, eye));
          subject = subjectFrom(eye, world.cam);
          isEyeKnown = true;
        }
        // Nearer to the camera and smaller by as much, it looks the same, but no ground and no body cuts it.
        const x = eye.x - at.x;
        const y = eye.y - at.y;
        const z = eye.z - at.z;
        const far = Math.sqrt(x * x + y * y + z * z);
        const size = Math.max(halfHeight, halfWidth);
        const behind = subject > 0 && far > subject ? (far - subject) / far : 1;
        const nearer = Math.min(0.5, size / far, behind);
        at.x += x * nearer;
        at.y += y * nearer;
        at.z += z * nearer;
        halfHeight *= 1 - nearer;
        halfWidth *= 1 - nearer;
      }
      height.x = (heightUp.x * cos - heightRight.x * sin) * halfHeight;
      height.y = (heightUp.y * cos - heightRight.y * sin) * halfHeight;
      height.z = (heightUp.z * cos - heightRight.z * sin) * halfHeight;
      width.x = (widthUp.x * sin + widthRight.x * cos) * halfWidth;
      width.y = (widthUp.y * sin + widthRight.y * cos) * halfWidth;
      width.z = (widthUp.z * sin + widthRight.z * cos) * halfWidth;
      mesh.colourAt(this.colours, part);
      mesh.card(at, height, width);
    }
  }

  /** The axes that unturned cards of this frame lie along. */
  private aim({ cam }: EffectWorld): void {
    const mode = this.params.ImageEmitterMode;
    if (mode === 3) {
      heightUp.set(0, 1, 0);
      heightRight.set(1, 0, 0);
    } else {
      space.toLocalDir(mode === 1 ? forward : mode === 2 ? upright : cam.up, heightUp);
      space.toLocalDir(mode === 1 || mode === 2 ? sideways : cam.right, heightRight);
    }
    if (mode === 2) {
      space.toLocalDir(cam.up, widthUp);
      space.toLocalDir(cam.right, widthRight);
    } else {
      copyVector(heightUp, widthUp);
      copyVector(heightRight, widthRight);
    }
  }
}
