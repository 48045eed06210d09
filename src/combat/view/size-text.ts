// Works out the small sums by which the looks of statuses follow a body's size. A text is never run as code.
import { clamp } from "../../core/numbers";

export interface SizeVariables {
  readonly radius: number;
  readonly height: number;
  readonly lv: number;
}

type Term = (variables: SizeVariables) => number;

/** Throws on a text that is no sum. */
function parse(text: string): Term {
  const tokens = text.match(/\d+(?:\.\d+)?|[a-z]+|\S/gi) ?? [];
  let at = 0;

  function takes(token: string): boolean {
    if (tokens[at] !== token) return false;
    at += 1;
    return true;
  }

  function sumBefore(closing: string): Term {
    const term = sum();
    if (!takes(closing)) throw new SyntaxError(text);
    return term;
  }

  function factor(): Term {
    const token = tokens[at++] ?? "";
    if (/^\d/.test(token)) return () => Number(token);
    if (token === "radius" || token === "height" || token === "lv") return (variables) => variables[token];
    if (token === "(") return sumBefore(")");
    if (token === "-") {
      const term = factor();
      return (variables) => -term(variables);
    }
    if (token !== "clamp" || !takes("(")) throw new SyntaxError(text);
    const [value, low, high] = [sumBefore(","), sumBefore(","), sumBefore(")")];
    return (variables) => clamp(value(variables), low(variables), high(variables));
  }

  /** Operands of one rank, from left to right. */
  function chain(
    operand: () => Term,
    operators: Readonly<Record<string, (a: number, b: number) => number>>,
  ): Term {
    let term = operand();
    for (;;) {
      const operator = Object.keys(operators).find(takes);
      if (!operator) return term;
      const [left, right] = [term, operand()];
      term = (variables) => operators[operator](left(variables), right(variables));
    }
  }

  const product = (): Term => chain(factor, { "*": (a, b) => a * b, "/": (a, b) => a / b });
  const sum = (): Term => chain(product, { "+": (a, b) => a + b, "-": (a, b) => a - b });

  const whole = sum();
  if (at < tokens.length) throw new SyntaxError(text);
  return whole;
}

const parsed = new Map<string, Term>();

function termOf(text: string): Term {
  try {
    return parse(text);
  } catch {
    return () => 1;
  }
}

/** A number is itself; a text that gives no number is 1; anything else is 0. */
export function evalSizeExpr(size: unknown, variables: SizeVariables): number {
  if (typeof size !== "string") return typeof size === "number" ? size : 0;
  const term = parsed.get(size) ?? termOf(size);
  parsed.set(size, term);
  const value = term(variables);
  return Number.isFinite(value) ? value : 1;
}
