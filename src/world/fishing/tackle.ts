// Rod, bobber and line, built from a handful of plain shapes.
import {
  BufferAttribute,
  BufferGeometry,
  CylinderGeometry,
  Group,
  Line,
  LineBasicMaterial,
  Mesh,
  MeshLambertMaterial,
  Object3D,
  SphereGeometry,
  Sprite,
  Vector3,
} from "three";

const rodLength = 1.7;
const fishingLinePoints = 14;
/** The turn about x at which an unbent rod lies in the hand. */
const rodTilt = -(Math.PI / 2 + 0.55);

/** Whoever holds a rod. */
interface Angler {
  readonly root: Object3D;
}

function part(parent: Object3D, geometry: BufferGeometry, color: string, height: number): Mesh {
  const mesh = new Mesh(geometry, new MeshLambertMaterial({ color }));
  mesh.position.y = height;
  parent.add(mesh);
  return mesh;
}

const cylinder = (radius: number, length: number, sides: number): CylinderGeometry =>
  new CylinderGeometry(radius, radius, length, sides);

function makeFishingRod(): Group {
  const rod = new Group();
  rod.name = "fishingRod";
  part(rod, new CylinderGeometry(0.008, 0.024, rodLength, 7), "#c9a85a", rodLength / 2);
  for (const share of [0.2, 0.4, 0.6, 0.8])
    part(rod, cylinder(0.028 - 0.016 * share, 0.025, 7), "#7b5a26", rodLength * share);
  part(rod, cylinder(0.03, 0.28, 8), "#5a3418", 0.06);
  const reel = part(rod, cylinder(0.045, 0.04, 12), "#9aa3a8", 0.22);
  reel.position.x = 0.05;
  reel.rotation.z = Math.PI / 2;
  for (const mesh of rod.children) Object.assign(mesh, { castShadow: true, frustumCulled: false });
  const tip = new Object3D();
  tip.name = "rodTip";
  tip.position.y = rodLength;
  return rod.add(tip);
}

/** Puts a rod in the weapon's place, or takes it away. Gives the rod; none for a body without a right hand. */
function holdFishingRod({ root }: Angler, on: boolean): Object3D | null {
  const hand = root.getObjectByName("mount_Hand_R");
  if (!hand) return null;
  for (const child of hand.children) if (child.userData["weapon"]) child.visible = !on;
  const held = hand.getObjectByName("fishingRod");
  if (!on) {
    if (held) disposeMeshTree(held);
    return null;
  }
  if (held) return held;
  const rod = makeFishingRod();
  rod.rotation.x = rodTilt;
  rod.position.z = 0.05;
  hand.add(rod);
  return rod;
}

function makeFishingBobber(): Group {
  const bobber = new Group();
  bobber.name = "fishingBobber";
  const half = (from: number): SphereGeometry =>
    new SphereGeometry(0.075, 12, 8, 0, 2 * Math.PI, from, Math.PI / 2);
  part(bobber, half(Math.PI / 2), "#d8301f", 0);
  part(bobber, half(0), "#f6f1e4", 0);
  part(bobber, cylinder(0.008, 0.09, 5), "#3a2a10", 0.11);
  return bobber;
}

function makeFishingLine(): Line {
  const points = new BufferAttribute(new Float32Array(3 * fishingLinePoints), 3);
  const line = new Line(
    new BufferGeometry().setAttribute("position", points),
    new LineBasicMaterial({ color: "#f2f2ea", transparent: true, opacity: 0.85 }),
  );
  line.frustumCulled = false;
  return line;
}

/** Slack goes from 0, taut, to 1, loose. */
function bendFishingLine(line: Line, from: Vector3, to: Vector3, slack: number): void {
  const points = line.geometry.getAttribute("position");
  const sag = 0.15 + 0.9 * slack;
  for (let i = 0; i < fishingLinePoints; i++) {
    const r = i / (fishingLinePoints - 1);
    const y = from.y + (to.y - from.y) * r - sag * 4 * r * (1 - r);
    points.setXYZ(i, from.x + (to.x - from.x) * r, y, from.z + (to.z - from.z) * r);
  }
  points.needsUpdate = true;
}

/** Takes something out of the scene and frees it. Nothing in it may be shared with other models. */
export function disposeMeshTree(object: Object3D): void {
  object.removeFromParent();
  object.traverse((node) => {
    if (!(node instanceof Mesh || node instanceof Line || node instanceof Sprite)) return;
    // All sprites have one square in common.
    if (!(node instanceof Sprite)) node.geometry.dispose();
    node.material.map?.dispose();
    node.material.dispose();
  });
}

const tipAt = new Vector3();

/** What one angler has out, from the cast until it is put away. */
export class Tackle {
  readonly bobber = makeFishingBobber();
  private readonly line = makeFishingLine();
  private readonly rod: Object3D | null;
  private readonly tip: Object3D | undefined;

  constructor(
    group: Object3D,
    readonly avatar: Angler,
  ) {
    this.rod = holdFishingRod(avatar, true);
    this.tip = this.rod?.getObjectByName("rodTip");
    this.line.visible = false;
    group.add(this.bobber, this.line);
  }

  tipPos(out: Vector3): Vector3 {
    const { root } = this.avatar;
    if (!this.tip) return out.copy(root.position).setY(root.position.y + 1.6);
    root.updateMatrixWorld(true);
    return out.setFromMatrixPosition(this.tip.matrixWorld);
  }

  /** Puts the bobber at a point of the water, or a little beside it. */
  float(at: Vector3, up: number, x = 0, z = 0): void {
    this.bobber.position.set(at.x + x, at.y + up, at.z + z);
  }

  /** The pull goes from 0 to 1. */
  bendRod(pull: number): void {
    if (this.rod) this.rod.rotation.x = rodTilt + 0.45 * pull;
  }

  layLine(slack: number): void {
    if (!this.tip) return;
    this.line.visible = true;
    bendFishingLine(this.line, this.tipPos(tipAt), this.bobber.position, slack);
  }

  dispose(): void {
    holdFishingRod(this.avatar, false);
    disposeMeshTree(this.bobber);
    disposeMeshTree(this.line);
  }
}

/** How far a bobber that nothing pulls at rides over the surface, at a time in seconds. */
export const swell = (time: number): number => 0.015 * Math.sin(time * 2.4);
