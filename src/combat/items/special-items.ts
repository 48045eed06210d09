// Items that act in the world instead of on their user, and the numbers by which clients tell each other of them.

// biome-ignore format: a family a line
const families: readonly (readonly [family: string, firstId: number, count: number])[] = [
  ["f_fwk",  81, 7],
  ["f_bmb",  91, 6],
  ["f_wfg", 101, 4],
  ["f_ebs", 111, 2],
  ["f_skl", 121, 2],
  ["f_wtb", 131, 1],
  ["f_ppl", 141, 1],
  ["f_wdv", 151, 1],
  ["f_ahb", 201, 1],
  ["f_amb", 202, 1],
  ["f_asb", 203, 1],
  ["f_akb", 204, 1],
];

export const specialItemEffectIds: ReadonlyMap<string, number> = new Map(
  families.flatMap(([family, firstId, count]) =>
    Array.from({ length: count }, (_, i) => [`${family}${i + 1}`, firstId + i] as const),
  ),
);

export const isCameraFilter = (code: string): boolean => /^f_cam[1-4]$/.test(code);
