// For tests in the Action Yard: heroes chosen by name, and skills cast by the name of their motion.
import { type Party, type RigPage, startParty } from "./kit";

/** Each is an account and its hero. The first is the master. */
export async function enterAs(
  heroes: readonly string[],
  code = 104,
  ...commands: string[]
): Promise<[Party, ...RigPage[]]> {
  const party = await startParty();
  const pages = heroes.map((hero) => party.open(hero.split(" ")[0]));
  await party.until("the characters", () => pages.every((page) => page.shows("chars")));
  for (const [i, page] of pages.entries()) {
    page.click(".slot", heroes[i].split(" ")[1]);
    page.click("#play");
  }
  await party.until("the town", () => pages.every((page) => page.shows("hud")));
  for (const command of commands) party.server.command(command);
  await party.enterMission(code, pages);
  await skipTalk(party);
  return [party, ...pages];
}

export async function skipTalk(party: Party): Promise<void> {
  await party.pass(1);
  for (const { run } of party.pages) run.cutSkip.press();
  await party.until("the controls", () => party.pages.every(({ run }) => !run.gates.is("scriptBusy")), 90);
  await party.pass(1);
}

export function standAt(page: RigPage, x: number, z: number): void {
  const { controls, player } = page.run;
  controls.standAt(player.pos.clone().set(x, player.pos.y, z));
  controls.sendMove();
}

/** The highest level of the skill, whether he has learnt it or not. */
export function cast({ run }: RigPage, anim: string): void {
  const ids = Object.entries(run.form.skills).flatMap(([id, skill]) =>
    skill.anim === anim ? Number(id) : [],
  );
  const id = Math.max(...ids);
  run.book.lending.add(id);
  run.purse.addMana(run.form.skills[id].mana ?? 0);
  run.cooldowns.reset();
  run.vitals.put({ mp: run.me.maxMp, sp: run.me.maxSp });
  if (!run.skills.use(null, id)) throw new Error(`${anim} was refused`);
}

/** Collects the game messages that a page shows from now on. */
export function hearMessages({ hook }: RigPage): string[] {
  const said: string[] = [];
  hook.hud.gameMessage = (text) => void said.push(text);
  return said;
}

export function mateOf({ run }: RigPage, other: RigPage) {
  const mate = run.mates.byActor.get(other.run.line.myActor);
  if (!mate) throw new Error(`${other.id} is not seen`);
  return mate;
}
