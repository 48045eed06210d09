// Names for the numbers on the wire. A number means different things in different frames, so keys are grouped by
// the operation, event or relay that carries them.

/** Requests of the client. Those marked "send" are never answered. */
export const ops = {
  logIn: 21,
  register: 23,
  character: 24,
  createCharacter: 25,
  deleteCharacter: 26,
  myGuild: 27,
  leaveForTown: 42,
  openTown: 43,
  joinGame: 51,
  gameReady: 52,
  leaveGame: 54,
  createPlayer: 61,
  spawnMonster: 63, // send
  changePlayer: 65,
  relay: 92, // send
  saveSkills: 101, // send
  wear: 102,
  friends: 103,
  readQuest: 104,
  missionInfo: 105,
  stalls: 106,
  storage: 107,
  moveStorage: 108,
  missionRecords: 109,
  inspect: 110,
  inspectPrivacy: 111,
  report: 112,
  skillGil: 113,
  fashion: 114,
  resume: 115, // its sub-code 3: send
  fishing: 116,
  itemLock: 117,
  block: 118,
  daily: 119,
  dailyClaim: 120,
  acceptQuest: 121,
  updateQuest: 122,
  handInQuest: 123,
  questReward: 124,
  abandonQuest: 125,
  events: 126,
  eventClaim: 127,
  duelQueue: 128,
  market: 129,
  rooms: 130,
  createRoom: 131,
  joinRoom: 132,
  roomSlot: 133,
  startMission: 135,
  leaveRoom: 136,
  itemMall: 137,
  giftCode: 139,
  exchange: 140,
  scriptEvent: 141, // send
  bagTool: 142,
  raceChange: 143,
  lootPick: 144,
  channels: 145,
  mailSend: 146,
  rename: 147,
  miniGame: 148,
  petLevel: 149,
  gmTool: 150,
  account: 151,
  missionPass: 152,
  rankings: 153,
  itemInfo: 154,
  gearSets: 161,
  prizeOdds: 162,
  lootFilter: 170,
  serverStatus: 183,
  nameSuggest: 186,
  chatNearby: 202, // send, like all chat
  chatGuild: 203,
  chatParty: 204,
  whisper: 205,
  chatMission: 206,
  chatWorld: 207,
  trade: 210,
  addFriend: 216,
  removeFriend: 217,
  transport: 220,
  shopBuy: 221,
  shopSell: 222,
  compound: 223,
  bag: 224,
  createGuild: 225,
  guildMember: 226,
  leaveGuild: 227,
  guildLevel: 228,
  board: 229,
  auctions: 231,
  myBids: 232,
  mySales: 233,
  auctionBid: 234,
  auctionSell: 235,
  auctionBuyout: 236,
  auctionEnd: 238,
  auctionCancel: 239,
  auctionReclaim: 241,
  ownStall: 243,
  stall: 244,
  bank: 245,
  collect: 246,
  petUpgrade: 247,
  mailbox: 248,
  claimMail: 249,
  iceMixer: 251,
  action: 253, // send
} as const;

/** What the server tells by itself. */
export const events = {
  account: 11,
  hero: 12,
  statReset: 13,
  allReady: 57,
  gone: 62,
  player: 66,
  monster: 68,
  move: 71,
  position: 72,
  positions: 73,
  action: 74,
  monsterGone: 76, // relayed, like all codes of `relays`
  itemEffect: 88,
  exp: 96,
  itemFound: 98,
  levelUp: 99,
  missionStart: 138,
  scriptEvent: 142,
  missionEnd: 143,
  missionFailed: 155,
  petMount: 158,
  scores: 162,
  events: 165,
  daily: 166,
  look: 167,
  lootTaken: 170,
  catchNews: 172,
  angler: 185,
  schedule: 186,
  duel: 187,
  market: 188,
  bagState: 189,
  petLevels: 191,
  summon: 192,
  announcement: 193,
  names: 194,
  boosts: 195,
  stall: 196,
  logout: 198,
  room: 200,
  staff: 201,
  chatNearby: 202,
  chatGuild: 203,
  chatParty: 204,
  whisper: 205,
  chatMission: 206,
  chatWorld: 207,
  tradeAsked: 211,
  tradeOpened: 212,
  tradeOffer: 213,
  tradeCancelled: 214,
  tradeDone: 215,
  invitation: 218,
  guild: 229,
  outbid: 243,
  stallSale: 245,
} as const;

/** What the clients of one game tell each other through operation 92, and hear back as events of the same code. */
export const relays = {
  monsterMove: 71,
  structure: 74,
  monsterGone: 76,
  itemEffect: 88,
  hitMonster: 150,
  monsterAttack: 151,
  death: 152,
  stage: 153,
  hitPlayer: 154,
  support: 156,
  mark: 157,
  action: 159,
  body: 160,
  statuses: 161,
  vitals: 163,
  cutSceneVote: 164,
  monsterBegins: 168,
  summons: 169,
  control: 171,
  monsterStates: 183,
  back: 184,
} as const;

/** Sub-codes of operation 253, under its key 244. */
export const actions = {
  move: 71,
  act: 74,
  useItem: 173,
  moveItem: 174,
  throwAway: 175,
  splitItem: 176,
  forgetRecipe: 178,
  statUp: 181,
  fishing: 185,
} as const;

/** Stands in the place of an emote's number when the action is the use of a special item. */
export const specialItemAction = 80;

/** First arguments (key 21) of the operations that do several things. */
// biome-ignore format: one operation a line
export const subs = {
  account: {
    guestOpen: 0, makeGuest: 1, state: 2, bind: 3, deleteCode: 4, displayName: 5, password: 6,
    deleteAccount: 7, creationRules: 10, goodbye: 11,
  },
  resume: { ask: 0, takeUp: 1, giveUp: 2, snapshot: 3 },
  fishing: { catalogue: 0, cast: 1, pull: 2, report: 3, cancel: 4 },
  block: { read: 0, block: 1, unblock: 2, chatFilter: 3 },
  eventClaim: { checkIn: 1, online: 2, wheel: 3 },
  duelQueue: { look: 0, join: 1, leave: 2 },
  market: {
    browse: 0, list: 1, buy: 2, cancel: 3, claim: 4, staffRemove: 5, order: 6, fill: 7, cancelOrder: 8,
    staffRemoveOrder: 9,
  },
  roomSlot: { state: 1, swap: 2, ready: 3 },
  itemMall: { read: 0, buy: 1 },
  exchange: { read: 0, take: 1 },
  bagTool: { sortBag: 1, sortStorage: 2 },
  rename: { character: 1, guild: 2 },
  miniGame: { read: 0, start: 1, finish: 2 },
  gmTool: {
    list: 0, goTo: 1, summon: 2, kick: 3, ownState: 6, rename: 10, log: 12,
  },
  missionPass: { state: 0, use: 1, preview: 2, pick: 3, close: 4, open: 5 },
  gearSets: { read: 0, save: 1, activate: 2, replace: 3 },
  lootFilter: { read: 0, set: 1, clear: 2 },
  trade: { ask: 1, accept: 2, offer: 3, cancel: 4 },
  guildMember: { invite: 1, join: 2, raise: 3, lower: 4 },
  guildLevel: {
    buy: 2, giveGil: 3, giveItems: 4, notice: 10, handOver: 11, read: 12, callBoss: 13, buyForGuild: 14, buff: 15,
  },
  board: { read: 0, post: 1 },
  ownStall: { open: 1, close: 2 },
  stall: { look: 0, buy: 1 },
  bank: { read: 0, buy: 1, sell: 2 },
  iceMixer: { mix: 32, crank: 33 },
} as const;

/**
 * Why the server won't do what it was asked; 0 says no more than that, where it has no name here. A field's bare name
 * means that what was typed there won't do. What the player reads stands by the same names where it is shown:
 * `refusalTexts` joins the two.
 */
// biome-ignore format: one request a line
export const refusals = {
  // Accounts and characters.
  logIn: {
    playing: -1, version: -2, empty: -3, closed: -4, full: -5, wrong: -6, sameAddress: -7, kicked: -8, deletion: -9,
  },
  register: { id: -1, taken: -2, password: -3, tooMany: -4, code: -5, easyCode: -6 },
  makeGuest: { tooMany: -1, closed: -3 },
  bind: { notGuest: -1, taken: -2, id: -3, password: -4, code: -5, easyCode: -6 },
  deleteCode: { wrongPassword: -1, wrongCode: -2, code: -3, easyCode: -6, locked: -10 },
  displayName: { taken: -2, name: -3, settled: -4, guest: -5 },
  password: { wrong: -1, password: -4, same: -5, locked: -10, guest: -11 },
  deleteAccount: { wrongPassword: -1, wrongCode: -2, unconfirmed: -3, locked: -10 },
  createCharacter: { taken: -2, name: -3, likeStaff: -4 },
  deleteCharacter: { wrongCode: -4, wrongPassword: -5, locked: -6, awaited: -7 },

  // Other players, and the guild.
  block: { unknown: 0, oneself: -1, done: -2, full: -3 },
  inspect: { tooSoon: -1 },
  report: { gone: 0, noReason: -1, tooSoon: -2 },
  guildMember: { gone: -1, full: -2, hasGuild: -3, rank: -4, highest: -6, lowest: -7 },
  guildLevel: {
    noGuild: -1, rank: -2, dayFull: -3, amount: -4, locked: -5, tooNew: -6, limit: -7, level: -8, noGp: -9,
    unknown: -10, noMoney: -12, bound: -14,
  },
  guildBoss: { rank: -2, level: -8, unknown: -10, noCalls: -11, noMoney: -12, notNow: -13 },

  // Shops, tickets and letters.
  giftCode: { unknown: 0, used: -1, expired: -2, usedUp: -3, lockedOut: -4, malformed: -5 },
  mailSend: { nobody: -1, subject: -2, item: -3, tooManyItems: -4, short: -5, gil: -6, empty: -7 },
  rename: { noTicket: -1, taken: -2, name: -3, rank: -4, notInTown: -5, engaged: -6, tooSoon: -7 },
  raceChange: { noTicket: -1, taken: -2, race: -3, notInTown: -4, engaged: -5, stall: -6 },

  // Missions and their loot.
  joinRoom: { gone: 0, noSeat: -1, removed: -2 },
  lootFilter: { noCharacter: -1, unknown: -2, full: -3 },

  // Events of the day.
  eventClaim: {
    taken: -1, tooEarly: -2, noSpins: -3, noJil: -4, noTicket: -5, closed: -6, unknown: -7, noHero: -8,
  },
  miniGame: { noPlays: -1, noneOpen: -2, impossible: -3, late: -4, closed: -6, noHero: -8 },
  duelQueue: { closed: -1, level: -2, notInTown: -3, engaged: -4 },

  // The staff.
  gmTool: {
    nobody: -1, staffOnly: -2, inMission: -3, cannotFollow: -4, item: -5, noRights: -6, oneself: -7, noReceivers: -8,
    otherReceivers: -9, tooSoon: -10, tooLong: -11, match: -12, reason: -13, taken: -14, name: -15, given: -16,
  },
} as const;

/** The eight stats in their fixed order, wherever a frame carries a hero. */
export const statKeys = [105, 106, 107, 108, 109, 110, 111, 112] as const;

/**
 * Keys by what carries them. Keys 21 to 29 of a request are its arguments in order, so they stand as numbers; a
 * reply's result is `reply.ret`, unless its own group says otherwise.
 */
// biome-ignore format: one group a line, or a block for a long one
export const keys = {
  // Around everything.
  frame:     { returnCode: 0, actor: 9, payload: 42, code: 60 },
  reply:     { ret: 31, why: 32, state: 150, line: 151, extra: 152 },
  action:    { code: 244, payload: 245 },
  money:     { gil: 48, jil: 49, rank: 52, rp: 53, rpEarned: 54, storageKeys: 66 },

  // Accounts, heroes, places.
  logIn:     { user: 41, password: 42, uid: 43, byHand: 44, language: 46, ticket: 168 },
  hero: {
    uid: 43, cid: 71, name: 72, race: 73, skin: 74, team: 75, level: 76, exp: 77, displayName: 82, guildName: 83,
    statPairs: 115, equipment: 116, bag: 117, skills: 118, hotbar: 119, pet: 160, mount: 161, guildId: 162,
    fashion: 166, fashionShown: 167, god: 171,
  },
  player: {
    uid: 81, name: 72, race: 73, skin: 74, level: 76, displayName: 82, guild: 83, hp: 101, equipment: 116,
    pet: 160, mount: 161, fashion: 166, hidden: 174, badge: 175,
  },
  enter: {
    announcement: 32, townName: 47, place: 131, channel: 163, liveActors: 169, hidden: 174, badge: 175,
    staffRank: 176, god: 177,
  },
  channels:  { cap: 151, mine: 152, online: 153, inMissions: 154, inTowns: 155, inTown: 156, totals: 157,
               oneChannel: 158 },
  move:      { x: 122, y: 123, z: 124, speed: 125, directionX: 126, directionZ: 128, clip: 153, yaw: 154 },
  facing:    { x: 126, y: 127, z: 128 },
  act:       { id: 120, x: 122, y: 123, z: 124, directionX: 126, directionY: 127, directionZ: 128, target: 129,
               first: 130, second: 131 },
  statUp:    { stat: 115 },
  useItem:   { slot: 117, value: 21, qty: 22 },
  positions: { actors: 21, x: 22, y: 23, z: 24, speeds: 25 },
  account:   { recipes: 63, creationRules: 176, displayName: 177 }, // event 11, beside `money` and `quest`
  accountReply: { // Two keys mean different things in different answers.
    name: 32, password: 33, guest: 34, hasCode: 35, display: 36, mustName: 37, nameOnce: 38, staff: 39,
    deleteMode: 40, guestsWelcome: 41, mustBind: 41, calledOff: 42, due: 42,
  },
  heroEvent: { why: 150 },
  statReset: { what: 31, cid: 32 },
  logout:    { why: 150, due: 151, line: 152 },
  staff:     { what: 150, line: 151, name: 152, cid: 153 },
  quest:     { id: 50, state: 51, list: 58, owed: 150, highest: 152, gil: 33, why: 33, exp: 32, reward: 34 },
  exp:       { gained: 21, left: 77 },
  chat:      { from: 21, text: 22, to: 25, centre: 150, lockedItems: 151, blockedNames: 152, system: 153 },
  trade:     { actor: 81, partner: 129, asker: 31, asked: 32, offer: 31, gil: 36, state: 37 }, // five entries: 31 to 35
  inspect:   { bagSize: 164, shows: 165 },
  friends:   { cid: 129, why: 33, list: 56 },
  guild:     { name: 31, level: 32, money: 33, icon: 34, members: 35, total: 36, notice: 39, seen: 40, gid: 47 },
  invitation: { what: 21, gid: 22, from: 23, guild: 24, friend: 32 },
  fishing:   { sub: 21, cast: 22, toggles: 23, result: 24, newCast: 32, biteIn: 33, window: 34, left: 35, seed: 36,
               params: 37, tier: 38, item: 39, count: 41 },
  catchNews: { name: 21, item: 22, place: 24 },
  angler:    { what: 150, x: 151, y: 152, z: 153, item: 154 },

  // Bags, shops and keepers.
  bag:       { table: 117, text: 152, storage: 55 },
  shop:      { done: 23 },
  wear:      { tag: 168 },
  gearSets:  { active: 151 },
  stall:     { owners: 32, items: 32, prices: 33, sold: 31 },
  auction:   { ids: 32, items: 33, left: 34, bids: 35, buyouts: 36, sellers: 37, sellerCids: 38, bidderCids: 39,
               states: 40, listed: 33, outbidPrice: 33, outbidItem: 34 },
  mailbox:   { ids: 32, senders: 34, subjects: 35, texts: 36, items: 38, dates: 39, gil: 40, amounts: 41, postage: 32 },
  bank:      { done: 32, unit: 33 },
  crafting:  { item: 32, why: 33 },
  iceMixer:  { item: 32, prize: 33, line: 34 },
  board:     { posts: 32 },
  rename:    { name: 32, wait: 33, days: 34, free: 22 },
  guildLevel: { gained: 33, room: 34 },
  gmTool:    { staff: 151, own: 152, rank: 153 },

  // Tasks and events of the day.
  dailyClaim: { gil: 32, exp: 33, rp: 34, items: 35 },
  eventClaim: { given: 151, slice: 152 },
  miniGame:  { seed: 32, seconds: 33, score: 34, tier: 35, moves: 36, bombs: 37, lead: 38, secs: 39, golds: 40,
               given: 151 },

  // Rooms and games.
  room:      { id: 132, slots: 133, randomLoot: 134, list: 135, code: 131, private: 139, races: 140, refresh: 141,
               countdown: 142, join: 143, guildBoss: 144 },
  start:     { result: 21, gameId: 4, code: 5, members: 8, guildBoss: 143, hardHp: 144, hardAttack: 145, levels: 158 },
  monster:   { name: 73, team: 75, askerUid: 81, x: 122, y: 123, z: 124, facingX: 126, facingY: 127, facingZ: 128 },
  mission:   { goal: 146, kills: 147, limit: 148, elapsed: 149, targets: 150, survive: 151, protect: 152, stage: 153 },
  pending:   { cid: 71, name: 72, town: 131, snapshot: 150, left: 151, players: 152, stage: 153, kills: 154,
               elapsed: 155, limit: 156 },
  script:    { uid: 43, name: 141, value: 145 },
  missionEnd: {
    won: 31, gil: 32, team: 36, uids: 43, rp: 53, items: 55, exp: 77, grades: 150, scores: 151, deal: 153, slot: 154,
    names: 155, races: 156, skins: 157, levels: 158, expBefore: 159, expGained: 160,
  },
  missionFailed: { why: 150, name: 151 },
  lootTaken: { cell: 22 },
  scores:    { list: 150 },

  // What clients tell each other; `who` is the frame's actor too.
  hitMonster:    { who: 9, damage: 150, attacker: 151, ko: 154, part: 158, push: 160, hate: 161, tick: 162 },
  monsterAttack: { who: 9, damage: 150, target: 152, clip: 153, ko: 154, statuses: 155, heal: 156, shield: 157,
                   part: 158, move: 159, push: 160, kind: 161 },
  death:         { who: 9, attacker: 151, phase: 153, reserved: 155 },
  stage:         { who: 9, index: 150, back: 151 },
  hitPlayer:     { who: 9, damage: 150, attacker: 151, ko: 154, statuses: 155, attack: 157, push: 160, raw: 161 },
  support:       { who: 9, from: 151, record: 155 },
  mark:          { who: 9, from: 151, record: 155 },
  relayAction:   { who: 9, name: 150, phase: 151, points: 152, clip: 153, level: 154, gates: 155, yaw: 156, extra: 157 },
  body:          { who: 9, look: 150, mimic: 151 },
  statuses:      { who: 9, own: 150, monsters: 151, fields: 152 },
  vitals:        { who: 9, numbers: 150, statuses: 151, passives: 152 },
  cutSceneVote:  { who: 9, vote: 150 },
  monsterBegins: { who: 9, move: 150, aim: 151, target: 152, point: 153, sender: 154 },
  summons:       { who: 9, rows: 150 },
  control:       { who: 9, from: 151, order: 150 },
  monsterStates: { who: 9, asker: 151, rows: 150, hello: 152 },
  back:          { who: 9, uid: 150, hello: 151 },
} as const;
