import { expect, it } from "vitest";
import { countLoad, dropFinishedLoads, loaderProgress } from "./load-progress";

it("sums the models and maps that come, until the finished ones are dropped", () => {
  const [a, b, c, table] = ["a.glb", "b.glb?v=1", "c.glb", "table.json"].map((address) => {
    const request = { address, loaded: 0, total: 0, done: false };
    countLoad(request);
    return request;
  });
  expect(loaderProgress()).toEqual({ loaded: 0, total: 0, open: 3 });

  Object.assign(a, { loaded: 300, total: 1000 });
  b.loaded = 50; // of unknown size
  Object.assign(c, { loaded: 10, total: 200 });
  table.loaded = 5;
  expect(loaderProgress()).toEqual({ loaded: 360, total: 1250, open: 3 });

  a.done = true;
  c.done = true; // with a failure
  expect(loaderProgress()).toEqual({ loaded: 1250, total: 1250, open: 1 });

  dropFinishedLoads();
  expect(loaderProgress()).toEqual({ loaded: 50, total: 50, open: 1 });
});
