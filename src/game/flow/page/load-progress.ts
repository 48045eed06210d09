// Counts what three.js's file loader downloads, for the byte counter of the loading screen.
import { FileLoader } from "three";

interface LoadRequest {
  loaded: number;
  /** 0 while unknown. */
  total: number;
  done: boolean;
}

export interface LoadSum {
  readonly loaded: number;
  readonly total: number;
  /** Requests that still run. */
  readonly open: number;
}

const requests = new Set<LoadRequest>();

/** Everything that was asked for since the finished ones were dropped. */
export function loaderProgress(): LoadSum {
  let loaded = 0;
  let total = 0;
  let open = 0;
  for (const request of requests) {
    loaded += request.loaded;
    total += request.total || request.loaded;
    if (!request.done) open += 1;
  }
  return { loaded, total, open };
}

export function dropFinishedLoads(): void {
  for (const request of requests) if (request.done) requests.delete(request);
}

/** From now on every download of a file loader is counted. */
export function countLoads(): void {
  const { load } = FileLoader.prototype;
  FileLoader.prototype.load = function (this: FileLoader, url, onLoad, onProgress, onError) {
    const request: LoadRequest = { loaded: 0, total: 0, done: false };
    requests.add(request);
    const finish = (): void => {
      request.done = true;
      if (request.total > 0) request.loaded = request.total;
    };
    return load.call(
      this,
      url,
      (data) => {
        finish();
        onLoad?.(data);
      },
      (event) => {
        request.loaded = event.loaded;
        if (event.lengthComputable) request.total = event.total;
        onProgress?.(event);
      },
      (error) => {
        finish();
        onError?.(error);
      },
    );
  };
}
