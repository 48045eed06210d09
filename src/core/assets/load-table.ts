// The one way to a JSON table of the asset server: fetched once, and asked for again after a failure.
import { config } from "../config";
import type { Outside } from "../read";
import { downloadJson } from "./download";
import { isRetryableLoadError, patientRetries } from "./load-retry";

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

/** A table that the caller can't do without. After a failure the next call tries again. */
export function loadTable<T>(path: string, read: TableReader<T>, base = config.assetBase): Promise<T> {
  const url = `${base}/${path}`;
  return load(needed, url, read, () =>
    downloadJson(url).catch((error: unknown) => {
      needed.delete(url);
      throw error;
    }),
  );
}

/** A table that may be missing: then it reads as an empty one. Fails when the network has kept it back for long. */
export function loadTableIfThere<T>(path: string, read: TableReader<T>, base = config.assetBase): Promise<T> {
  const url = `${base}/${path}`;
  return load(optional, url, read, () =>
    downloadJson(url, { retries: patientRetries }).catch((error: unknown) => {
      if (!isRetryableLoadError(error)) return {};
      optional.delete(url);
      throw error;
    }),
  );
}

/** The same for whoever does without it then. The next call tries again. */
export const loadOptionalTable = <T>(path: string, read: TableReader<T>, base?: string): Promise<T> =>
  loadTableIfThere(path, read, base).catch(() => read({}));
