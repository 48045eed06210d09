// Goes through every order in which things can happen in a small party, shortest first. From each state on, all then
// comes to rest, and nothing may be wrong there.
import { type Budget, firstNumber, newWorld, type World } from "./small-party";
import { byThemselves, fault, mishaps, type Step } from "./steps";

const read = (state: string): World => JSON.parse(state) as World;

/** Two states are the same when their numbers are in the same order. */
function textOf(w: World): string {
  const text = JSON.stringify({ ...w, lastNumber: 0 });
  const used = [...new Set(text.match(/\b1\d{3}\b/g))].sort();
  return text
    .replace(/\b1\d{3}\b/g, (nr) => String(firstNumber + used.indexOf(nr)))
    .replace('"lastNumber":0', `"lastNumber":${firstNumber + used.length}`);
}

/** Lets all happen that happens by itself. Null when it comes by a state that is known to end well. */
function rest(state: string, good: ReadonlySet<string> = new Set()): World | null {
  const w = read(state);
  for (let i = 1; i < 400; i++) {
    const [step] = byThemselves(w, true);
    if (!step) break;
    step.run();
    if (i % 8 === 0 && good.has(textOf(w))) return null;
  }
  return w;
}

const stepsOf = (w: World): Step[] => [...byThemselves(w, false), ...mishaps(w)];

export interface Finding {
  readonly fault: string;
  /** How it comes to that, before all comes to rest. */
  readonly steps: readonly string[];
}

/** The shortest way to each kind of fault. `whole` is false when it has given up after so many states. */
export function search(start: World, most = 60_000) {
  const first = textOf(start);
  const from = new Map<string, readonly [state: string, step: string]>([[first, ["", ""]]]);
  const good = new Set<string>();
  const findings = new Map<string, Finding>();

  function wayTo(state: string): string[] {
    const [before = "", step = ""] = from.get(state) ?? [];
    return before === "" ? [] : [...wayTo(before), step];
  }

  let row = [first];
  while (row.length > 0 && from.size < most) {
    const nextRow: string[] = [];
    for (const state of row) {
      const end = rest(state, good);
      const wrong = end && fault(end);
      if (wrong) {
        if (!findings.has(wrong)) findings.set(wrong, { fault: wrong, steps: wayTo(state) });
        continue;
      }
      good.add(state);
      const count = stepsOf(read(state)).length;
      for (let i = 0; i < count; i++) {
        const w = read(state);
        const step = stepsOf(w)[i];
        if (!step) continue;
        step.run();
        const text = textOf(w);
        if (from.has(text)) continue;
        from.set(text, [state, step.name]);
        nextRow.push(text);
      }
    }
    row = nextRow;
  }
  return { findings: [...findings.values()], states: from.size, whole: row.length === 0 };
}

/** All players are in, and the first stage has its monsters. */
export function playing(players: number, left: Partial<Budget>): World {
  const w = rest(textOf(newWorld(players, {}))) as World;
  w.left = newWorld(0, left).left;
  return w;
}

/** Does some steps first: each is the next of those that can happen whose name has the text. */
export function after(steps: readonly string[], w: World): World {
  for (const text of steps) {
    const step = stepsOf(w).find(({ name }) => name.includes(text));
    if (!step) throw new Error(`"${text}" can't happen now`);
    step.run();
  }
  return w;
}
