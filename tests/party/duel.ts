// Two players of different teams in an arena, where nothing else strikes: the first faces the second from two metres.
import { type Party, type RigPage, startParty } from "./kit";

export async function duel(ids = ["try1", "mate"], code = 108): Promise<[Party, RigPage, RigPage]> {
  const party = await startParty();
  const [first, second] = await party.enterTown(ids);
  if (!first || !second) throw new Error("two pages are needed");
  await party.enterMission(code);
  await party.until("the controls", () => party.pages.every(({ run }) => !run.gates.is("scriptBusy")));
  const { player, controls } = first.run;
  controls.standAt(second.run.player.pos.clone().setX(second.run.player.pos.x - 2));
  player.turnTo(Math.PI / 2);
  controls.sendMove();
  await party.pass(1.5);
  return [party, first, second];
}
