// Puts the party of a run together: the sides, the other players, and who runs the monsters.

import { translate } from "../../../core/text";
import { keepWhole } from "../../../ui/kit/thai-words";
import { RemotePlayers } from "../../../world/remotes/remotes";
import { CatchUp } from "../party/catch-up";
import { Election } from "../party/election";
import { hearMateBodies } from "../party/mate-bodies";
import { Mates } from "../party/mates";
import { Sides } from "../party/sides";
import type { Run } from "../run";
import { FirstSpawns } from "../stage/first-spawns";

export function wireSides(run: Run): void {
  const { code, mission, members, session } = run.options;
  const ownStatusSide = (status: string): number =>
    (run.phase.setUpDone && run.buffs.find(status)?.side) || 0;
  run.sides = new Sides({ code, mission, members, uid: session.uid, ownStatusSide });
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
  hearMateBodies({ line, life, assets, remotes });
  const election = new Election({
    line,
    life,
    phase,
    members,
    uid: session.uid,
    resumed: options.resume !== null,
    present: remotes.byActor,
    onChange(master) {
      if (!master) {
        run.catchUp.stepDown();
        return;
      }
      run.catchUp.takeOver();
      chat.system(translate("หัวหน้าทีมออกจากภารกิจแล้ว ตอนนี้คุณเป็นหัวหน้าทีม (ควบคุมมอนสเตอร์)"));
      run.firstSpawns.takeOver();
      run.objective.checkStageAdvance();
    },
    onHello: (...hello) => run.catchUp.answer(...hello),
  });
  run.election = election;
  run.catchUp = new CatchUp({
    line,
    life,
    phase,
    stages: run.stages,
    election,
    remotes,
    monsters: () => run.monsters,
    onCaughtUp: () => run.objective.refreshSoon(),
  });
  const { advance } = options;
  const scriptStarted = () => run.script.started;
  run.firstSpawns = new FirstSpawns({ assets, advance, phase, election, stages: run.stages, scriptStarted });
  life.add(
    remotes.onChange(() => {
      for (const { name } of remotes.byActor.values()) keepWhole(name);
      election.playersChanged();
    }),
  );
}

/** The server has given the player an actor: at the entry, after a lost line, or for another character. */
export function takeActor({ line, remotes }: Run, actor: number): void {
  line.myActor = actor;
  remotes.myActor = actor;
}
