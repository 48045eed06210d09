// Follows the character's one quest as the server keeps it, and lets the quest's scripts see and advance it.
import { loadCode } from "../core/assets/code";
import { keepLoading } from "../core/assets/load-retry";
import { numberOr, numbersOr, ownValue } from "../core/read";
import type { Undo } from "../core/scope";
import { killCounts, type QuestItem } from "../game/rules/quests/quest-records";
import type { StaticData } from "../game/rules/static-data";
import { events, keys, ops } from "../net/codes";
import { payloadOf } from "../net/replies";
import type { QuestReply } from "../net/session/character-records";
import type { GameSession } from "../net/session/session";
import type { ScriptHostContext } from "./host/context";
import type { ScriptHost } from "./host/host";
import { loadQuestScript } from "./loading";

export interface QuestTrackerOptions {
  readonly session: Pick<GameSession, "on" | "quest" | "questUpdate">;
  readonly data: Pick<StaticData, "quests" | "questTalk">;
  notice(text: string): void;
  chat(text: string): void;
  /** After every change of id or state. */
  changed(): void;
}

export class QuestTracker {
  /** 0 for none, negative in a quest's second round. */
  id = 0;
  state = 0;
  /** How many quests are done, the highest of them, and those that the board offers. */
  total = 0;
  highest = 0;
  board: readonly number[] = [];
  /** Rewards that wait at the board. */
  owed: readonly QuestItem[] = [];
  readonly dispose: Undo;
  private readonly scripts = new Set<ScriptHost>();

  constructor(private readonly options: QuestTrackerOptions) {
    const { id, state, list } = keys.quest;
    this.dispose = options.session.on(events.account, (event) => {
      const payload = payloadOf(event);
      if (payload?.has(list)) this.takeList(numbersOr(payload.get(list)));
      if (payload?.has(id)) this.set(numberOr(payload.get(id)), numberOr(payload.get(state)), true);
    });
  }

  read(reply: QuestReply): this {
    // A bare refusal tells nothing of the quest.
    if (!reply.ok && reply.list.length === 0) return this;
    if (reply.list.length >= 3) this.takeList(reply.list);
    this.owed = reply.owed;
    this.highest = reply.highest;
    this.set(reply.id, reply.state);
    return this;
  }

  async refresh(): Promise<void> {
    this.read(await this.options.session.quest(ops.readQuest));
  }

  /** Reports a state that a script has reached. */
  async update(state: number): Promise<void> {
    const reply = await this.options.session.questUpdate(this.id, state).catch(() => null);
    if (reply) this.read(reply);
  }

  private takeList([, , total = 0, ...board]: readonly number[]): void {
    this.total = total;
    this.board = board;
  }

  private set(id: number, state: number, fromEvent = false): void {
    const { id: oldId, state: oldState } = this;
    this.id = id;
    this.state = state;
    for (const host of this.scripts) this.show(host);
    if (fromEvent && id !== 0 && id === oldId && state > oldState) this.killLine(oldState);
    if (id !== oldId || state !== oldState) this.options.changed();
  }

  private killLine(oldState: number): void {
    const { data, notice, chat } = this.options;
    const before = killCounts(data.questTalk, this.id, oldState);
    killCounts(data.questTalk, this.id, this.state).forEach(({ label, what, n, cap }, i) => {
      if (n === before[i]?.n) return;
      notice(`Quest Objective: ${label}: ${n}/${cap}`);
      chat(`${what} ${label.startsWith("Eliminate") ? "Eliminated" : ""}: ${n}/${cap}`.replace(" :", ":"));
    });
  }

  // Scripts ---------------------------------------------------------------------------------------------------

  /** The current quest's rows in a scene, by handler. */
  private talkRows(scene: string, only?: string) {
    return Object.entries(ownValue(this.options.data.questTalk.talk ?? {}, scene) ?? {})
      .flatMap(([handler, rows]) => (only === undefined || handler === only ? rows : []))
      .filter(([quest]) => quest !== 0 && quest === this.id);
  }

  /** What somebody has to say about the quest; null leaves him to his usual business. */
  scriptFor(scene: string, handler: string, npcNumber: number): [type: string, method: string] | null {
    const row = this.talkRows(scene, handler).find(
      ([, npcs]) => npcs.length === 0 || npcs.includes(npcNumber),
    );
    return row ? [row[2], row[3]] : null;
  }

  hasTalk(scene: string, handler: string): boolean {
    return this.talkRows(scene, handler).length > 0;
  }

  classesFor(scene: string): string[] {
    return [...new Set(this.talkRows(scene).map(([, , type]) => type))];
  }

  /** Gives a stage's script the quest's classes, before it begins. */
  async attach(host: ScriptHost, scene: string): Promise<void> {
    const stale = (): boolean => host.disposed;
    const modules = await Promise.all(
      this.classesFor(scene).map((cls) => keepLoading(() => loadQuestScript(cls), stale)),
    );
    if (host.disposed) return;
    for (const module of modules) if (module) host.classes.merge(module);
    this.register(host);
  }

  /**
   * Starts a talk in a town. Whoever gets the host steps it, and disposes it. False when there is no such talk; fails when
   * the code of talks doesn't come.
   */
  async talk(
    cls: string,
    method: string,
    context: Omit<ScriptHostContext, "cls" | "module">,
  ): Promise<ScriptHost | false> {
    const [module, { ScriptHost }] = await Promise.all([
      loadQuestScript(cls),
      loadCode(() => import("./host/host")),
    ]);
    if (!module) return false;
    const host = new ScriptHost({ ...context, cls, module });
    this.register(host);
    host.warnOfFailure(`${method} `, () => host.callCompiled(cls, method, null, [host.camera.go]));
    return host;
  }

  private register(host: ScriptHost): void {
    host.ctx.questUpdate = (state) => void this.update(state);
    this.show(host);
    this.scripts.add(host);
    host.life.add(() => this.scripts.delete(host));
  }

  private show({ statics }: ScriptHost): void {
    Object.assign(statics.of("PlayerData"), { QuestID: this.id, QuestState: this.state });
  }
}
