// The leader boards: levels, rank points, guilds, duels.

import { keys } from "../../../src/net/codes";
import { type Account, type Character, rankOf } from "../accounts/records";
import { duelRanking, tierName } from "../events/duel-ratings";
import { guildLevel, guildOf } from "../game/guilds";
import { member } from "../operation";
import { BadRequest } from "../params";
import type { Realm } from "../realm";

/** Somebody's place on a board. */
interface Standing {
  /** The character, account or guild whose place it is. */
  readonly owner: object;
  readonly value: number;
  /** Decides between equal values. */
  readonly second: number;
  readonly row: Readonly<Record<string, string | number>>;
}

interface Board {
  standings(realm: Realm): Standing[];
  /** Whose place a player is told as his own. */
  mine(realm: Realm, account: Account, character: Character | undefined): object | undefined;
}

const shownRows = 50;
const rebuildAfter = 30_000;

const accountsOf = ({ store }: Realm): Account[] => [...store.accounts.values()];
const heroRow = ({ name, race, level }: Character) => ({ name, race, level });

const levels: Board = {
  standings: (realm) =>
    accountsOf(realm).flatMap((account) => {
      const extra = guildOf(realm, account)?.name ?? "";
      return account.characters.map((hero) => ({
        owner: hero,
        value: hero.level,
        second: hero.exp,
        row: { ...heroRow(hero), extra },
      }));
    }),
  mine: (_realm, _account, character) => character,
};

/** Rank belongs to the account, which its highest hero stands for. */
const rankPoints: Board = {
  standings: (realm) =>
    accountsOf(realm).flatMap((account) => {
      const hero = account.characters.toSorted((a, b) => b.level - a.level).at(0);
      if (!hero || account.rpEver === 0) return [];
      return {
        owner: account,
        value: account.rpEver,
        second: hero.level,
        row: { ...heroRow(hero), rank: rankOf(account) },
      };
    }),
  mine: (_realm, account) => account,
};

const guilds: Board = {
  standings: ({ store }) =>
    [...store.guilds.values()].map((guild) => ({
      owner: guild,
      value: guild.gxp,
      second: guild.members.length,
      row: { name: guild.name, lv: guildLevel(guild), members: guild.members.length, extra: "" },
    })),
  mine: guildOf,
};

const duels: Board = {
  standings: (realm) =>
    duelRanking(realm).map(([account, record]) => {
      const { name, rating, wins, losses } = record;
      return {
        owner: account,
        value: rating,
        second: wins,
        row: { name, extra: tierName(realm, record), wins, losses },
      };
    }),
  mine: (_realm, account) => account,
};

const boards = [levels, rankPoints, guilds, duels];
const built = new WeakMap<Realm, Map<Board, { at: number; standings: Standing[] }>>();

function standingsOf(realm: Realm, board: Board): Standing[] {
  const at = realm.clock.now();
  const last = built.get(realm)?.get(board);
  // Whoever comes from a duel looks for his new rating at once.
  if (last && board !== duels && at - last.at < rebuildAfter) return last.standings;
  const standings = board.standings(realm).sort((a, b) => b.value - a.value || b.second - a.second);
  built.set(realm, new Map(built.get(realm)).set(board, { at, standings }));
  return standings;
}

export const rankings = member((realm, session, params, account) => {
  const kind = params.int(21);
  if (!(kind in boards)) throw new BadRequest(`there is no ranking ${kind}`);
  const standings = standingsOf(realm, boards[kind]);
  const mine = boards[kind].mine(realm, account, session.player?.character);
  const index = standings.findIndex(({ owner }) => owner === mine);
  const state = {
    kind,
    count: standings.length,
    me: { place: index + 1, value: index < 0 ? 0 : standings[index].value },
    rows: standings.slice(0, shownRows).map(({ row, value }, i) => ({ place: i + 1, ...row, value })),
  };
  return { [keys.reply.ret]: 1, [keys.reply.state]: JSON.stringify(state) };
});
