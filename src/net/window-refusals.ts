// More of the refusals in codes.ts: those that only windows tell of, so that the page starts without them.

// biome-ignore format: one request a line
export const windowRefusals = {
  // The account.
  bind: { notGuest: -1, taken: -2, id: -3, password: -4, code: -5, easyCode: -6 },
  deleteCode: { wrongPassword: -1, wrongCode: -2, code: -3, easyCode: -6, locked: -10 },
  password: { wrong: -1, password: -4, same: -5, locked: -10, guest: -11 },
  deleteAccount: { wrongPassword: -1, wrongCode: -2, unconfirmed: -3, locked: -10 },

  // Other players, and the guild.
  report: { gone: 0, noReason: -1, tooSoon: -2 },
  guildMember: { gone: -1, full: -2, hasGuild: -3, rank: -4, highest: -6, lowest: -7 },
  guildLevel: {
    noGuild: -1, rank: -2, dayFull: -3, amount: -4, locked: -5, tooNew: -6, limit: -7, level: -8, noGp: -9,
    unknown: -10, noMoney: -12, bound: -14,
  },
  guildBoss: { rank: -2, level: -8, unknown: -10, noCalls: -11, noMoney: -12, notNow: -13 },

  // Gifts, letters and tickets.
  giftCode: { unknown: 0, used: -1, expired: -2, usedUp: -3, lockedOut: -4, malformed: -5 },
  mailSend: { nobody: -1, subject: -2, item: -3, tooManyItems: -4, short: -5, gil: -6, empty: -7 },
  rename: { noTicket: -1, taken: -2, name: -3, rank: -4, notInTown: -5, engaged: -6, tooSoon: -7 },
  raceChange: { noTicket: -1, taken: -2, race: -3, notInTown: -4, engaged: -5, stall: -6 },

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
