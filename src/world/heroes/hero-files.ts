// The files that heroes are made from, each loaded once: the race table, models, and pictures put together to skins.

import { CanvasTexture, type Material, MeshLambertMaterial, SRGBColorSpace, type Texture } from "three";
import { unlessStalled } from "../../core/assets/fetch-watch";
import { keepLoading, loadOnce } from "../../core/assets/load-retry";
import { loadTable, loadTableIfThere } from "../../core/assets/load-table";
import { loadPicture } from "../../core/assets/pictures";
import { ownValue, recordOr, textOr } from "../../core/read";
import { Settings } from "../../core/settings";
import type { ParticleTrackSpec } from "../fx/tracks";
import { type GLTF, loadGltf } from "../scene/gltf";

export interface ArmorEntry {
  readonly mesh: string;
  /** One texture for each skin tone. */
  readonly tex: readonly string[];
}

export interface TrinketEntry {
  readonly glb: string;
  readonly bone?: string;
  readonly rot?: readonly [number, number, number];
  readonly scale?: number;
}

/** A race of heroes/heroes.json. */
export interface RaceEntry {
  readonly folder: string;
  readonly overlay: string;
  readonly armors: Readonly<Record<string, ArmorEntry>>;
  readonly weapons: Readonly<Record<string, readonly string[]>>;
  readonly accessories: Readonly<Record<string, string>>;
  readonly trinkets: Readonly<Record<string, TrinketEntry>>;
  readonly mounts: readonly string[];
}

export type RaceTable = Readonly<Record<string, RaceEntry>>;

let table: RaceTable | null = null;

function keepRaceTable(file: unknown): RaceTable {
  table = recordOr(file) as unknown as RaceTable;
  return table;
}

/** The race table; one that failed to arrive is asked for again the next time. */
export function loadHeroes(assetBase: string): Promise<RaceTable> {
  return loadTable("heroes/heroes.json", keepRaceTable, assetBase);
}

/** The race table if it has arrived. */
export const heroesData = (): RaceTable | null => table;

type TrinketTracks = Readonly<Record<string, readonly ParticleTrackSpec[]>>;

/** Particle tracks by trinket model, effects/trinkets.json. */
export function loadTrinketTracks(assetBase: string): Promise<TrinketTracks> {
  return loadTableIfThere("effects/trinkets.json", recordOr, assetBase) as Promise<TrinketTracks>;
}

const models = new Map<string, Promise<GLTF>>();
export const loadHeroFile = (url: string): Promise<GLTF> => loadOnce(models, url, () => loadGltf(url));

const pictures = new Map<string, Promise<HTMLImageElement>>();
async function loadSkinPicture(folder: string, name: string): Promise<HTMLImageElement> {
  const index = await loadTable("index.json", recordOr, folder);
  const extension = textOr(ownValue(index, name));
  if (!extension) throw new Error(`no texture ${name}`);
  const url = `${folder}/${name}.${extension}`;
  return loadOnce(pictures, url, () => loadPicture(url));
}

const faceSize = 256;
const skins = new Map<string, Promise<Texture>>();

/** The texture of a suit with a face in its top left corner. A missing face leaves the suit's own. */
export function composeHeroTexture(folder: string, baseName: string, overlayName: string): Promise<Texture> {
  return loadOnce(skins, `${folder}|${baseName}|${overlayName}`, async () => {
    const face = keepLoading(() => loadSkinPicture(folder, overlayName)).catch(() => null);
    const base = await loadSkinPicture(folder, baseName);
    const canvas = document.createElement("canvas");
    canvas.width = base.naturalWidth;
    canvas.height = base.naturalHeight;
    const context = canvas.getContext("2d");
    context?.drawImage(base, 0, 0);
    const texture = new CanvasTexture(canvas);
    texture.flipY = false;
    texture.colorSpace = SRGBColorSpace;
    texture.anisotropy = 4;
    const painted = face.then((picture) => {
      if (picture) context?.drawImage(picture, 0, 0, faceSize, faceSize);
      texture.needsUpdate = true;
    });
    // When the network keeps it back for long, it comes to all who have this skin by then.
    await unlessStalled(painted).catch(() => {});
    return texture;
  });
}

const skinMaterials = new WeakMap<Texture, Material>();

/** One material for all bodies of a skin, so that they are drawn one after the other without a change. */
export function materialOfSkin(map: Texture): Material {
  let material = skinMaterials.get(map);
  if (!material) {
    material = new MeshLambertMaterial({ map, fog: Settings.charFog });
    skinMaterials.set(map, material);
  }
  return material;
}
