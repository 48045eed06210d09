// For tests of players who wear another body.
import type { Party, RigPage } from "./kit";

/** The code of the body in which the page's first mate is shown. */
export const shownAs = ({ run }: RigPage): unknown => Object(run.mates.all[0]?.avatar).body ?? null;

export async function hold(party: Party, page: RigPage, code: string, seconds: number): Promise<void> {
  page.key("keydown", code);
  await party.pass(seconds);
  page.key("keyup", code);
}
