// Other players' charged moves: the same bodies as the player's own, in a context that only shows.
import { soundDirector } from "../../world/sound/sound-director";
import type { Body, Mate } from "../bodies";
import { type ChargeCommand, readChargeText, readMoveStart } from "../relay/charge";
import { replayBall } from "./ball";
import { ChargeMoveContext } from "./context";
import { endMoveRun, finishMoveRun, type MoveRun, moveTimeline, startMoveRun, stepMoveRun } from "./runner";
import { spawnChargeEffect } from "./shown";
import { moveOf } from "./table";
import type { ChargeHost, PeerAction } from "./types";

type MoveCommand = Extract<ChargeCommand, { kind: "move" }>;

export class ChargeReplay {
  private readonly runs = new Map<Mate, MoveRun>();

  constructor(private readonly host: ChargeHost) {
    host.life.add(() => this.runs.forEach(endMoveRun));
  }

  /** False when the action is no charge's. */
  hear(peer: PeerAction): boolean {
    const command = readChargeText(peer.action);
    if (!command) return false;
    const { host } = this;
    const { mate, race, who, points } = peer;
    switch (command.kind) {
      case "hit":
        void host.effects.hit(race, command.fx, who, points);
        break;
      case "fx":
        if (points[0]) void spawnChargeEffect(host, race, command.fx, points[0], null, who);
        break;
      case "ball":
        replayBall(host.arena, peer);
        break;
      case "stop":
        this.stop(mate);
        break;
      case "move":
        this.start(command, peer);
    }
    return true;
  }

  step(dt: number): void {
    if (this.runs.size === 0) return;
    for (const [mate, run] of this.runs) {
      const present = this.host.arena.mates.get(mate.actor) === mate;
      if (present && mate.motion?.run === run.motion) stepMoveRun(run, dt);
      else {
        if (present && mate.motion?.finished === run.motion) finishMoveRun(run);
        this.forget(mate);
      }
    }
  }

  private forget(mate: Mate): void {
    endMoveRun(this.runs.get(mate));
    this.runs.delete(mate);
  }

  private stop(mate: Mate): void {
    const run = this.runs.get(mate);
    this.forget(mate);
    if (!run || mate.motion?.run !== run.motion) return;
    mate.motion.stop();
    if (!mate.ko) mate.avatar?.play(mate.moving ? "run" : "root");
  }

  private start(command: MoveCommand, peer: PeerAction): void {
    const { mate, race, clip, points } = peer;
    const move = moveOf(race, command.name);
    if (!move) {
      this.stop(mate);
      return;
    }
    this.forget(mate);
    const told = readMoveStart(clip, move.mostArg);
    const c = new ChargeMoveContext(this.host, { peer, told }, command.name, told.arg);
    c.t = this.targetOf(command);
    if (points[0]) c.turnTo(points[0]);
    this.runs.set(mate, startMoveRun(move, c, peer.perform(moveTimeline(move, c))));
    soundDirector.hero(race, command.name, { obj: mate.avatar?.root });
  }

  private targetOf({ monster, actor }: MoveCommand): Body | null {
    const { arena, player } = this.host;
    if (monster !== null) return arena.monsters.get(monster) ?? null;
    if (actor === this.host.myActor()) return { self: true, uid: 0, pos: player.pos };
    return actor === null ? null : (arena.mates.get(actor) ?? null);
  }
}
