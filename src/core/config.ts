// The values that the page is built with. Without settings, everything comes from the page's own address.
import towns from "./towns.json";

interface BuildEnvironment {
  readonly VITE_SERVER_URL?: string;
  readonly VITE_ASSET_BASE?: string;
  readonly VITE_SITE_BASE?: string;
  readonly VITE_NATIVE_APP?: string;
  readonly VITE_UPDATE_BASE?: string;
  readonly VITE_FALLBACK_BUILD?: string;
  readonly VITE_BUILD_STAMP?: string;
  readonly VITE_SERVER_NAME?: string;
  readonly VITE_SCRIPT_KEY?: string;
}

const environment = (import.meta.env ?? {}) as BuildEnvironment;
const page = globalThis.location as Location | undefined;
const pageBase = page ? `${page.protocol}//${page.host}/` : "http://localhost/";

const loopback = /^(localhost|127(\.\d+){3}|\[::1\])$/;

/** The game server's address. Log-in sends the password, so only this machine may be reached in the clear. */
export function checkedServerUrl(address: string): string {
  const url = new URL(address);
  if (url.protocol === "wss:" || (url.protocol === "ws:" && loopback.test(url.hostname))) return address;
  throw new Error(`The game server's address must start with wss:// (it is ${address})`);
}

/** The phone app's update service. What it serves is installed, so it must not be changed on its way. */
export function checkedUpdateBase(address: string): string {
  const url = new URL(address);
  if (url.protocol === "https:" || (url.protocol === "http:" && loopback.test(url.hostname))) return address;
  throw new Error(`The update service's address must start with https:// (it is ${address})`);
}

export interface Town {
  /** Thai, shown through translate. */
  readonly name: string;
  /** The map file's name. */
  readonly map: string;
}

export const config = {
  serverUrl: environment.VITE_SERVER_URL ?? `${pageBase.replace(/^http/, "ws")}socket`,
  assetBase: environment.VITE_ASSET_BASE ?? `${pageBase}assets`,
  siteBase: environment.VITE_SITE_BASE ?? `${pageBase}site/`,
  nativeApp: environment.VITE_NATIVE_APP === "1",
  updateBase: environment.VITE_UPDATE_BASE ?? "",
  /** The app's build number when the app cannot tell it. */
  fallbackBuild: Number(environment.VITE_FALLBACK_BUILD ?? 0),
  buildStamp: environment.VITE_BUILD_STAMP ?? "dev",
  /** What the players call the game server. */
  serverName: environment.VITE_SERVER_NAME ?? "Brindle",
  /** The public key (ECDSA P-256, SPKI in base64) that the content scripts' manifest must be signed for. */
  scriptKey: environment.VITE_SCRIPT_KEY ?? "",
  townTable: towns as Readonly<Record<string, Town>>,
  guildTownId: 31,
  defaultTownId: 30,
  /** Wire numbers per metre. */
  positionScale: 50,
  /** Wire numbers per unit of direction and speed. */
  directionScale: 1000,
  /** Wire numbers per unit of facing. */
  facingScale: 200,
} as const;
