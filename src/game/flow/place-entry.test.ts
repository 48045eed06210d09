import { expect, it } from "vitest";
import { enterPlace, leavePlace, Overtaken } from "./place-entry";

it("ends what was built before anything new begins", () => {
  const ended: string[] = [];
  const first = enterPlace();
  first.scope.add(() => ended.push("map"));
  first.scope.add(() => ended.push("player"));
  const second = enterPlace();
  expect(ended).toEqual(["player", "map"]);
  expect([first.stale, second.stale]).toEqual([true, false]);
  leavePlace();
  expect(second.stale).toBe(true);
});

it.each([
  ["came", (done: (value: string) => void) => done("map")],
  ["failed", (_: unknown, fail: (error: Error) => void) => fail(new Error("offline"))],
])("stops an overtaken entry after a wait that %s", async (_, settle) => {
  const entry = enterPlace();
  const wait = entry.after(new Promise<string>((done, fail) => queueMicrotask(() => settle(done, fail))));
  enterPlace();
  await expect(wait).rejects.toThrow(Overtaken);
});

it("lets an entry that nothing has overtaken hear how its wait went", async () => {
  const entry = enterPlace();
  expect(await entry.after(Promise.resolve("map"))).toBe("map");
  await expect(entry.after(Promise.reject(new Error("offline")))).rejects.toThrow("offline");
});
