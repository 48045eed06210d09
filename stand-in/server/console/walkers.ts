// Players whom the server plays itself, so that a single visitor finds a living town and something to look at.

import { config } from "../../../src/core/config";
import { pick } from "../../../src/core/random";
import { ownValue } from "../../../src/core/read";
import type { RaceCode } from "../../../src/game/rules/characters/races";
import { raceStartStats } from "../../../src/game/rules/characters/start-stats";
import { gearWearError } from "../../../src/game/rules/items/items";
import { events, keys } from "../../../src/net/codes";
import { newCharacter } from "../accounts/records";
import { eventFrame } from "../frames";
import { type Motion, Player } from "../game/places";
import { enterPlace, leavePlace, namesFrame, placeFor } from "../game/presence";
import { setStall, stallRow } from "../game/stalls";
import { move, showAction, showEffect } from "../operations/actions";
import { sayTo } from "../operations/chat";
import type { Realm } from "../realm";

/** The square of the default town lies at this height. */
const ground = 48;
const tick = 100;

const list = keys.positions;
const known = keys.player;
/** The effect of an ice bucket on whoever gets it. */
const bucket = 1113;

type Point = readonly [x: number, z: number];

const metres = (value: number): number => Math.round(value * config.positionScale);

/** A standing or moving point, from metres and metres a second to wire numbers. */
function motionAt([x, z]: Point, [dirX, dirZ]: Point = [0, -1], speed = 0): Motion {
  const scale = config.directionScale;
  return {
    x: metres(x),
    y: metres(ground),
    z: metres(z),
    speed: Math.round(speed * scale),
    dirX: Math.round(dirX * scale),
    dirZ: Math.round(dirZ * scale),
  };
}

function appear(realm: Realm, name: string, race: RaceCode, at: Point): Player {
  const account = realm.store.lend({ id: `~${name}`, display: "" });
  const level = 12 + name.length;
  const base = raceStartStats(race);
  const character = newCharacter({
    cid: account.uid * 10 + 1,
    name,
    race,
    level,
    skin: 100 + 100 * (name.length % 3),
    base,
  });
  account.characters = [character];
  const weapon = `w_${race}1`;
  if (ownValue(realm.tables.items, weapon)) character.equipment = `${weapon},a_${race}`;
  const player = new Player(account, character, () => {});
  player.motion = motionAt(at);
  enterPlace(realm, player, placeFor(realm, config.defaultTownId, 0));
  return player;
}

/** Runs the steps in turn, one each time, for ever. */
function inTurn(realm: Realm, seconds: number, steps: readonly (() => void)[]): void {
  let next = 0;
  if (steps.length > 0) realm.every(seconds * 1000, () => steps[next++ % steps.length]?.());
}

/** Walks from corner to corner; stands still for a while at the first. */
function walkRound(
  realm: Realm,
  player: Player,
  corners: readonly Point[],
  speeds: readonly number[],
  rest: number,
): void {
  let corner = 0;
  let gone = 0;
  let wait = 0;
  realm.every(tick, () => {
    if (wait > 0) {
      wait -= tick;
      return;
    }
    const from = corners[corner] ?? [0, 0];
    const to = corners[(corner + 1) % corners.length] ?? [0, 0];
    const speed = speeds[corner % speeds.length] ?? 4;
    const length = Math.hypot(to[0] - from[0], to[1] - from[1]);
    const dir: Point = [(to[0] - from[0]) / length, (to[1] - from[1]) / length];
    gone = Math.min(length, gone + (speed * tick) / 1000);
    const at: Point = [from[0] + dir[0] * gone, from[1] + dir[1] * gone];
    if (gone < length) {
      move(realm, player, motionAt(at, dir, speed));
      return;
    }
    corner = (corner + 1) % corners.length;
    gone = 0;
    if (corner !== 0 || rest === 0) return;
    wait = rest;
    move(realm, player, motionAt(at, dir));
  });
}

/** Goes round in a circle, told as one list for several players: the pages work the directions out themselves. */
function circle(realm: Realm, player: Player, middle: Point, radius: number, speed: number): void {
  const step = 250;
  let angle = 0;
  realm.every(step, () => {
    angle += (speed * step) / 1000 / radius;
    const at: Point = [middle[0] + radius * Math.cos(angle), middle[1] + radius * Math.sin(angle)];
    player.motion = motionAt(at);
    const { x, y, z } = player.motion;
    const batch = {
      [list.actors]: [player.actor],
      [list.x]: [x],
      [list.y]: [y],
      [list.z]: [z],
      [list.speeds]: [speed * config.directionScale],
    };
    player.place?.tell(eventFrame(events.positions, batch), player);
  });
}

function tell(player: Player, code: number, payload: Record<number, string | number>): void {
  player.place?.tell(eventFrame(code, payload, player.actor), player);
}

function withCompanions(realm: Realm, player: Player): void {
  const { items, mounts } = realm.tables;
  const pet = (code: string) => () => {
    player.character.pet = code;
    tell(player, events.petMount, { [known.pet]: code });
  };
  const mount = (code: string) => () => {
    player.mount = code;
    tell(player, events.petMount, { [known.mount]: code });
  };
  const hasPet = ownValue(items, "p_lcr3");
  const hasMount = ownValue(mounts, "o_all1");
  inTurn(realm, 20, [
    ...(hasPet ? [pet("p_lcr3")] : []),
    ...(hasMount ? [mount("o_all1"), mount("")] : []),
    ...(hasPet ? [pet("")] : []),
  ]);
}

/** Changes weapon, hat, trinket and fashion, as far as the content has them. */
function tryingOn(realm: Realm, player: Player): void {
  const { character } = player;
  const item = (code: string) => ownValue(realm.tables.items, code);
  const outfits = [
    [`w_${character.race}1`],
    [`w_${character.race}4`],
    [`w_${character.race}4`, `c_${character.race}1`],
    [`w_${character.race}4`, "c_all1", "t_all1"],
  ]
    .map((codes) => codes.filter((code) => gearWearError(code, item(code), character.race, 99) === null))
    .map((codes) => [...codes, `a_${character.race}`].join());
  const suits = realm.tables.heroes[character.race]?.armors ?? {};
  const looks = [`a_${character.race}4`, ""].filter((code) => code === "" || ownValue(suits, code));
  const show = (equipment: string, fashion: string) => () => {
    Object.assign(character, { equipment, fashion });
    tell(player, events.look, { [known.equipment]: equipment, [known.fashion]: fashion });
  };
  const last = outfits.at(-1) ?? "";
  inTurn(realm, 15, [...outfits.map((outfit) => show(outfit, "")), ...looks.map((look) => show(last, look))]);
}

/** Jumps about and goes away for a while. */
function restless(realm: Realm, player: Player, home: Point): void {
  const away: Point = [home[0], home[1] + 20];
  const place = player.place;
  inTurn(realm, 25, [
    () => move(realm, player, motionAt(away)),
    () => move(realm, player, motionAt(home)),
    () => leavePlace(player),
    () => place && enterPlace(realm, player, place),
  ]);
}

function act(player: Player, code: number, more: Record<number, number> = {}): void {
  const { x, y, z } = player.motion;
  const { act } = keys;
  const action = {
    [act.id]: code,
    [act.x]: x,
    [act.y]: y,
    [act.z]: z,
    [act.directionX]: 0,
    [act.directionY]: 0,
  };
  showAction(player, { ...action, [act.directionZ]: -1000, [act.target]: 0, ...more });
}

/** As hidden staff: gone for players, a ghost for other staff. */
function hide(player: Player, hidden: boolean): void {
  player.hidden = hidden;
  player.place?.tell(namesFrame(player), player);
}

type Ware = readonly [code: string, qty: number, price: number];

const stallSkill = 341;
const stallPackedUp = 349;

/** Sets up a stall, for good or for some seconds. */
function keepStall(realm: Realm, player: Player, title: string, wares: readonly Ware[], seconds = 0): void {
  const known = wares.filter(([code]) => ownValue(realm.tables.items, code));
  const entries = known.map(([code, qty], slot) => ({ code, qty, slot, meta: null }));
  player.account.bag = entries;
  const rows = entries.map((entry, i) => stallRow(entry, known[i][2]));
  setStall(player, { title, rows, lookers: new Set() });
  if (seconds === 0) return;
  realm.after(seconds * 1000, () => {
    setStall(player, null);
    act(player, stallPackedUp);
  });
}

const provisions: readonly Ware[] = [
  ["f_hpp1", 40, 18],
  ["d_pie1", 12, 45],
  ["m_hrb1", 99, 3],
];
const hardware: readonly Ware[] = [
  ["m_wood1", 60, 4],
  ["m_ore1", 30, 9],
  ["w_wlf2", 1, 240],
];

// biome-ignore format: a line a line
const smallTalk: readonly (readonly [thai: string, english: string])[] = [
  ["สวัสดี! วันนี้ไปไหนกันดี",                         "Hello! Where are we off to today?"],
  ["วันนี้อากาศดีนะ",                                "Lovely weather today"],
  ["ถ้าหลงทาง เปิดแผนที่ดูได้นะ",                       "If you are lost, have a look at the map"],
  ["ร้อนไหม กระซิบคำว่า bucket หา Dot สิ",              "Hot? Whisper the word bucket to Dot"],
  ["แพนด้าแดงรู้ว่าใครยังขาดเพื่อนไปทำภารกิจ",             "The red panda knows who still needs a friend for a mission"],
  ["Mimi มีเควสให้ทำเสมอ",                           "Mimi always has a quest for somebody"],
  ["ฝากของไว้ในคลังก่อนออกไปลุยดีกว่า",                  "I'd rather leave my things in the storage box before a fight"],
  ["ใครเห็นหมวกฉันบ้าง อ้อ อยู่บนหัวนี่เอง",               "Has anybody seen my hat? Oh, I'm wearing it"],
  ["เกือบได้เกรด S แล้วเชียว",                         "I was so close to an S grade"],
  ["รูปปั้นตัวนั้นมองฉันอยู่หรือเปล่า",                      "Is that statue looking at me?"],
  ["พายเบอร์รี่หอมมาถึงนี่เลย",                          "I can smell the berry pies from here"],
  ["วันก่อนตกปลาได้แต่รองเท้า",                         "All I caught yesterday was a shoe"],
  ["ช่างตีเหล็กบอกว่าโชคช่วยได้ แต่ต้องจ่าย",              "The blacksmith says that luck helps, if you pay for it"],
  ["มูโปของเธอน่ารักจัง",                             "What a lovely Mupo you have"],
  ["เดินเล่นรอบบ่อน้ำสักรอบแล้วค่อยไปต่อ",                "Once more round the well, and then I'm off"],
  ["ถือยาติดตัวไว้บ้างนะ",                             "Never leave without a few potions"],
  ["ได้ยินว่าคืนนี้ที่สวนแสงสวยมาก",                      "They say that Light Park is lovely tonight"],
  ["ฉันจำทางไปหอสมุดไม่ได้สักที",                       "I never remember the way to the library"],
  ["ใครอยากแลกไม้กระดานกับใบไม้บ้าง",                  "Would anybody swap planks for leaves?"],
  ["พักสักครู่ เท้าฉันเมื่อยแล้ว",                        "A little rest now. My feet hurt"],
];

/** Now and then one of them says something to those who stand around. */
function chatAway(realm: Realm, speakers: readonly Player[]): void {
  realm.every(180_000, () => {
    const speaker = pick(speakers, realm.random);
    const [thai, english] = pick(smallTalk, realm.random);
    for (const hearer of speaker.place?.players.values() ?? [])
      if (realm.sessionOf(hearer.account))
        sayTo(events.chatNearby, speaker, hearer.account.language === "en" ? english : thai, [hearer]);
  });
}

/** Shows emotes and thrown things, talks back, and pours a bucket over whoever asks for it. */
function sociable(realm: Realm, player: Player): void {
  const item = (effect: number) => () =>
    act(player, 80, { [keys.act.directionZ]: -200, [keys.act.target]: effect });
  inTurn(realm, 20, [
    () => act(player, 501),
    () => {
      act(player, 503);
      realm.after(8000, () => act(player, 500));
    },
    () => act(player, 531),
    () => act(player, 561),
    item(81),
    item(121),
    item(141),
    item(151),
  ]);
  const words = ({ account }: Player): string =>
    pick(smallTalk, realm.random)[account.language === "en" ? 1 : 0];
  let answered = Number.NEGATIVE_INFINITY;
  const answer = (speaker: Player, text: string, whispered: boolean): void => {
    const wish = text.trim().toLowerCase();
    if (!speaker.place) return;
    if (whispered && wish === "bucket") showEffect(speaker, speaker.actor, bucket);
    else if (whispered && wish === "pose") act(player, 522);
    else if (whispered && wish === "stall") {
      act(player, stallSkill);
      keepStall(realm, player, "Dot's pantry", provisions, 60);
    } else if (whispered) sayTo(events.whisper, player, words(speaker), [speaker]);
    else sayTo(events.chatNearby, player, words(speaker), player.place?.players.values() ?? []);
  };
  player.onWords = (speaker, text, channel) => {
    const whispered = channel === events.whisper;
    const now = realm.clock.now();
    // Two people who talk beside it are left in peace, and a world line is meant for nobody in particular.
    if (speaker === player || channel === events.chatWorld || (!whispered && now - answered < 30_000)) return;
    if (!whispered) answered = now;
    realm.after(1200, () => answer(speaker, text, whispered));
  };
}

/** Their places leave the well, its benches and the townspeople alone. */
export function startWalkers(realm: Realm): void {
  const square: Point[] = [
    [-9, -11.5],
    [9, -11.5],
    [9, 10],
    [-9, 10],
  ];
  const lane: Point[] = [
    [-10, 12.5],
    [10, 12.5],
  ];
  const corner: Point = [-14.5, 3];
  const wren = appear(realm, "Wren", "wlf", [-9, -11.5]);
  walkRound(realm, wren, square, [4, 6.5], 5000);
  const rill = appear(realm, "Rill", "rab", [4, 0]);
  circle(realm, rill, [0, 0], 4, 3);
  const cleo = appear(realm, "Cleo", "cat", [10.5, -1]);
  withCompanions(realm, cleo);
  const bram = appear(realm, "Bram", "bsn", [-10.5, -1]);
  tryingOn(realm, bram);
  const pell = appear(realm, "Pell", "pnd", [-10, 12.5]);
  walkRound(realm, pell, lane, [3], 2000);
  inTurn(realm, 30, [() => hide(pell, true), () => hide(pell, false)]);
  restless(realm, appear(realm, "Fern", "shp", corner), corner);
  keepStall(realm, appear(realm, "Mint", "mol", [14, 1.5]), "Odds and ends", hardware);
  keepStall(realm, appear(realm, "Roe", "shp", [12.5, 6]), "Fresh today", provisions, 60);
  const dot = appear(realm, "Dot", "rab", [-1.6, -13.5]);
  sociable(realm, dot);
  chatAway(realm, [dot, wren, cleo, bram, rill]);
}
