// A member of a running game goes on as another of his characters.

import { events, keys } from "../../../src/net/codes";
import type { WireFields } from "../../../src/net/wire";
import { Player } from "../game/places";
import { leavePlace } from "../game/presence";
import { statFields } from "../game/pushes";
import { gameOf } from "../missions/game";
import { enterGame } from "../missions/seats";
import { inPlay } from "../operation";
import { bringOwnState } from "../staff/own-state";

const { hero, move, facing } = keys;

const describe = ({ actor, character }: Player): WireFields => ({
  [keys.frame.actor]: actor,
  [hero.cid]: character.cid,
  [hero.pet]: character.pet,
  ...statFields(character),
});

/** A refusal describes the character who stays in play. */
export const changeHero = inPlay((realm, session, params, before) => {
  const { account } = before;
  const playing = gameOf(before);
  const character = account.characters.find(({ cid }) => cid === params.int(hero.cid));
  if (!playing || !character || character === before.character) return describe(before);
  const { game, seat } = playing;
  if (game.isOver || !game.hasNumbersLeft) return describe(before);

  const player = new Player(account, character, session.hear);
  bringOwnState(realm, player, game.isMatch);
  player.motion = {
    x: params.short(move.x),
    y: params.short(move.y),
    z: params.short(move.z),
    speed: 0,
    dirX: params.short(facing.x),
    dirZ: params.short(facing.z),
  };
  leavePlace(before);
  session.player = player;
  seat.body = null;
  seat.truce = null;
  enterGame(realm, game, seat, player);
  session.push(events.hero, {
    [hero.cid]: character.cid,
    [hero.level]: character.level,
    [hero.exp]: character.exp,
    [hero.skills]: Int32Array.from(character.skills),
    [hero.hotbar]: Int32Array.from(character.hotbar),
    [hero.god]: Number(character.god),
  });
  session.push(events.account, { [keys.account.recipes]: character.recipes });
  return describe(player);
});
