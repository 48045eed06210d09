import { expect, test } from "vitest";
import { ScriptedClock } from "../../src/core/scripted-clock";
import { events, keys } from "../../src/net/codes";
import { Realm } from "./realm";
import { Session } from "./session";

test("neither a timer that throws nor news that can't be written ends the server or what else is due", () => {
  const clock = new ScriptedClock();
  const log: string[] = [];
  const realm = new Realm({ clock, state: null, assets: "none", seed: "none" }, (line) => log.push(line));
  const heard: Uint8Array[] = [];
  const socket = { send: (frame: Uint8Array) => heard.push(frame), close() {}, terminate() {} };
  const session = new Session(socket, "", 0, realm.log);
  realm.every(100, () => {
    throw new Error("out of order");
  });
  realm.after(150, () => {
    session.push(events.account, { [keys.money.gil]: 2 ** 31 });
    session.push(events.account, { [keys.money.gil]: 1 });
  });
  log.length = 0;
  clock.advance(250);
  expect([heard.length, log.length, log.join()]).toEqual([1, 3, expect.stringContaining("out of order")]);
});
