// What players say: to those around them, to one of them, to the whole world.
import type { WireFields } from "../../../src/net/wire";
import { masked } from "../chat-words";
import { eventFrame } from "../frames";
import { inPlay, type Operation } from "../operation";
import type { Params } from "../params";
import type { Player } from "../places";
import { pushLine } from "../pushes";
import type { Realm } from "../realm";
import { uidOf } from "../records";
import type { Session } from "../session";
import { plainText } from "../texts";

const longest = 120;
/** The whole world listens to one line of a player in this time. */
const worldPause = 5000;

/** A line on its way: made of checked values only, since other keys would let a player pose as the system. */
export function sayTo(code: number, speaker: Player, text: string, hearers: Iterable<Player>): void {
  const frame = eventFrame(code, { 21: speaker.character.name, 22: text });
  for (const hearer of hearers) {
    if (isBlocked(hearer, speaker)) continue;
    hearer.hear(frame);
    hearer.onWords?.(speaker, text, code);
  }
}

/** The hearer wants to hear nothing of the speaker, who never learns of it. */
export const isBlocked = (hearer: Player, speaker: Player): boolean =>
  hearer.account.blocked.some(({ cid }) => uidOf(cid) === speaker.account.uid);

type Channel = (realm: Realm, session: Session, speaker: Player, text: string, params: Params) => void;

const nearby: Channel = (_realm, _session, speaker, text) => {
  const others = [...(speaker.place?.players.values() ?? [])].filter((player) => player !== speaker);
  sayTo(202, speaker, text, others);
};

const whisper: Channel = (realm, _session, speaker, text, params) => {
  const name = params.text(25, "");
  const uid = params.int(24, 0);
  const wanted = name.toLowerCase();
  const target = [...realm.towns.players()].find((player) =>
    uid > 0 ? player.account.uid === uid : player.character.name.toLowerCase() === wanted,
  );
  if (!target) {
    const known = realm.store.characterNamed(name);
    pushLine(speaker, known ? "offline" : "nobody", { name: known?.name ?? name });
    return;
  }
  const copy: WireFields = { 21: speaker.character.name, 22: text, 25: target.character.name };
  speaker.hear(eventFrame(205, copy));
  if (target !== speaker) sayTo(205, speaker, text, [target]);
};

const world: Channel = (realm, session, speaker, text) => {
  if (!session.mayDo("world", 1, worldPause, realm.clock.now())) pushLine(speaker, "tooFast");
  else sayTo(207, speaker, text, realm.towns.players());
};

const channel = (say: Channel): Operation =>
  inPlay((realm, session, params, speaker) => {
    const said = plainText(params.text(22), longest);
    if (said === "") return undefined;
    if (said.startsWith("/")) pushLine(speaker, "noCommand", { name: said.split(" ", 1)[0] ?? "" });
    else say(realm, session, speaker, masked(said), params);
    return undefined;
  });

export const chat = {
  202: channel(nearby),
  203: channel((_realm, _session, speaker) => pushLine(speaker, "noGuild")),
  204: channel((_realm, _session, speaker) => pushLine(speaker, "noTeam")),
  205: channel(whisper),
  206: channel((_realm, _session, speaker) => pushLine(speaker, "noTeam")),
  207: channel(world),
} satisfies Record<number, Operation>;
