// Copies what JSON can hold of a value, so that it is safe to store.

const deepest = 6;
const longestList = 400;

/** Functions, instances of classes and whatever is too deep or too long are absent; in a list they become null. */
export function plainClone(value: unknown, depth = 0): unknown {
  if (typeof value === "number") return Number.isNaN(value) ? null : value;
  if (value === undefined || value === null || typeof value === "string" || typeof value === "boolean")
    return value;
  if (depth > deepest || typeof value !== "object") return undefined;
  if (Array.isArray(value))
    return value.length > longestList
      ? undefined
      : Array.from(value, (item) => plainClone(item, depth + 1) ?? null);
  const prototype: unknown = Object.getPrototypeOf(value);
  if (prototype !== null && Object.getPrototypeOf(prototype) !== null) return undefined;
  const entries = Object.entries(value).map(([key, item]) => [key, plainClone(item, depth + 1)] as const);
  return Object.fromEntries(entries.filter(([, item]) => item !== undefined));
}
