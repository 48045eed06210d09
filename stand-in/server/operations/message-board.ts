// Each town's message board.
import { longestPost, postFee } from "../../../src/game/rules/economy/town-services";
import { keys, subs } from "../../../src/net/codes";
import { listField, plainLine } from "../game/mail";
import { pushMoney } from "../game/pushes";
import { inPlay } from "../operation";

const answer = keys.board.posts;
const keptPosts = 20;

const dateOf = (time: number): string =>
  new Date(time).toLocaleString("sv-SE", {
    timeZone: "Asia/Bangkok",
    dateStyle: "short",
    timeStyle: "short",
  });

export const messageBoard = inPlay((realm, session, params, { account, character, place }) => {
  const { posts } = realm.store;
  const here = posts.filter(({ town }) => town === place?.town);
  if (params.int(21) === subs.board.read)
    return {
      [answer]: here.map(({ user, text, at }) => `${listField(user)}%${text}%${dateOf(at)}`).join("@"),
    };
  const text = listField(plainLine(params.text(25), longestPost));
  if (!text || !place?.isTown || account.gil < postFee) return { [answer]: "0" };
  account.gil -= postFee;
  for (const old of here.slice(keptPosts - 1)) posts.splice(posts.indexOf(old), 1);
  posts.unshift({ town: place.town, user: character.name, text, at: realm.now() });
  realm.store.moved();
  pushMoney(session);
  return { [answer]: "1" };
});
