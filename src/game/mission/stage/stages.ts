// The stages of a run, one after the other. Every client obeys the relay that names the next, its sender too.
import { stageEvent } from "../../../combat/relay/stage";
import { retryLoad } from "../../../core/assets/load-retry";
import type { Undo } from "../../../core/scope";
import { translate } from "../../../core/text";
import { messageOf } from "../../../net/error-text";
import type { Lifetime } from "../../../world/engine/lifetime";
import { monsterCodes } from "../party/catch-up";
import type { Line } from "../party/line";
import type { PhaseView, Stage, StagesView } from "../views";

/** Seconds until a stage that didn't load is tried again. */
const retryAfter = 10;

/** A stage whose files have come. */
export interface LoadedStage {
  lay(life: Lifetime): Stage;
  /** When nobody wants it any more. */
  discard(): void;
}

export interface StagesOptions {
  readonly count: number;
  readonly line: Pick<Line, "on" | "send" | "hold" | "holds">;
  readonly life: Lifetime;
  readonly phase: Pick<PhaseView, "setUpDone" | "ended" | "hasLeft">;
  readonly chat: { system(text: string): void };
  load(index: number): Promise<LoadedStage>;
  /** A later stage stands: everything that lives on a stage is to be built for it. */
  onChange(stage: Stage): void;
}

export class Stages implements StagesView {
  readonly count: number;
  loading = false;
  /** How often the party has been heard to move on. */
  moves = 0;

  private stage: Stage | null = null;
  /** Where the party is, as last heard, and whether this client has yet to begin to follow. */
  private wanted = { index: 0, back: false, open: false };
  private stopRetry: Undo | null = null;

  constructor(private readonly options: StagesOptions) {
    this.count = options.count;
  }

  get current(): Stage {
    if (!this.stage) throw new Error("No stage has loaded yet");
    return this.stage;
  }

  /** Loads the stage that the run begins with, and from then on hears where the party goes. */
  async begin(index: number): Promise<void> {
    const { line, life } = this.options;
    this.wanted.index = index;
    await this.load(index);
    line.hold(monsterCodes);
    line.on(stageEvent, ({ index, back }) => this.go(index, back), life);
  }

  /** Ends the stage before the rest of the run, which it leans on. */
  close(): void {
    this.stage?.life.dispose();
  }

  announce(index: number, back: boolean): void {
    this.options.line.send(stageEvent, { index, back });
  }

  /** A change to an earlier stage, or to the same one again, counts only with `back`. */
  go(index: number, back = false): void {
    if (!this.isStage(index) || (!back && index <= this.wanted.index)) return;
    this.options.line.hold(monsterCodes);
    this.want(index, back);
  }

  /** The server says which stage the party is on. What has been kept of the monsters belongs to that one. */
  hearOfStage(index: number, mayGoBack = false): void {
    const { wanted } = this;
    if (!this.isStage(index) || index === wanted.index || (index < wanted.index && !mayGoBack)) return;
    if (!this.options.line.holds) this.options.line.hold(monsterCodes);
    this.want(index, index < wanted.index);
  }

  /** The party may have moved on during the set-up. */
  catchUp(): void {
    void this.follow();
  }

  get behind(): boolean {
    return this.loading || this.wanted.open;
  }

  private isStage(index: number): boolean {
    return Number.isInteger(index) && index >= 0 && index < this.count;
  }

  private want(index: number, back: boolean): void {
    // Nothing lives on the first stage before the set-up is done, so it needn't be loaded again.
    const open = this.options.phase.setUpDone || index !== this.current.index;
    this.wanted = { index, back, open };
    this.moves += 1;
    void this.follow();
  }

  private async follow(): Promise<void> {
    const { phase, chat, life } = this.options;
    const { wanted } = this;
    if (!wanted.open || this.loading || !phase.setUpDone || phase.hasLeft) return;
    const n = wanted.index + 1;
    this.stopRetry?.();
    this.loading = true;
    wanted.open = false;
    if (!wanted.back) chat.system(translate("ไปด่านที่ {n} / {total}", { n, total: this.count }));
    try {
      await this.load(wanted.index);
    } catch (error) {
      this.loading = false;
      if (phase.hasLeft) return;
      console.error("[stage]", error);
      const err = messageOf(error);
      chat.system(translate("โหลดด่านที่ {n} ไม่สำเร็จ ({err}) จะลองใหม่ในอีก 10 วินาที", { n, err }));
      wanted.open = true;
      this.stopRetry = life.later(retryAfter, () => {
        if (!phase.ended) void this.follow();
      });
      return;
    }
    this.loading = false;
    if (phase.hasLeft) return;
    this.options.onChange(this.current);
    await this.follow();
  }

  /** The stage before stays until the files of this one have come. */
  private async load(index: number): Promise<void> {
    const { life } = this.options;
    const loaded = await retryLoad(() => this.options.load(index), { stale: () => life.disposed });
    if (life.disposed) {
      loaded.discard();
      throw new Error("left");
    }
    this.close();
    this.stage = loaded.lay(life.child());
  }
}
