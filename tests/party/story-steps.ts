// Steps that the tests of scripted missions share.
import { Vector3 } from "three";
import type { Party, RigPage } from "./kit";

export type Spot = readonly [x: number, z: number];

export const living = (page: RigPage) =>
  [...(page.run.monsters?.byActor.values() ?? [])].filter(({ dead }) => !dead);

export async function skipScene(party: Party, scene: string): Promise<void> {
  const { pages } = party;
  await party.until(scene, () => pages.every(({ mission }) => mission.scene === scene && mission.interact));
  for (let i = 0; i < 10 && (i < 2 || pages.some(({ run }) => run.script.busy)); i += 1) {
    await party.pass(0.6);
    for (const page of pages) if (page.run.script.busy) page.press("Escape");
  }
  await party.pass(0.2);
}

export async function standAt(party: Party, page: RigPage, [x, z]: Spot): Promise<void> {
  page.run.controls.standAt(new Vector3(x, 53, -z));
  await party.pass(0.2);
}
