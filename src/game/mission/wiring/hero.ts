// Puts the local player together: first his state, which statuses and skill code lean on, then what he does.
import { clearDamageNumbers, preloadDamagePictures } from "../../../combat/view/damage-numbers";
import { raceCode } from "../../rules/characters/races";
import { tryAutoCounter } from "../fight/counter";
import { HeroHits } from "../fight/hits";
import { HeroIntake } from "../fight/intake";
import { HeroAttack } from "../fight/normal-attack";
import { hearPlayerHits } from "../fight/player-hits";
import { HeroProcs } from "../fight/procs";
import { RaceHookCalls } from "../fight/race-hooks";
import { trinketGuard } from "../fight/trinkets";
import { Gates } from "../gates";
import { HeroAction } from "../hero/action";
import { HeroControls } from "../hero/controls";
import { HeroFall } from "../hero/fall";
import { HeroForm } from "../hero/form";
import { hearAttackInput } from "../hero/input";
import { regeneration } from "../hero/regeneration";
import { relooker } from "../hero/relook";
import { HeroRespawn } from "../hero/respawn";
import { HeroVitals } from "../hero/vitals";
import { ActionReplay } from "../party/replay";
import { vitalsSync } from "../party/vitals-sync";
import type { Run } from "../run";
import { SkillBook } from "../skills/book";
import { SkillChannel } from "../skills/channel";
import { HeroCooldowns } from "../skills/cooldowns";
import { SkillMarks } from "../skills/marks";
import { HeroSkills } from "../skills/use";

export function wireHero(run: Run): void {
  const { life, phase, sides, stages, player, ride } = run;
  run.gates = new Gates();
  run.form = new HeroForm(run);
  run.hooks = new RaceHookCalls({ form: run.form, gates: run.gates, hero: () => run.api });
  run.book = new SkillBook(run);
  life.add(() => run.book.lending.restore());
  run.cooldowns = new HeroCooldowns(run);
  run.action = new HeroAction(run);
  run.marks = new SkillMarks(run);
  run.controls = new HeroControls(run);
  run.fall = new HeroFall(run);
  run.respawn = new HeroRespawn(run);
  run.me = run.vitals = new HeroVitals(run);
  run.channel = new SkillChannel(run);
  run.hits = new HeroHits(run);
  run.intake = new HeroIntake(run, {
    trinketGuard: (damage, attacker) => trinketGuard(run, damage, attacker),
    tryAutoCounter: (damage, attacker) => tryAutoCounter(run, damage, attacker),
  });
  run.procs = new HeroProcs(run);
  run.attack = new HeroAttack(run);
  run.skills = new HeroSkills(run);
  run.relook = relooker(run);
  run.regenerate = regeneration(run);
  run.tellVitals = vitalsSync(run);
  run.gates.answer({
    held: () => phase.held,
    finished: () => phase.ended,
    stageLoading: () => stages.loading,
    sidelined: () => sides.pvp && (sides.myTeam < 0 || run.script.benched),
    dead: () => run.fall.dead,
    down: () => run.fall.down,
    motion: () => player.motion.active,
    casting: () => run.channel.state !== null,
    icon: () => run.channel.icon,
    body: () => run.form.body !== null,
    mounted: () => ride.spec !== null,
  });
  life.add(clearDamageNumbers);
  preloadLooks(run);
}

/** A first blow whose files were still to be fetched would show its effects late. */
function preloadLooks({ life, effects, form, remotes }: Run): void {
  const loadMates = (): void => {
    for (const { race } of remotes.byActor.values()) void effects.load(raceCode(race));
  };
  preloadDamagePictures();
  void effects.load(form.race);
  loadMates();
  life.add(remotes.onChange(loadMates));
}

/** Once everything stands that a blow or a replay may touch. */
export function startHero(run: Run): void {
  run.cooldowns.startMission();
  hearAttackInput(run);
  hearPlayerHits(run);
  new ActionReplay(run);
}

/** Gear or skills have changed. */
export function restat({ vitals, controls }: Run): void {
  vitals.restat();
  controls.weigh();
}

/** Four times a second: what statuses, the bag and cooldowns change without a word. */
export function refreshHero({ vitals, controls, options }: Run): void {
  vitals.fitMaxHp();
  vitals.push();
  controls.weigh();
  options.onSlots();
}
