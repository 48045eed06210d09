import { expect, test } from "vitest";
import { ScriptedClock } from "../../core/scripted-clock";
import { Lifetime } from "./lifetime";

function start() {
  const clock = new ScriptedClock();
  const errors: unknown[] = [];
  const log: string[] = [];
  return { clock, errors, log, run: new Lifetime({ clock, onError: (error) => errors.push(error) }) };
}

test("a stage's timers and jobs end with it, and the run's go on", () => {
  const { clock, log, run } = start();
  const stage = run.child();
  stage.later(1, () => log.push("stage timer"));
  stage.every(() => log.push("stage job"));
  run.later(1, () => log.push("run timer"));
  run.every(() => log.push("run job"));
  run.step(0.1);
  stage.dispose();
  stage.every(() => log.push("too late"));
  stage.later(0, () => log.push("too late"));
  run.step(0.1);
  clock.advance(1000);
  expect(log).toEqual(["stage job", "run job", "run job", "run timer"]);
  expect(clock.pending).toBe(0);
});

test("a job ends by giving false, one that it begins waits a frame, and one that throws stops nobody", () => {
  const { errors, log, run } = start();
  run.every(() => {
    throw new Error("broken");
  });
  run.every(() => {
    log.push("first");
    run.every(() => log.push("second"));
    return false;
  });
  run.step(0.1);
  expect(log).toEqual(["first"]);
  run.step(0.1);
  expect(log).toEqual(["first", "second"]);
  expect(errors).toHaveLength(2);
});

test("what was ended early isn't undone again", () => {
  const { log, run } = start();
  const end = run.own(() => log.push("undone"));
  run.child().add(() => log.push("child"));
  end();
  end();
  run.dispose();
  expect(log).toEqual(["undone", "child"]);
});
