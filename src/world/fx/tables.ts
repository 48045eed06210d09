// What thousands of particles ask for in every frame, worked out beforehand: values and colours over a life.
import { linearChannel, quarterOf } from "./colours";
import { type Channels, type ColourValue, evalColour, evalValue, type Value } from "./curves";
import type { LifeColours } from "./params";

/** Steps of a life: finer than the frames in which most particles live. */
export const lifeSteps = 128;

/** Four channels for each step of a life. */
export type LifeTable = Float32Array;

const lifeTable = (write: (part: number, out: Channels) => void): LifeTable => {
  const table = new Float32Array((lifeSteps + 1) * 4);
  const out: Channels = [1, 1, 1, 1];
  for (let i = 0; i <= lifeSteps; i += 1) {
    write(i / lifeSteps, out);
    table.set(out, i * 4);
  }
  return table;
};

/** The mixtures of a life's five colours, in linear light. */
export const coloursOverLife = (colours: LifeColours): LifeTable =>
  lifeTable((part, out) => {
    const quarter = quarterOf(part);
    for (let i = 0; i < 4; i += 1) {
      const from = colours[quarter * 4 + i];
      const mixed = from + (colours[quarter * 4 + 4 + i] - from) * (4 * part - quarter);
      out[i] = i < 3 ? linearChannel(mixed) : mixed;
    }
  });

/** What the lists of a file stand for. They are the same for every effect that is made from it. */
const known = new WeakMap<object, ValueOverLife | ColourOverLife>();

function once<T extends ValueOverLife | ColourOverLife>(list: object, make: () => T): T {
  let made = known.get(list);
  if (!made) {
    made = make();
    known.set(list, made);
  }
  return made as T;
}

/** A value over a life, for particles of the lowest and the highest lot. */
export class ValueOverLife {
  private readonly low: Float32Array;
  private readonly high: Float32Array;

  private constructor(value: Value) {
    const run = (lot: number) =>
      Float32Array.from({ length: lifeSteps + 1 }, (_, i) => evalValue(value, i / lifeSteps, lot));
    this.low = run(0);
    this.high = typeof value === "number" ? this.low : run(1);
  }

  static of(value: Value): ValueOverLife {
    return typeof value === "number" ? new ValueOverLife(value) : once(value, () => new ValueOverLife(value));
  }

  at(part: number, lot: number): number {
    const step = (part * lifeSteps) | 0;
    const low = this.low[step];
    return low + (this.high[step] - low) * lot;
  }
}

/** A colour over a life, likewise. */
export class ColourOverLife {
  private readonly low: LifeTable;
  private readonly high: LifeTable;

  private constructor(colour: ColourValue) {
    this.low = lifeTable((part, out) => evalColour(colour, part, 0, out));
    this.high = lifeTable((part, out) => evalColour(colour, part, 1, out));
  }

  static of(colour: ColourValue): ColourOverLife {
    return once(colour, () => new ColourOverLife(colour));
  }

  /** One of the four channels. */
  channel(index: number, part: number, lot: number): number {
    const at = ((part * lifeSteps) | 0) * 4 + index;
    const low = this.low[at];
    return low + (this.high[at] - low) * lot;
  }
}

/** The colours over a life, in linear light, of particles that begin and change all alike; null for others. */
export function sharedColours(first: ColourValue, overLife: ColourValue): LifeTable | null {
  const [kind, begin] = first;
  if (kind !== "k" || (overLife[0] !== "k" && overLife[0] !== "g")) return null;
  return lifeTable((part, out) => {
    evalColour(overLife, part, 0, out);
    for (let i = 0; i < 4; i += 1) out[i] = i < 3 ? linearChannel(out[i] * begin[i]) : out[i] * begin[i];
  });
}
