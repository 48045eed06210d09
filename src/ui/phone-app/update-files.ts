// Reads what the app's update service says, and judges the addresses in it.
import { checkedUpdateBase } from "../../core/config";
import { numberOr, type Outside, recordOr, textOr } from "../../core/read";

/** Numbers may be written as decimal text; 0 when there is none. */
const numeric = (value: Outside): number => numberOr(Number(value ?? 0));

/** A file of the service: its name, and the SHA-256 digest that the download must have. */
export interface UpdateFile {
  url: string;
  sha256: string;
}

/** Null unless the record names a plain file and a whole digest. */
function fileOf(record: Record<string, Outside>, folder: string): UpdateFile | null {
  const name = textOr(record["file"]);
  const sha256 = textOr(record["sha256"]);
  return /^\w[\w.-]*$/.test(name) && /^[0-9a-f]{64}$/i.test(sha256)
    ? { url: `${folder}/${name}`, sha256 }
    : null;
}

async function readJson(url: string): Promise<Record<string, Outside>> {
  const response = await fetch(url, { cache: "no-store" });
  if (!response.ok) throw new Error(`${url}: HTTP ${response.status}`);
  return recordOr(await response.json());
}

/** The lowest app build that may still play, the newest one, and where each platform gets it. */
export async function readAppVersions(
  updateBase: string,
): Promise<{ min: number; latest: number; links: { ios: string; android: string } }> {
  const record = await readJson(`${checkedUpdateBase(updateBase)}/app.json`);
  const stores = recordOr(record["stores"]);
  const link = (platform: string): string => {
    const address = textOr(stores[platform]);
    return canOpen(address) ? address : "";
  };
  return {
    min: numeric(record["min"]),
    latest: numeric(record["latest"]),
    links: { ios: link("ios"), android: link("android") },
  };
}

/** The newest code bundle, or null when none is described whole. */
export async function readCodeBundle(
  updateBase: string,
): Promise<{ version: string; file: UpdateFile; native: number } | null> {
  const base = checkedUpdateBase(updateBase);
  const record = await readJson(`${base}/app-bundle.json`);
  const version = textOr(record["version"]);
  const file = fileOf(record, `${base}/app-bundle`);
  return version && file ? { version, file, native: numeric(record["native"]) } : null;
}

export interface AndroidPackage {
  readonly build: number;
  readonly file: UpdateFile;
}

/** The newest Android package, or null when none is described whole. */
export async function readAndroidPackage(updateBase: string): Promise<AndroidPackage | null> {
  const folder = `${new URL(checkedUpdateBase(updateBase)).origin}/brindlemoor/download`;
  const record = await readJson(`${folder}/android.json`);
  const file = fileOf(record, folder);
  return file && { build: numeric(record["build"]), file };
}

const storeLinkPattern =
  /^(?:https?:\/\/(?:play\.google\.com|apps\.apple\.com|itunes\.apple\.com)(?:[/?]|$)|(?:market|itms-apps|itms-beta):)/i;

export const isStoreLink = (link: string): boolean => storeLinkPattern.test(link);

/** Other schemes could run code in the page or open any other app. */
const canOpen = (link: string): boolean => /^https?:\/\//i.test(link) || isStoreLink(link);
