// A download that has stopped coming fails as a time-out, so that it is tried again instead of being waited for for ever.
import { realClock } from "../clock";

const patience = 15_000;

/** Fails when the wait doesn't end in time. For what tells nothing of its progress, such as a picture element. */
export function unlessStalled<T>(wait: Promise<T>, giveUp?: () => void): Promise<T> {
  return new Promise((done, fail) => {
    const timer = realClock.setTimeout(() => {
      fail(new Error("the download timed out"));
      giveUp?.();
    }, patience);
    wait.then(done, fail).finally(() => realClock.clearTimeout(timer));
  });
}

function watchBody(reply: Response, onEnd: () => void): Response {
  const reader = reply.ok ? reply.body?.getReader() : null;
  Promise.resolve(reader?.closed).then(onEnd, onEnd);
  if (!reader) return reply;
  const body = new ReadableStream({
    async pull(stream) {
      const { done, value } = await unlessStalled(reader.read(), () => void reader.cancel());
      if (done) stream.close();
      else stream.enqueue(value);
    },
    cancel: (reason) => reader.cancel(reason),
  });
  return new Response(body, reply);
}

/** From now on every fetch of the page is watched, those of three.js too. */
export function watchDownloads(): void {
  const plainFetch = globalThis.fetch.bind(globalThis);
  globalThis.fetch = async (input, options) => {
    // A request that is left open would keep one of the browser's few connections from its own retry.
    const stop = new AbortController();
    const theirs = options?.signal ?? (input instanceof Request ? input.signal : null);
    const abort = (): void => stop.abort();
    if (theirs?.aborted) abort();
    theirs?.addEventListener("abort", abort);
    // Their signal may live as long as the page, and would keep all of the download with its listener.
    const forget = (): void => theirs?.removeEventListener("abort", abort);
    const reply = unlessStalled(plainFetch(input, { ...options, signal: stop.signal }), abort);
    reply.catch(forget);
    return watchBody(await reply, forget);
  };
}
