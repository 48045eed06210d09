import { FileLoader } from "three";
import { expect, it } from "vitest";
import { countLoads, dropFinishedLoads, loaderProgress } from "./load-progress";

type Load = Parameters<FileLoader["load"]>;
const calls: Load[] = [];
FileLoader.prototype.load = (...args: Load) => {
  calls.push(args);
  return undefined as never;
};
countLoads();

const progress = (call: number, loaded: number, total = 0) =>
  calls[call]?.[2]?.({ loaded, total, lengthComputable: total > 0 } as ProgressEvent);

it("sums what all loaders fetch, until the finished ones are dropped", () => {
  const heard: string[] = [];
  new FileLoader().load("a", () => heard.push("a"));
  new FileLoader().load("b", undefined, () => heard.push("progress of b"));
  new FileLoader().load("c", undefined, undefined, () => heard.push("failure of c"));
  expect(loaderProgress()).toEqual({ loaded: 0, total: 0, open: 3 });

  progress(0, 300, 1000);
  progress(1, 50); // of unknown size
  progress(2, 10, 200);
  expect(loaderProgress()).toEqual({ loaded: 360, total: 1250, open: 3 });

  calls[0]?.[1]?.("");
  calls[2]?.[3]?.(new Error("gone"));
  expect(loaderProgress()).toEqual({ loaded: 1250, total: 1250, open: 1 });
  expect(heard).toEqual(["progress of b", "a", "failure of c"]);

  dropFinishedLoads();
  expect(loaderProgress()).toEqual({ loaded: 50, total: 50, open: 1 });
});
