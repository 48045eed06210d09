/*
 * Runs a fresh `SoundCues` against a small cue table and an audio player that only notes what it
 * is told, so the expectations are about names, volumes and pans. The table comes through a
 * stubbed `fetch`, time through fake timers, and frames through `update`, the callback that `init`
 * hands to `onUpdate`. The camera is shared by the tests and stands at the origin unless a test
 * moves it and puts it back, so the length of a position is its distance from the ear.
 */
import { Object3D, PerspectiveCamera, Vector3 } from "three";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { DefaultSettings, Settings } from "../../core/settings";
import { SoundCues } from "./sound-director";

/**
 * Vitest lifts `vi.mock` above the imports, so what its factory uses has to be hoisted too.
 */
const { play, loops, ambience } = vi.hoisted(() => ({
  play: vi.fn(),
  loops: [] as { name: string; volume: number; pan: number; stopped: boolean }[],
  ambience: { T1: [["birds", 0, 0, -10, 0.5, 0, 20]], T2: [] },
}));
vi.mock("./audio", () => ({
  audioPlayer: {
    play,
    flat: (name: string) => name === "gong",
    index: async () => ({ ambience }),
    loop(name: string) {
      const loop = { name, volume: 0, pan: 0, stopped: false };
      loops.push(loop);
      return {
        set: (volume: number, pan: number) => Object.assign(loop, { volume, pan }),
        stop: () => Object.assign(loop, { stopped: true }),
      };
    },
  },
}));

const table = {
  classes: {
    Wolf: {
      RPC_nAttack: [
        [0.5, "swish", 1],
        [0, "growl", 0.4, "voice"],
        [0, "grunt", 1, "me"],
      ],
      RPC_nAttack_hit: [[0, "thud", 1]],
      howl: [[0, "@cry", 1]],
    },
    Bug: { step: [[0, "tap", 1]] },
  },
  prefabs: { Wolf: { d: [0, 50], f: { cry: "awoo" } }, YardBug: { cls: "Bug", v: 0.5 } },
  events: {
    YardBug: {
      walk: [
        [0.05, "step"],
        [1.95, "step"],
      ],
    },
  },
  effects: {
    fire: {
      burst: [
        ["boom", 1, 0.2],
        ["crackle", 0.8, 0, true, 0, 20],
      ],
    },
  },
  shake: { Wolf: ["howl"] },
  own: { cannon: ["hum", 1, 0, 0, 20] },
};

let cues: SoundCues;
let update: (dt: number) => void;
const camera = new PerspectiveCamera();
const shake = vi.fn();
const sounds = () => play.mock.calls.map(([name]) => name);
const at = (x: number, z = 0) => new Vector3(x, 0, z);

beforeEach(async () => {
  vi.useFakeTimers();
  play.mockClear();
  shake.mockClear();
  loops.length = 0;
  vi.stubGlobal("fetch", async () => ({ ok: true, json: async () => table }));
  cues = new SoundCues();
  cues.init({ camera, onUpdate: (fn) => (update = fn) }, { shake });
  // Lets the stubbed table arrive; until then the director has no cues and `play` would return
  // false.
  await vi.advanceTimersByTimeAsync(1);
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  // Undoes what a test has switched in the shared settings, such as `playerVoice`.
  Object.assign(Settings, DefaultSettings);
});

// The Wolf is heard up to 50, so 25 gives 1 - 25 / 50 = 0.5. Straight right is the widest pan,
// 0.7; within 0.5 of the ear there is none.
it.each([
  [at(25), 0.5, 0.7],
  [at(0, -25), 0.5, 0],
  [at(-0.4), 0.992, 0],
  [at(50), null, null],
])("plays from %o at volume %f and pan %f", (pos, volume, pan) => {
  cues.play("Wolf", "howl", { pos });
  if (volume === null) expect(play).not.toHaveBeenCalled();
  else
    expect(play).toHaveBeenCalledWith("awoo", {
      volume: expect.closeTo(volume),
      pan: expect.closeTo(pan ?? 0),
      gap: 0.03,
    });
});

it("plays cues at their times, and a stretch of a clip from its start", async () => {
  cues.hero("wlf", "nAttack2", { local: true });
  expect(sounds()).toEqual(["growl", "grunt"]);
  await vi.advanceTimersByTimeAsync(500);
  expect(sounds()).toEqual(["growl", "grunt", "swish"]);
  // Only "swish" at 0.5 lies in the stretch from 0.4, so it is due after 0.1 s and becomes the
  // fourth sound.
  cues.hero("wlf", "nAttack", { local: true, span: [0.4, 1] });
  await vi.advanceTimersByTimeAsync(101);
  expect(sounds()).toHaveLength(4);
  expect(cues.play("Wolf", "nothing")).toBe(false);
  // Both names exist on plain objects by inheritance, which must not count as a class or a clip.
  expect(cues.play("constructor", "name")).toBe(false);
});

// Another's growl is 0.4 * 0.75 = 0.3.
it.each([
  ["own voice in a town", { local: true }, {}, false, 0.4],
  ["other's voice in a town", {}, {}, false, null],
  ["other's voice in a mission", {}, {}, true, 0.3],
  ["a foe's voice in a mission", { mate: false }, {}, true, null],
  ["own voice switched off", { local: true }, { playerVoice: false }, true, null],
])("hears %s", (_, options, settings, inMission, volume) => {
  Object.assign(Settings, settings);
  cues.inMission = inMission;
  cues.hero("wlf", "nAttack", options);
  const growl = play.mock.calls.find(([name]) => name === "growl");
  expect(growl ? growl[1].volume : null).toEqual(volume === null ? null : expect.closeTo(volume));
});

// Shaking reaches further than the howl itself: at 80 nothing is heard, yet the camera shakes by
// 0.2.
it.each([
  [30, 0.4],
  [80, 0.2],
  [95, 0.1],
  [100, null],
])("shakes the camera from %i m away by %f", (distance, strength) => {
  cues.play("Wolf", "howl", { pos: at(distance) });
  expect(shake.mock.calls).toEqual(strength === null ? [] : [[expect.closeTo(strength)]]);
});

it("sounds hits where they land, and monsters by the prefab their name leads to", () => {
  cues.heroHit("wlf", "nAttack3", {}, [at(0)]);
  // A blow that hits nobody adds no "thud".
  cues.heroHit("wlf", "nAttack3", {}, []);
  cues.monster({ name: "YardBug_red3", root: new Object3D() }, "step");
  expect(play.mock.calls.map(([name, { volume }]) => [name, volume])).toEqual([
    ["thud", 1],
    ["tap", 0.5],
  ]);
});

it("plays a body's events once each, also where its clip starts over", () => {
  let time: number | null = 0;
  let clip = "walk";
  let gone = false;
  const obj = new Object3D();
  cues.watch("bug", { who: { obj, gone: () => gone }, name: "YardBug", clip: () => clip, time: () => time });
  const steps = (now: number | null, playing = "walk") => {
    time = now;
    clip = playing;
    play.mockClear();
    update(1 / 60);
    return play.mock.calls.length;
  };
  // The step to 0.1 passes the end of the clip: 1.95 still counts from the old round and 0.05 from
  // the new one.
  expect([steps(0), steps(0.04), steps(0.06), steps(1), steps(1.9), steps(0.1), steps(0.2)]).toEqual([
    0, 0, 1, 0, 0, 2, 0,
  ]);
  // Coming back to "walk" at 0.04 starts afresh. A missing time then resets the mark, so 0.05
  // plays on the next frame.
  expect([steps(0.3, "stand"), steps(0.04), steps(null), steps(0.05)]).toEqual([0, 0, 0, 1]);
  gone = true;
  expect([steps(0.06), steps(1.96)]).toEqual([0, 0]);
});

it("runs the loops of effects and objects until they are stopped", async () => {
  const stopFire = cues.effect("fire", "burst", at(0, -10));
  const cannon = new Object3D();
  const stopCannon = cues.own("cannon", cannon);
  // Stopped before the table's promise has resolved, so this one never starts a loop.
  cues.own("cannon", cannon)();
  await vi.advanceTimersByTimeAsync(201);
  expect(sounds()).toEqual(["boom"]);
  expect(loops.map(({ name, volume }) => [name, volume])).toEqual([
    ["crackle", expect.closeTo(0.8 * (10 / 19))],
    ["hum", 1],
  ]);
  // The range is [1, 20], as a minimum of 0 falls back to 1: (20 - 10.5) / 19 = 0.5.
  cannon.position.z = -10.5;
  await vi.advanceTimersByTimeAsync(200);
  expect(loops[1].volume).toBeCloseTo(0.5);
  stopFire();
  stopCannon();
  expect(loops.every(({ stopped }) => stopped)).toBe(true);
});

it("changes the ambience with the map; its places are in content space", async () => {
  cues.setMap("T1");
  cues.setMap("T1");
  await vi.advanceTimersByTimeAsync(1);
  // The place with z = -10 in content space is at z = 10 here, so the camera stands right on it
  // and hears the full 0.5.
  camera.position.z = 10;
  camera.updateMatrixWorld();
  update(0.2);
  expect(loops).toEqual([{ name: "birds", volume: 0.5, pan: 0, stopped: false }]);
  cues.setMap(null);
  expect(loops[0].stopped).toBe(true);
  camera.position.z = 0;
  camera.updateMatrixWorld();
});
