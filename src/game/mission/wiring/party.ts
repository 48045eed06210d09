// Puts the party of a run together: the sides, the other players, and who runs the monsters.

import { monsterStateEvent } from "../../../combat/relay/monsters";
import { translate } from "../../../core/text";
import { RemotePlayers } from "../../../world/remotes/remotes";
import { Election } from "../party/election";
import { Mates } from "../party/mates";
import { Sides } from "../party/sides";
import type { Run } from "../run";

export function wireSides(run: Run): void {
  const { code, mission, members, session } = run.options;
  run.sides = new Sides({ code, mission, members, uid: session.uid, ownStatusSide: () => 0 });
}

/** Before the join, since the server tells at once who is there. */
export function wireParty(run: Run): void {
  const { options, life, line, phase, sides } = run;
  const { engine, session, assets, chat, members } = options;
  const remotes = new RemotePlayers({
    engine,
    session,
    assets,
    nav: run.stages.current.nav,
    myUid: session.uid,
  });
  life.add(() => remotes.dispose());
  run.remotes = remotes;
  run.mates = new Mates({ line, life, remotes, sides });
  const election = new Election({
    line,
    life,
    phase,
    members,
    uid: session.uid,
    resumed: options.resume !== null,
    present: remotes.byActor,
    onChange(master) {
      if (!master) return;
      chat.system(translate("หัวหน้าทีมออกจากภารกิจแล้ว ตอนนี้คุณเป็นหัวหน้าทีม (ควบคุมมอนสเตอร์)"));
      run.onMaster.call();
      run.objective.checkStageAdvance();
    },
    onAsked(asker) {
      if (run.monsters) line.send(monsterStateEvent, { asker, rows: run.monsters.state() });
    },
  });
  run.election = election;
  life.add(remotes.onChange(() => election.playersChanged()));
  line.on(
    monsterStateEvent,
    ({ master, asker, rows, whole }) => {
      if (asker !== line.myActor || master === line.myActor) return;
      election.noteAnswer();
      // While this client is behind the party, the state is kept for the stage that it belongs to.
      if (!run.stages.behind) run.monsters?.restoreNow(rows, whole);
    },
    life,
  );
}

/** The server has given the player an actor: at the entry, after a lost line, or for another character. */
export function takeActor({ line, remotes }: Run, actor: number): void {
  line.myActor = actor;
  remotes.myActor = actor;
}
