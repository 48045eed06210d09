// Every "refused while" of the local player: one bit for each hindrance, one mask for each asker.

// biome-ignore format: one hindrance a line
const hindrances = {
  held:         1 << 0,  // the mission waits for a reconnection
  finished:     1 << 1,
  dead:         1 << 2,
  down:         1 << 3,  // knocked down
  stageLoading: 1 << 4,
  scriptHolds:  1 << 5,  // the stage script has taken the controls
  scriptBusy:   1 << 6,  // the stage script is in another state than "running"
  sidelined:    1 << 7,  // in PvP without a team, or on the bench
  noAttack:     1 << 8,  // by a status
  noAct:        1 << 9,  // by a status
  motion:       1 << 10, // a skill motion plays
  casting:      1 << 11,
  icon:         1 << 12, // a script icon is channelled
  body:         1 << 13, // a transformation body is worn
  mounted:      1 << 14,
  charging:     1 << 15,
  handsOn:      1 << 16, // another player steers this one
  piloting:     1 << 17, // this one steers a monster
  mimicking:    1 << 18,
  normalOff:    1 << 19, // the three switches of the stage script
  chargeOff:    1 << 20,
  skillOff:     1 << 21,
} as const;

export type Hindrance = keyof typeof hindrances;

export const maskOf = (...names: Hindrance[]): number =>
  names.reduce((mask, name) => mask | hindrances[name], 0);

const unfree = maskOf("dead", "stageLoading", "down", "scriptHolds", "sidelined");

/** What bars each asker. */
// biome-ignore format: one asker a line
export const barred = {
  normalAttack: unfree | maskOf("held", "normalOff", "noAttack"),
  /** Lacks "down" and "noAct", which one skill is exempt from. After the end it would only cost Gil or things. */
  skill:        maskOf("finished", "body", "held", "handsOn", "mimicking", "skillOff", "dead", "stageLoading", "scriptHolds", "sidelined", "charging", "casting"),
  charge:       unfree | maskOf("body", "noAttack"),
  mountAction:  unfree | maskOf("noAttack"),
  bodySkill:    maskOf("dead", "stageLoading", "finished", "down", "scriptHolds"),
  /** The player is in the middle of something. */
  idle:         maskOf("motion", "casting", "icon", "charging", "down"),
  /** A blow that was begun does not land. */
  blow:         maskOf("dead", "down"),
  /** What a cast needs to go on. */
  alive:        maskOf("finished", "dead", "down"),
} as const;

export class Gates {
  /** By the number of the bit. A hindrance that nobody answers for never holds. */
  private readonly tests: ((() => boolean) | undefined)[] = [];

  /** The owner of a state says how to read it. Where several answer for one hindrance, each of them can raise it. */
  answer(tests: Partial<Record<Hindrance, () => boolean>>): void {
    for (const [name, test] of Object.entries(tests)) {
      const bit = 31 - Math.clz32(hindrances[name as Hindrance]);
      const earlier = this.tests[bit];
      this.tests[bit] = earlier ? () => earlier() || test() : test;
    }
  }

  is(hindrance: Hindrance): boolean {
    return this.any(hindrances[hindrance]);
  }

  /** Whether one of the mask's hindrances holds now. */
  any(mask: number): boolean {
    for (let rest = mask; rest !== 0; rest &= rest - 1)
      if (this.tests[31 - Math.clz32(rest & -rest)]?.()) return true;
    return false;
  }
}
