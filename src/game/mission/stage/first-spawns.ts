// Has the master ask the server for the monsters that a stage begins with: once, whoever is the master by then.
import type { MonsterWorld } from "../../../combat/monsters/types";
import { loadMissionScript } from "../../../script/loading";
import type { ElectionView, PhaseView, Stage, StagesView } from "../views";

/** Seconds. In advance mode the script may change the monsters, but one that hangs doesn't keep them away. */
const scriptWait = 8;

export interface FirstSpawnOptions {
  readonly assets: string;
  readonly advance: boolean;
  readonly phase: Pick<PhaseView, "resuming">;
  readonly election: ElectionView;
  readonly stages: Pick<StagesView, "behind">;
  scriptStarted(): Promise<void>;
}

type Director = Pick<MonsterWorld, "hasSpawned" | "spawnAll">;

export class FirstSpawns {
  /** The stage whose monsters this client hasn't asked for. */
  private waiting: { readonly stage: Stage; readonly director: Director } | null = null;
  /** Another master may have asked already. */
  private tookOver = false;

  constructor(private readonly options: FirstSpawnOptions) {}

  open(stage: Stage, director: Director): void {
    this.waiting = this.options.phase.resuming ? null : { stage, director };
    void this.ask();
    this.tookOver = false;
  }

  takeOver(): void {
    this.tookOver = true;
    void this.ask();
  }

  private async ask(): Promise<void> {
    const { assets, advance, election, stages } = this.options;
    const { waiting } = this;
    if (!waiting || !election.master || stages.behind) return;
    const { stage, director } = waiting;
    this.waiting = null;
    if (this.tookOver && director.hasSpawned) return;
    const module = await loadMissionScript(assets, stage.scene).catch(() => null);
    if (advance)
      await Promise.race([
        this.options.scriptStarted(),
        new Promise<void>((go) => stage.life.later(scriptWait, go)),
      ]);
    if (stage.life.disposed || stages.behind) return;
    if (!election.master) {
      this.waiting = waiting;
      return;
    }
    const fallback = !module || (!module.spawns && "SetupActors" in (module.types[module.name ?? ""] ?? {}));
    await director.spawnAll({ fallback });
  }
}
