import { beforeEach, describe, expect, it, vi } from "vitest";
import { events } from "../../net/codes";
import type { WireParams, WireValue } from "../../net/wire";
import type { CharacterSlot } from "../rules/characters/characters";
import type { Client } from "./client";
import { hearServer } from "./server-events";

vi.mock("./character/character-views", () => ({ refreshCharacterViews: () => {} }));
vi.mock("../../world/sound/audio", () => ({ audioPlayer: { play: () => {} } }));

type Fields = Readonly<Record<number, WireValue>>;
const own = 100;
const cid = 7;

let client: Client;
let told: string[];
let heard: Map<number, (event: WireParams) => void>;

beforeEach(() => {
  told = [];
  heard = new Map();
  const say = (text: string) => told.push(text);
  client = {
    session: {
      actor: own,
      login: new Map(),
      on: (code: number, fn: (event: WireParams) => void) => heard.set(code, fn),
    },
    game: {
      ch: { cid, level: 5, exp: 10, skills: [1], base: [] } as unknown as CharacterSlot,
      gil: 3,
      bag: [],
    },
    state: { town: null },
    hud: { notice: say, gameMessage: say, cheer: () => {} },
    chat: { system: say },
  } as unknown as Client;
  hearServer(client);
});

const params = (fields: Fields): WireParams =>
  new Map(Object.entries(fields).map(([key, value]) => [Number(key), value]));

function tell(code: number, payload: Fields, around: Fields = {}): void {
  heard.get(code)?.(params({ ...around, 42: params(payload) }));
}

describe("experience", () => {
  it.each([
    ["some", 25, 35, 1],
    ["none", 0, 10, 0],
  ])("of %s is counted, and told when there is any", (_, gained, exp, lines) => {
    tell(events.exp, {}, { 21: gained });
    expect(client.game.ch?.exp).toBe(exp);
    expect(told).toHaveLength(lines);
  });

  it.each([
    ["the own hero", own, { 77: 2 }, 6, 2],
    ["the own hero, without saying what is left", own, {}, 6, 10],
    ["nobody else", own + 1, { 77: 2 }, 5, 10],
  ])("follows the level of %s", (_, actor, payload, level, exp) => {
    tell(events.levelUp, payload, { 9: actor });
    expect(client.game.ch).toMatchObject({ level, exp });
  });
});

describe("changes of a hero", () => {
  it("are taken over from an event about the played one, and left alone in one about another", () => {
    tell(events.hero, { 71: cid + 1, 76: 40, 77: 9, 117: "w_wlf01%n1%s5" });
    expect(client.game.ch).toMatchObject({ level: 5, exp: 10 });
    expect(client.game.bag).toEqual([]);
    tell(events.hero, { 71: cid, 76: 6, 77: 9, 117: "w_wlf01%n1%s5" });
    expect(client.game.ch).toMatchObject({ level: 6, exp: 9 });
    expect(client.game.bag).toHaveLength(1);
  });

  it("may be new skills, without the empty places of the list", () => {
    tell(events.hero, { 71: cid, 150: "skill", 118: Int32Array.of(4, 0, 9) });
    expect(client.game.ch?.skills).toEqual([4, 9]);
  });
});

it("keeps the balances where each is looked for", () => {
  tell(events.account, { 48: 500, 49: 20 });
  expect(client.game.gil).toBe(500);
  expect(client.session.login?.get(49)).toBe(20);
});

it("tells of a guild that is lost only to somebody in a town", () => {
  client.game.guild = false;
  tell(events.guild, { 47: -1 });
  expect([client.game.guild, told]).toEqual([null, []]);
  client.state.town = { player: {} } as NonNullable<Client["state"]["town"]>;
  tell(events.guild, { 47: -1 });
  expect(told).toHaveLength(1);
});
