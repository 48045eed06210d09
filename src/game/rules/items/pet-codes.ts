// What a pet's item code tells: its kind and its level.

/** These codes end in a number that is no level. */
const isWholeCode = (code: string): boolean => code.startsWith("p_all");

/** The code without its level, as the tables of pets have it. */
export function petKind(code: string | null | undefined): string | null {
  if (!code) return null;
  return isWholeCode(code) ? code : code.replace(/\d+$/, "");
}

export function petCodeLevel(code: string | null | undefined): number {
  return !code || isWholeCode(code) ? 1 : Number(code.at(-1)) || 1;
}
