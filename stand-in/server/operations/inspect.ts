// Looking at another player, and reporting him.
import { keys, refusals } from "../../../src/net/codes";
import { windowRefusals } from "../../../src/net/window-refusals";
import { guildTag } from "../game/guilds";
import { plainLine } from "../game/mail";
import type { Player } from "../game/places";
import { shownFashion } from "../game/presence";
import { statFields } from "../game/pushes";
import { inPlay } from "../operation";
import type { Params } from "../params";

const { hero, reply } = keys;

const reportAgainAfter = 600_000;
const longestReport = 100;
const reasonBits = 0b111111;

function lookedAt(params: Params, { place, account }: Player): Player | undefined {
  const other = place?.players.get(params.int(keys.frame.actor));
  return other?.hidden && account.staff === 0 ? undefined : other;
}

export const inspect = inPlay((realm, session, params, player) => {
  const isForReport = params.flag(21, false);
  if (!isForReport && !session.mayDo("inspect", 1, 1000, realm.clock.now()))
    return { [reply.ret]: refusals.inspect.tooSoon };
  const other = lookedAt(params, player);
  if (!other) return { [reply.ret]: 0 };
  const { account, character } = other;
  return {
    [reply.ret]: 1,
    [hero.name]: character.name,
    [hero.race]: character.race,
    [hero.skin]: character.skin,
    [hero.level]: character.level,
    [hero.guildName]: guildTag(realm, account),
    ...statFields(character),
    [hero.statPairs]: character.base.join(),
    // Whatever he lets others see: the turning model needs these.
    [hero.equipment]: character.equipment,
    [hero.pet]: character.pet,
    [hero.fashion]: shownFashion(other),
    [keys.inspect.bagSize]: account.bag.length,
    [keys.inspect.shows]: account.inspect,
  };
});

export const report = inPlay((realm, session, params, player) => {
  const other = lookedAt(params, player);
  const reasons = params.int(21) & reasonBits;
  const text = plainLine(params.text(22, ""), longestReport);
  if (!other || other === player) return { [reply.ret]: windowRefusals.report.gone };
  if (reasons === 0) return { [reply.ret]: windowRefusals.report.noReason };
  if (!session.mayDo(`report ${other.account.uid}`, 1, reportAgainAfter, realm.clock.now()))
    return { [reply.ret]: windowRefusals.report.tooSoon };
  const names = `${player.character.name} reports ${other.character.name}`;
  const where = `${player.place?.town}/${player.place?.channel}`;
  realm.log(
    `${new Date(realm.now()).toISOString()} ${names} in ${where}, reasons ${reasons}: ${JSON.stringify(text)}`,
  );
  return { [reply.ret]: 1 };
});
