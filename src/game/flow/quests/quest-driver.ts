// What auto-quest does next: walks to a step in a town; talks, or lets the auto battle hunt, in a mission.
import { pageClock } from "../../../core/clock";
import { Settings } from "../../../core/settings";
import { translate } from "../../../core/text";
import type { Interactable } from "../../../script/interaction";
import type { MissionHandle } from "../../mission/handle";
import type { QuestGuide } from "../../rules/quests/quest-guide";
import type { Client, TownRecord } from "../client";
import { useGoal } from "../walk/mission-goals";
import type { Walks } from "../walk/walks";

/** Milliseconds. The server's word on what a talk has changed may still be on its way. */
const restAfterTalk = 2500;
/** A mission may end without the wanted kill or drop. */
const missionTries = 3;

export class QuestDriver {
  /** By label, the walks that were started since the quest last moved on. */
  private readonly stepTries = new Map<string, number>();
  private usedTalkTargets = new Set<Interactable>();
  private lastTalkTarget: Interactable | null = null;
  private progressKey = "";
  /** The game whose auto battle has been switched on; the player may switch it off again. */
  private autoHuntRun: number | null = null;

  constructor(
    private readonly client: Client,
    private readonly walks: Walks,
    private readonly status: (text: string) => void,
  ) {}

  startOver(): void {
    this.stepTries.clear();
    this.usedTalkTargets.clear();
    this.autoHuntRun = null;
  }

  drive(guide: QuestGuide | null): void {
    const { state, flow } = this.client;
    this.noteProgress(guide);
    if (!flow.autoQuest.running || !guide) return;
    if (state.town) this.takeNextStep(state.town, guide);
    else if (state.mission && !this.walkToQuestTalk(state.mission, guide))
      this.startMissionAutoHunt(state.mission, guide);
  }

  private noteProgress(guide: QuestGuide | null): void {
    const { game, flow } = this.client;
    const key = [game.quest?.id, game.quest?.state, guide?.items.map(({ have }) => have)].join(":");
    if (key === this.progressKey) return;
    this.progressKey = key;
    this.stepTries.clear();
    // It is his talk that has moved the quest on.
    this.usedTalkTargets = new Set(this.lastTalkTarget ? [this.lastTalkTarget] : []);
    if (flow.autoQuest.on) this.walks.town.stop();
  }

  private takeNextStep({ talk }: TownRecord, { steps }: QuestGuide): void {
    const { walks, stepTries } = this;
    if (walks.town.active || walks.isTalking || pageClock.now() - talk.quest.lastTalkEnd < restAfterTalk)
      return;
    const tries = (label: string): number => stepTries.get(label) ?? 0;
    const step = steps.find(({ kind, label }) => tries(label) < (kind === "mission" ? missionTries : 1));
    if (!step) {
      this.client.flow.autoQuest.pause(translate("ออโต้เควส: ขั้นนี้ไม่คืบหน้า ลองทำเองแล้วกด ทำต่อ"));
      return;
    }
    stepTries.set(step.label, tries(step.label) + 1);
    walks.walkToStep(step, true);
  }

  /** False when there is nobody left to talk to. */
  private walkToQuestTalk(run: MissionHandle, { done }: QuestGuide): boolean {
    const { interact, scene, player } = run;
    if (this.walks.scene.active) return true;
    // Who has spoken up by himself would only say his last line again.
    if (!interact || !scene || done) return false;
    const away = (item: Interactable): number => interact.where(item).distanceTo(player.pos);
    const [item] = interact.items
      .filter((one) => (one.kind === "npc" || one.kind === "icon") && !this.usedTalkTargets.has(one))
      .filter((one) => interact.usable(one) && this.client.game.quest?.hasTalk(scene, one.command))
      .sort((a, b) => away(a) - away(b));
    if (!item) return false;
    this.usedTalkTargets.add(item);
    this.lastTalkTarget = item;
    this.autoHuntRun = null;
    const goal = useGoal(run, interact, item);
    const lost = translate("{name} หายไปแล้ว", { name: goal.label });
    this.walks.scene.go({ ...goal, key: `quest:${goal.label}`, lost });
    return true;
  }

  private startMissionAutoHunt({ gameId, auto, held }: MissionHandle, { steps }: QuestGuide): void {
    if (gameId === this.autoHuntRun || !auto || held) return;
    this.autoHuntRun = gameId;
    if (steps.some(({ item }) => item) && !Settings.autoLoot) {
      this.client.flow.autoQuest.pause(translate('เปิด "เก็บของ" ในหน้าตั้งค่าออโต้ก่อน (เมนูระบบ > Auto)'));
      return;
    }
    auto.set(true);
    const hunts = steps.some(({ hunt }) => hunt);
    this.status(translate(hunts ? "ออโต้เริ่มล่าเป้าหมายเควสในภารกิจนี้" : "ออโต้เริ่มล่าและเก็บของเควสในภารกิจนี้"));
  }
}
