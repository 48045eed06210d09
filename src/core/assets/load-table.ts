// The one way to a JSON table of the asset server: fetched once, and asked for again after a failure.
import { config } from "../config";
import type { Outside } from "../read";
import { downloadJson } from "./download";
import { loadIfThere, loadOnce, patientRetries } from "./load-retry";

/** Turns a file's content into what the page uses. It runs once for a file when it is the same function each time. */
export type TableReader<T> = (file: Outside) => T;

const needed = new Map<string, Promise<Outside>>();
const optional = new Map<string, Promise<Outside | null>>();
/** What each reader has made of a file. */
const results = new WeakMap<Promise<Outside>, WeakMap<TableReader<unknown>, Promise<unknown>>>();

function readOnce<T>(file: Promise<Outside>, read: TableReader<T>): Promise<T> {
  const ofFile = results.get(file) ?? new WeakMap();
  results.set(file, ofFile);
  const result = ofFile.get(read) ?? file.then((content) => read(content ?? {}));
  ofFile.set(read, result);
  return result as Promise<T>;
}

/** A table that the caller can't do without. After a failure the next call tries again. */
export function loadTable<T>(path: string, read: TableReader<T>, base = config.assetBase): Promise<T> {
  const url = `${base}/${path}`;
  return readOnce(
    loadOnce(needed, url, () => downloadJson(url)),
    read,
  );
}

/** A table that may be missing: then it reads as an empty one. Fails when the network has kept it back for long. */
export function loadTableIfThere<T>(path: string, read: TableReader<T>, base = config.assetBase): Promise<T> {
  const url = `${base}/${path}`;
  return readOnce(
    loadIfThere(optional, url, () => downloadJson(url, { retries: patientRetries })),
    read,
  );
}

/** The same for whoever does without it then. The next call tries again. */
export const loadOptionalTable = <T>(path: string, read: TableReader<T>, base?: string): Promise<T> =>
  loadTableIfThere(path, read, base).catch(() => read({}));
