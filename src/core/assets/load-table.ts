// The one way to a JSON table of the asset server: fetched once, and asked for again after a failure.
import { config } from "../config";
import type { Outside } from "../read";
import { fetchJson } from "./fetch-json";
import { isRetryableLoadError, retryLoad } from "./load-retry";

/** Turns a file's content into what the page uses. It runs once for a file when it is the same function each time. */
export type TableReader<T> = (file: Outside) => T;

interface KeptTable {
  readonly file: Promise<Outside>;
  readonly results: WeakMap<TableReader<unknown>, Promise<unknown>>;
}

const needed = new Map<string, KeptTable>();
const optional = new Map<string, KeptTable>();

function load<T>(
  kept: Map<string, KeptTable>,
  url: string,
  read: TableReader<T>,
  fetchFile: () => Promise<Outside>,
): Promise<T> {
  const table = kept.get(url) ?? { file: fetchFile(), results: new WeakMap() };
  kept.set(url, table);
  const result = table.results.get(read) ?? table.file.then(read);
  table.results.set(read, result);
  return result as Promise<T>;
}

/** A table that the caller can't do without. Any failure rejects at once, and the next call tries again. */
export function loadTable<T>(path: string, read: TableReader<T>, base = config.assetBase): Promise<T> {
  const url = `${base}/${path}`;
  return load(needed, url, read, () =>
    fetchJson(url).catch((error: unknown) => {
      needed.delete(url);
      throw error;
    }),
  );
}

/**
 * A table that may be missing: then it reads as an empty one. A fault of the network counts only when it lasts, and then
 * the next call tries again.
 */
export function loadOptionalTable<T>(
  path: string,
  read: TableReader<T>,
  base = config.assetBase,
): Promise<T> {
  const url = `${base}/${path}`;
  return load(optional, url, read, () =>
    retryLoad(() => fetchJson(url)).catch((error: unknown) => {
      if (isRetryableLoadError(error)) optional.delete(url);
      return {};
    }),
  );
}
