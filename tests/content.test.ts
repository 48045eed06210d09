// The finished sample content keeps its promises: every code, picture, sound, effect and way leads somewhere.
import { readdirSync, readFileSync } from "node:fs";
import { expect, it } from "vitest";
import { checkContent } from "../stand-in/content/check";
import { flac } from "../stand-in/content/sound/flac";
import { openBrowser } from "./kit";

it("has no gaps", () => {
  expect(checkContent()).toEqual([]);
});

it("has only sounds that a browser can play, loud enough and without a click at the ends", async () => {
  const folder = "out/assets/audio";
  const browser = await openBrowser();
  const page = await browser.newPage();
  const faults: string[] = [];
  for (const name of readdirSync(folder).filter((file) => !file.endsWith(".json"))) {
    // The bytes travel to the page as base64 text and are turned back into a buffer there.
    const bytes = readFileSync(`${folder}/${name}`).toString("base64");
    const [seconds, peak, ends] = await page.evaluate(async (text) => {
      const file = Uint8Array.from(atob(text), (letter) => letter.charCodeAt(0)).buffer;
      // The context is never rendered, so a length of one sample will do; it only lends its
      // decoder and its rate.
      const sound = await new OfflineAudioContext(1, 1, 22050).decodeAudioData(file);
      const samples = sound.getChannelData(0);
      const last = samples.at(-1) ?? 1;
      // A loop goes on where it began; anything else begins and ends in silence.
      return [
        sound.duration,
        samples.reduce((most, value) => Math.max(most, Math.abs(value)), 0),
        Math.abs((samples[0] ?? 1) - last),
      ] as const;
    }, bytes);
    // Faults are gathered rather than thrown, so one run names each bad file. A loop from 0.3 to
    // 0.305 differs by 0.005 and passes. An empty sound would have equal ends, but fails by its
    // peak of 0.
    if (seconds < 0.03 || peak < 0.2 || peak > 0.99 || ends > 0.01)
      faults.push(`${name}: ${seconds} s, peak ${peak}, ends differ by ${ends}`);
  }
  await browser.close();
  expect(faults).toEqual([]);
});

it("writes a sound as it was, though a factor of its predictor is as large as can be", async () => {
  const depth = 11;
  // The wave turns by only 0.02545 a sample. Each value of such a sine is 2 cos(0.02545), about
  // 1.9994, times the last one minus the one before, which brings the factor close to 2.
  const sound = Float32Array.from({ length: 200 }, (_, i) => 0.5 * Math.sin((i * 509) / 20000));
  const browser = await openBrowser();
  const page = await browser.newPage();
  const heard = await page.evaluate(
    async (bytes) => {
      const file = Uint8Array.from(bytes).buffer;
      // The context has the rate of the file, so nothing is resampled and the values can be
      // compared one by one.
      const decoded = await new OfflineAudioContext(1, 1, 22050).decodeAudioData(file);
      return [...decoded.getChannelData(0)];
    },
    [...flac(sound, 22050, depth)],
  );
  await browser.close();
  const misses = heard.map((value, i) => Math.abs(value - (sound[i] ?? 0)));
  expect(heard).toHaveLength(sound.length);
  // With 11 bits the range from -1 to 1 has 2048 steps of 2 ** -10, about 0.001, and no value may
  // be off by a whole step.
  expect(Math.max(...misses)).toBeLessThan(2 ** (1 - depth));
});
