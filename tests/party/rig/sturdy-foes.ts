// The first missions are tuned for heroes of level 1. Tests of the rules need foes that outlast a strong hero's blow.

type Balance = Record<string, { monsters: Record<string, object> }>;

/** The table without what it says of the field's monsters, who then have their models' own stats. */
export function withSturdyFoes(table: Balance): Balance {
  for (const { monsters } of Object.values(table))
    for (const name of ["Pebblit", "Thornling"]) delete monsters[name];
  return table;
}
