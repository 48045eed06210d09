// What there is to walk to in a mission, as goals of the scene walker.
import type { Vector3 } from "three";
import type { MonsterRecord } from "../../../combat/bodies";
import { flatDist } from "../../../combat/space/shapes";
import { translate } from "../../../core/text";
import type { Interactable, MissionInteraction } from "../../../script/interaction";
import type { MissionHandle } from "../../mission/handle";
import { interactPrompt } from "../../rules/npcs/npc-names";
import type { QuestStep } from "../../rules/quests/quest-guide";
import type { SceneWalkGoal } from "./scene-walker";

export const isHunted = ({ name }: MonsterRecord, prefixes: readonly string[]): boolean =>
  prefixes.some((prefix) => name.startsWith(prefix));

/** Nearest first. */
export function questHuntTargets(
  { monsters, player }: MissionHandle,
  { hunt = [] }: QuestStep,
): MonsterRecord[] {
  return [...(monsters?.byActor.values() ?? [])]
    .filter((one) => !(one.dead || one.ally || one.extern || one.hidden) && isHunted(one, hunt))
    .sort((a, b) => flatDist(a.pos, player.pos) - flatDist(b.pos, player.pos));
}

export function missionInteractable({ interact, code }: MissionHandle, step: QuestStep): Interactable | null {
  if (!interact || !step.handler || step.mission !== code) return null;
  return interact.items.find((item) => item.command === step.handler && interact.offered(item)) ?? null;
}

/** Follows the first until it falls, then whichever is nearest. */
export function huntGoal(run: MissionHandle, step: QuestStep, first: MonsterRecord): SceneWalkGoal {
  const name = step.huntName || first.name;
  let prey: MonsterRecord | undefined = first;
  return {
    key: step.label,
    label: translate("ไปหา {name}", { name }),
    near: 2.6,
    lost: translate("ไม่พบ {name} แถวนี้แล้ว", { name }),
    at() {
      if (!prey || prey.dead || run.monsters?.byActor.get(prey.nr) !== prey)
        [prey] = questHuntTargets(run, step);
      return prey?.pos ?? null;
    },
    onArrive() {
      if (!prey) return null;
      run.setTarget(prey);
      run.player.face(prey.pos);
      return null;
    },
  };
}

/** A point of the present stage. On the next one it means nothing, so the walk ends there without a word. */
export function pointGoal(run: MissionHandle, label: string, point: Vector3, near?: number): SceneWalkGoal {
  const { map } = run;
  return { label, near, lost: "", at: () => (run.map === map ? point : null) };
}

/** Walks up to something and uses it. It is gone with its stage. */
export function useGoal(
  run: MissionHandle,
  interact: MissionInteraction,
  item: Interactable,
  notYet = translate("{name}: ยังทำไม่ได้ตอนนี้", { name: interactPrompt(item) }),
): SceneWalkGoal {
  return {
    label: interactPrompt(item),
    near: Math.max(1, item.range - 0.6),
    at: () => (run.interact === interact && interact.shown(item) ? interact.where(item) : null),
    onArrive() {
      if (!interact.usable(item)) return notYet;
      interact.use(item);
      return null;
    },
  };
}
