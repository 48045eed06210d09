// A script's coroutine: an iterator that is stepped again and again, and says each time how long it wants to rest.
import type { ScriptClasses } from "./classes";
import type { ScriptRuntime } from "./runtime";
import { fieldOf, num, type ScriptValue, tagOf, truthy } from "./values";

export class Coroutine {
  /** Seconds until its next step. */
  wait = 0;
  waitFor: Coroutine | null = null;
  done = false;

  constructor(readonly it: ScriptValue) {}

  /** What a script holds of it, and yields to wait for its end. */
  handle(): ScriptValue {
    return { __t: "Coroutine", co: this };
  }

  /** Lets time pass; true when the next step is due. What is left over of a wait isn't carried into the next. */
  due(dt: number): boolean {
    if (this.done || (this.waitFor && !this.waitFor.done)) return false;
    this.waitFor = null;
    this.wait -= dt;
    return !(this.wait > 0);
  }

  /** A step that fails ends the coroutine, and the failure reaches the caller. */
  step(classes: ScriptClasses, rt: ScriptRuntime): void {
    const { it } = this;
    try {
      if (!truthy(classes.method(tagOf(it), "MoveNext")?.(rt, it))) this.done = true;
    } catch (error) {
      this.done = true;
      throw error;
    }
    const yielded = fieldOf(it, "_current") ?? fieldOf(it, "$current");
    const other = fieldOf(yielded, "co");
    this.wait = tagOf(yielded) === "Wait" ? num(fieldOf(yielded, "seconds")) : 0;
    this.waitFor = other instanceof Coroutine ? other : null;
  }
}
