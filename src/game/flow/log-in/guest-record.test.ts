import { afterEach, expect, test, vi } from "vitest";
import { guestName, keepGuestCredentials, readGuestCredentials } from "./guest-record";

vi.mock("./device-vault", () => ({
  canSeal: () => true,
  seal: async (text: string) => `sealed ${text}`,
  unseal: async (text: string) => text.replace("sealed ", ""),
}));

afterEach(() => vi.unstubAllGlobals());

test("a new guest takes the place of nobody but the one who makes way, however fast another tab is", async () => {
  const kept = new Map<string, string>();
  vi.stubGlobal("localStorage", {
    getItem: (key: string) => kept.get(key) ?? null,
    setItem: (key: string, value: string) => kept.set(key, value),
  });
  const keep = (name: string, inPlaceOf?: string) =>
    keepGuestCredentials({ name, pwd: `${name}'s own` }, inPlaceOf);
  await Promise.all([keep("guest1"), keep("guest2")]);
  expect(await readGuestCredentials()).toEqual({ name: "guest1", pwd: "guest1's own" });
  await Promise.all([keep("guest3", "guest1"), keep("guest4", "guest1")]);
  expect(guestName()).toBe("guest3");
});
