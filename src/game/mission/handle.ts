// What the client flow holds of a running mission. Each getter reads the state as it is then.
import type { Mate, Target } from "../../combat/bodies";
import type { Run } from "./run";
import { selectAt } from "./wiring/target";

export type MissionHandle = ReturnType<typeof makeHandle>;

export function makeHandle(run: Run) {
  const { options, life, phase, sides, stages, objective } = run;
  const { session, gameId, code } = options;
  return {
    /** Every module, for the console and for tests. */
    modules: run as Readonly<Run>,

    // The game
    gameId,
    code,
    pvp: sides.pvp,
    get master() {
      return run.election.master;
    },
    get kills() {
      return objective.kills;
    },
    get goal() {
      return objective.goal;
    },
    get ended() {
      return phase.ended;
    },

    // The stage
    get stage() {
      return stages.current.index;
    },
    get scene() {
      return stages.current.scene || null;
    },
    get map() {
      return stages.current.map;
    },
    get nav() {
      return stages.current.nav;
    },
    get monsters() {
      return run.monsters;
    },
    effects: run.effects,
    goStage: (index: number, back = false) => stages.go(index, back),

    // The party
    remotes: run.remotes,
    isAlly: (mate: Mate) => sides.isAlly(mate),
    onRadar: (mate: Mate) => run.mates.onRadar(mate),

    // The hero
    player: run.player,
    pet: run.pet,
    ride: run.ride,
    get target() {
      return run.target.current;
    },
    setTarget: (target: Target) => run.target.setTarget(target),
    selectAt: (x: number, y: number, reach?: { near?: number }) => selectAt(run, x, y, reach),

    // A lost line, and the end
    get held() {
      return phase.held;
    },
    canResume: () => !phase.ended && !sides.pvp && gameId > 0,
    /** With `keepRoom` the server keeps the player's place in the game. */
    async leave({ keepRoom = false } = {}): Promise<void> {
      if (phase.hasLeft) return;
      life.dispose();
      if (!keepRoom) await session.leaveGame().catch(() => {});
    },
  };
}
