// The bytes of models and maps that come, for the counter of the loading screen.
import type { Transfer } from "../../../core/assets/fetch-watch";

export interface LoadSum {
  readonly loaded: number;
  readonly total: number;
  /** Requests that still run. */
  readonly open: number;
}

const requests = new Set<Transfer>();

export function countLoad(request: Transfer): void {
  if (/\.glb\b/.test(request.address)) requests.add(request);
}

/** Everything that was asked for since the finished ones were dropped. */
export function loaderProgress(): LoadSum {
  let loaded = 0;
  let total = 0;
  let open = 0;
  for (const request of requests) {
    loaded += (request.done && request.total) || request.loaded;
    total += request.total || request.loaded;
    if (!request.done) open += 1;
  }
  return { loaded, total, open };
}

export function dropFinishedLoads(): void {
  for (const request of requests) if (request.done) requests.delete(request);
}
