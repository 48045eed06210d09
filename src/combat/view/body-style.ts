// Restyles a body for its statuses, and puts everything back: stone, fading, hiding, tint, its size and its weapons'.
import { Color, type Material, type Mesh, type Object3D, SRGBColorSpace, type Texture, Vector3 } from "three";
import type { Undo } from "../../core/scope";
import { cloneMaterial } from "../../world/fx/materials";
import type { Triple } from "../../world/fx/types";
import { weaponNodes } from "../../world/heroes/heroes";
import { willMoveByHand } from "../../world/scene/by-hand";
import { isMesh } from "../../world/scene/node-kinds";
import { petrifyMaterial } from "./petrify";

export interface Style {
  stone: boolean;
  opacity: number;
  hidden: boolean;
  growth: number;
  tint: Triple | null;
  weaponScale: number | null;
}

export const plainStyle = (): Style => ({
  stone: false,
  opacity: 1,
  hidden: false,
  growth: 0,
  tint: null,
  weaponScale: null,
});

const neutralTint = 0.86;
const channels = { r: 0, g: 0, b: 0 };

/** Multiplies a colour as a screen shows it. */
export function tintColour(colour: Color, [red, green, blue]: Triple): Color {
  const { r, g, b } = colour.getRGB(channels, SRGBColorSpace);
  return colour.setRGB(
    (r * red) / neutralTint,
    (g * green) / neutralTint,
    (b * blue) / neutralTint,
    SRGBColorSpace,
  );
}

/** The meshes of a body, without the effects of its statuses. */
export function bodyMeshes(node: Object3D, found: Mesh[] = []): Mesh[] {
  if (node.userData["statusFx"]) return found;
  if (isMesh(node)) found.push(node);
  for (const child of node.children) bodyMeshes(child, found);
  return found;
}

type Coloured = Material & { color?: Color; emissive?: Color };

export class BodyStyle {
  private undos: Undo[] = [];
  /** Bodies share their materials, so a tint or a fade goes onto a copy. It is kept for the next status. */
  private readonly copies = new Map<Material, Coloured>();

  constructor(
    private readonly root: Object3D,
    private readonly stone: Texture | null,
  ) {}

  apply(style: Style): void {
    this.undo();
    const { growth, weaponScale, hidden } = style;
    if (growth !== 0) this.scale(this.root, 1 + growth);
    if (weaponScale !== null) for (const weapon of weaponNodes(this.root)) this.scale(weapon, weaponScale);
    const repaints = style.stone || style.opacity < 1 || style.tint !== null;
    for (const mesh of hidden || repaints ? bodyMeshes(this.root) : []) {
      if (hidden) this.hide(mesh);
      if (repaints) this.repaint(mesh, style);
    }
  }

  dispose(): void {
    this.undo();
    for (const copy of this.copies.values()) copy.dispose();
    this.copies.clear();
  }

  private undo(): void {
    for (const undo of this.undos.splice(0).reverse()) undo();
  }

  private scale(node: Object3D, factor: number): void {
    // The weapons of a hero's shadow are joints of its body.
    willMoveByHand(node);
    const { scale } = node;
    const before = new Vector3().copy(scale);
    scale.multiplyScalar(factor);
    this.undos.push(() => scale.copy(before));
  }

  private hide(mesh: Mesh): void {
    if (!mesh.visible) return;
    mesh.visible = false;
    this.undos.push(() => {
      mesh.visible = true;
    });
  }

  private repaint(mesh: Mesh, style: Style): void {
    const paint = (material: Material): Material => {
      const tinted = style.opacity < 1 || style.tint ? this.copyOf(material, style) : material;
      return style.stone ? petrifyMaterial(tinted, this.stone) : tinted;
    };
    const before = mesh.material;
    const painted = Array.isArray(before) ? before.map(paint) : paint(before);
    mesh.material = painted;
    this.undos.push(() => {
      // Somebody may have given it a new skin meanwhile.
      const isPainted = (material: Material): boolean => !!material.userData["statusLook"];
      if ([mesh.material].flat().some(isPainted)) mesh.material = before;
    });
  }

  private copyOf(source: Coloured, { opacity, tint }: Style): Material {
    const copy: Coloured = this.copies.get(source) ?? cloneMaterial(source);
    this.copies.set(source, copy);
    copy.userData["statusLook"] = true;
    // Shared, so that the flash of a hit shows through.
    if (source.emissive) copy.emissive = source.emissive;
    if (copy.color instanceof Color && source.color) {
      copy.color.copy(source.color);
      if (tint) tintColour(copy.color, tint);
    }
    const transparent = opacity < 1 || source.transparent;
    if (copy.transparent !== transparent) copy.needsUpdate = true;
    copy.transparent = transparent;
    copy.opacity = opacity < 1 ? opacity : source.opacity;
    return copy;
  }
}
