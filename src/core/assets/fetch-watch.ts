// The page's fetch. What it brings comes whole, or fails in a way that is tried again. Browsers have many names for a
// transfer that broke off, some keep them from whoever reads the body, and some take for whole what has come; and one that
// has stopped coming would be waited for for ever.
import { realClock } from "../clock";
import { RetryableError } from "./load-retry";

const patience = 15_000;

/** Fails when the wait doesn't end in time, counted anew from each sign of life. */
export function unlessStalled<T>(
  wait: Promise<T>,
  giveUp?: () => void,
  lastSign = () => Number.NEGATIVE_INFINITY,
): Promise<T> {
  return new Promise((done, fail) => {
    const look = (): void => {
      const left = lastSign() + patience - realClock.now();
      if (left > 0) {
        timer = realClock.setTimeout(look, left);
        return;
      }
      fail(new RetryableError("the download has stalled"));
      giveUp?.();
    };
    let timer = realClock.setTimeout(look, patience);
    wait.then(done, fail).finally(() => realClock.clearTimeout(timer));
  });
}

/** When anything last came. A browser has few connections, and whoever waits for one of them isn't forgotten. */
let heardAt = Number.NEGATIVE_INFINITY;
const hear = (): void => {
  heardAt = realClock.now();
};

/** Grows while its file comes. */
export interface Transfer {
  readonly address: string;
  loaded: number;
  /** 0 while unknown. */
  total: number;
  done: boolean;
}

/** The reply once all of its body is there. */
async function whole(reply: Response, transfer: Transfer, abort: () => void): Promise<Response> {
  const reader = reply.ok ? reply.body?.getReader() : null;
  if (!reader) return reply;
  // Of a packed file the browser only knows the packed length.
  const size = Number(reply.headers.get("X-File-Size"));
  transfer.total = size || Number(reply.headers.get("Content-Length"));
  const pieces: Uint8Array[] = [];
  for (;;) {
    const { done, value } = await unlessStalled(reader.read(), abort);
    if (done) break;
    hear();
    pieces.push(value);
    transfer.loaded += value.length;
  }
  if (transfer.loaded < size) throw new Error(`only ${transfer.loaded} of ${size} bytes have come`);
  const body = new ReadableStream({
    start(stream) {
      for (const piece of pieces) stream.enqueue(piece);
      stream.close();
    },
  });
  return new Response(body, reply);
}

/** From now on every fetch of the page is watched, those of three.js too. */
export function watchFetches(onStart: (transfer: Transfer) => void = () => {}): void {
  // Also pictures and code, which are no fetches, hold connections.
  new PerformanceObserver(hear).observe({ type: "resource" });
  const plainFetch = globalThis.fetch.bind(globalThis);
  globalThis.fetch = async (input, options) => {
    // A request that is left open would keep one of the browser's few connections from its own retry.
    const stop = new AbortController();
    const request = input instanceof Request ? input : null;
    const theirs = options?.signal ?? request?.signal;
    const abort = (): void => stop.abort();
    if (theirs?.aborted) abort();
    theirs?.addEventListener("abort", abort);
    const address = request?.url ?? String(input);
    const transfer = { address, loaded: 0, total: 0, done: false };
    onStart(transfer);
    try {
      const answer = plainFetch(input, { ...options, signal: stop.signal });
      const reply = await unlessStalled(answer, abort, () => heardAt);
      // Some browsers give this one a body, too, which stays empty.
      const isHead = (options?.method ?? request?.method) === "HEAD";
      return isHead ? reply : await whole(reply, transfer, abort);
    } catch (error) {
      throw theirs?.aborted ? error : new RetryableError(`${address}: ${error}`);
    } finally {
      transfer.done = true;
      // Their signal may live as long as the page, and would keep all of the download with its listener.
      theirs?.removeEventListener("abort", abort);
    }
  };
}
