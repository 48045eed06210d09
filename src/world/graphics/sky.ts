// The sky and the fog of towns and missions, by the asset server's table data/skies.json.

import {
  Color,
  CubeTexture,
  Fog,
  FogExp2,
  LinearFilter,
  type Scene,
  SRGBColorSpace,
  type WebGLRenderer,
} from "three";
import { isRetryableLoadError, keepLoading } from "../../core/assets/load-retry";
import { loadTableIfThere } from "../../core/assets/load-table";
import { loadPicture } from "../../core/assets/pictures";
import { listOr, numberOr, ownValue, recordOr, textOr } from "../../core/read";
import { defaultFog, defaultSkyColor } from "../engine/engine";
import { straightNear } from "./fog-shader";

/** Of sky colours, fog colours and cube maps alike. */
export const skyColorSpace = SRGBColorSpace;
export const skyCubeCacheSize = 3;

type Rgb = readonly [r: number, g: number, b: number];
/** 1 is a straight ramp, 2 exponential, any other kind exponential squared. */
export type FogRecord = readonly [kind: number, color: Rgb, density: number, start: number, end: number];

export interface MapSkyRecord {
  readonly sky?: string;
  readonly fog?: FogRecord;
}

/** data/skies.json */
interface Skies {
  readonly skies: Readonly<Record<string, unknown>>;
  readonly maps: Readonly<Record<string, MapSkyRecord>>;
  readonly materials: Readonly<Record<string, string>>;
}

export type SkyBackground = Color | CubeTexture;

export interface MapSky {
  readonly base: string;
  readonly name: string | null;
  readonly rec: MapSkyRecord | null;
  readonly background: SkyBackground;
  /** The record of the map's night, if it has one. */
  readonly night: MapSkyRecord | null;
  /** What has kept a part of it back, when the network has. */
  readonly lacks?: unknown;
  wantNight?: boolean;
  nightBg?: SkyBackground | Promise<void>;
  /** Colours the sky again as it was last coloured by the time of day. */
  relight?: () => void;
}

/** What the sky needs of the render engine. */
export interface SkyEngine {
  readonly scene: Scene;
  readonly renderer: Pick<WebGLRenderer, "initTexture">;
}

/** Null between two places. */
let current: MapSky | null = null;
/** The texture on screen, which is never freed. */
let activeSkyTexture: CubeTexture | null = null;

function readSkies(file: unknown): Skies {
  const { skies, maps, materials } = recordOr(file);
  return {
    skies: recordOr(skies),
    maps: recordOr(maps) as Skies["maps"],
    materials: recordOr(materials) as Skies["materials"],
  };
}

export const loadSkies = (base: string): Promise<Skies> =>
  loadTableIfThere("data/skies.json", readSkies, base);

/** Most recently used last. */
const skyCubeCache = new Map<string, Promise<CubeTexture>>();
const cubeFaces = ["px", "nx", "py", "ny", "pz", "nz"].map((face) => `${face}.webp`);

export function loadSkyCube(base: string, skyName: string): Promise<CubeTexture> {
  const path = `${base}/skies/${skyName}/`;
  const known = skyCubeCache.get(path);
  if (known) {
    skyCubeCache.delete(path);
    skyCubeCache.set(path, known);
    return known;
  }
  const load = Promise.all(cubeFaces.map((face) => loadPicture(path + face))).then((faces) => {
    const cube = new CubeTexture(faces);
    cube.needsUpdate = true;
    cube.colorSpace = skyColorSpace;
    cube.generateMipmaps = false;
    cube.minFilter = LinearFilter;
    return cube;
  });
  load.catch(() => {
    if (skyCubeCache.get(path) === load) skyCubeCache.delete(path);
  });
  skyCubeCache.set(path, load);
  for (const [oldest, cube] of skyCubeCache) {
    if (skyCubeCache.size <= skyCubeCacheSize) break;
    skyCubeCache.delete(oldest);
    cube.then(
      (texture) => {
        if (texture !== activeSkyTexture) texture.dispose();
      },
      () => {},
    );
  }
  return load;
}

/** A sky's colour or cube map; the default colour when it has neither. Fails when the network has kept it back for long. */
export async function resolveSkyBackground(base: string, skyName?: string | null): Promise<SkyBackground> {
  const record = skyName && ownValue((await loadSkies(base)).skies, skyName);
  if (!skyName || !record) return new Color(defaultSkyColor);
  const { color } = recordOr(record);
  if (color) return skyColor(color);
  return loadSkyCube(base, skyName).catch((error: unknown) => {
    if (isRetryableLoadError(error)) throw error;
    return new Color(defaultSkyColor);
  });
}

function skyColor(rgb: unknown, out = new Color()): Color {
  const [r, g, b] = listOr(rgb);
  return out.setRGB(numberOr(r), numberOr(g), numberOr(b), skyColorSpace);
}

const linearFog = new Fog(0);
const exponentialFog = new FogExp2(0);

/** The fog of a record; null without one. The two fogs it answers with are shared and set anew by each call. */
export function fogFromRecord(record: FogRecord | null | undefined): Fog | FogExp2 | null {
  if (!record) return null;
  const [kind, color, density, start, end] = record;
  if (kind === 1) {
    skyColor(color, linearFog.color);
    linearFog.near = straightNear(start);
    linearFog.far = end;
    return linearFog;
  }
  skyColor(color, exponentialFog.color);
  exponentialFog.density = kind === 2 ? -density : density;
  return exponentialFog;
}

export function setSceneBackground({ scene }: SkyEngine, background: SkyBackground, intensity = 1): void {
  if (background instanceof Color) {
    scene.background = intensity === 1 ? background : background.clone().multiplyScalar(intensity);
    activeSkyTexture = null;
  } else {
    scene.background = background;
    scene.backgroundIntensity = intensity;
    activeSkyTexture = background;
  }
}

/** Comes in any case, since nobody should have to wait for a sky. */
export async function loadMapSky(base: string, name: string): Promise<MapSky> {
  let lacks: unknown;
  const without = (error: unknown): null => {
    lacks = error;
    return null;
  };
  const maps = (await loadSkies(base).catch(without))?.maps ?? {};
  const rec = ownValue(maps, name) ?? null;
  const night = ownValue(maps, `${name}_n`) ?? null;
  const background = await resolveSkyBackground(base, rec?.sky).catch(without);
  return { base, name, rec, background: background ?? new Color(defaultSkyColor), night, lacks };
}

/** Shows the sky of a place until another one is shown or `leaveSky` is called. What it lacks follows. */
export function applyMapSky(engine: SkyEngine, mapSky: MapSky): void {
  current = mapSky;
  setSceneBackground(engine, mapSky.background);
  engine.scene.backgroundIntensity = 1;
  engine.scene.fog = mapSky.rec ? fogFromRecord(mapSky.rec.fog) : defaultFog();
  // Otherwise the first frame of the new place would wait for it.
  if (mapSky.background instanceof CubeTexture) engine.renderer.initTexture(mapSky.background);
  const { base, name, lacks } = mapSky;
  if (!lacks || name === null) return;
  const load = async (): Promise<MapSky> => {
    const whole = await loadMapSky(base, name);
    if (whole.lacks) throw whole.lacks;
    return whole;
  };
  whileShown(mapSky, load, (whole) => {
    applyMapSky(engine, whole);
    mapSky.relight?.();
  });
}

/** Nothing more of the place's sky will be shown. */
export function leaveSky(): void {
  current = null;
}

/** Loads something for a sky, however long the network keeps it back, and shows it if the sky is still the same. */
function whileShown<T>(sky: MapSky | null, load: () => Promise<T>, show: (loaded: T) => void): Promise<void> {
  return keepLoading(load, () => current !== sky).then(
    (loaded) => {
      if (current === sky) show(loaded);
    },
    () => {},
  );
}

/** Changes the sky to that of a scene material, as mission scripts ask for it. */
export function applyMaterialSky(
  engine: SkyEngine,
  base: string,
  material: string | { readonly name?: string },
): Promise<void> {
  const before = current;
  const name = typeof material === "string" ? material : textOr(material.name);
  const load = async (): Promise<SkyBackground | null> => {
    const sky = ownValue((await loadSkies(base)).materials, name);
    return sky ? resolveSkyBackground(base, sky) : null;
  };
  return whileShown(before, load, (background) => {
    if (!background) return;
    current = { ...(before ?? { base, name: null, rec: null }), background, night: null, wantNight: false };
    setSceneBackground(engine, background);
  });
}

/** How bright sky and ground are between midnight and noon. */
export const dayBrightness = (day: number): number => 0.28 + 0.72 * day;
const nightBrightness = (day: number): number => 0.6 + 0.4 * (1 - day);

/** Colours sky and fog by the time of day: `day` is 1 at noon and 0 at midnight, `dusk` is above 0 in between. */
export function applyDayNightSky(
  engine: SkyEngine,
  day: number,
  dusk: number,
  nightTint: Color,
  duskTint: Color,
): void {
  const sky = current;
  if (!sky) return;
  sky.relight = () => applyDayNightSky(engine, day, dusk, nightTint, duskTint);
  const { fog } = engine.scene;
  if (fog) {
    const dayColor = sky.rec?.fog ? skyColor(sky.rec.fog[1]) : new Color(defaultSkyColor);
    const nightColor = sky.night?.fog ? skyColor(sky.night.fog[1]) : nightTint;
    fog.color.copy(nightColor).lerp(dayColor, day).lerp(duskTint, dusk);
  }
  sky.wantNight = sky.night !== null && day < 0.5;
  if (sky.wantNight && sky.nightBg && !(sky.nightBg instanceof Promise)) {
    setSceneBackground(engine, sky.nightBg, nightBrightness(day));
    return;
  }
  setSceneBackground(engine, sky.background, dayBrightness(day));
  if (!sky.wantNight || sky.nightBg) return;
  const load = () => resolveSkyBackground(sky.base, sky.night?.sky);
  sky.nightBg = whileShown(sky, load, (background) => {
    sky.nightBg = background;
    sky.relight?.();
  });
}
