// The tunes: chords, a melody and a bass for each kind of place, all in loops that join on the beat.
import { seededRandom } from "../../../src/core/random";
import {
  bass,
  flute,
  hiss,
  kalimba,
  lay,
  marimba,
  pad,
  pitch,
  record,
  room,
  strings,
  type Voice,
} from "./synth";

const rate = 16000;

interface Part {
  readonly voice: Voice;
  readonly volume: number;
  /** Notes and beats: "c5 1 e5 .5 - 1.5"; "c4+e4+g4 2" sounds together, "-" rests. */
  readonly notes: string;
}

interface Tune {
  /** Beats a minute, and beats in the loop. */
  readonly tempo: number;
  readonly beats: number;
  readonly parts: readonly Part[];
  /** Soft percussion: one letter for each half beat, repeated: s shaker, k wood, t low drum, "." nothing. */
  readonly drums?: string;
  readonly room: number;
}

/** A pattern played over chords: "0123" takes the chord's notes in turn, one for each step. */
const arpeggio = (chords: readonly string[], order: string, step: number): string =>
  chords
    .flatMap((chord) => {
      const notes = chord.split(" ");
      return [...order].map((index) =>
        index === "." ? `- ${step}` : `${notes[Number(index)] ?? notes[0]} ${step}`,
      );
    })
    .join(" ");

const held = (chords: readonly string[], beats: number): string =>
  chords.map((chord) => `${chord.split(" ").join("+")} ${beats}`).join(" ");

export const tunes: Readonly<Record<string, Tune>> = {
  // A waltz for the title: harp and flute, in D.
  overture: {
    tempo: 90,
    beats: 24,
    room: 0.9,
    parts: [
      {
        voice: strings,
        volume: 0.5,
        notes: arpeggio(
          [
            "d3 a3 d4 f#4 a4",
            "c#3 a3 c#4 e4 a4",
            "b2 f#3 b3 d4 f#4",
            "f#3 a3 c#4 f#4 a4",
            "g2 d3 g3 b3 d4",
            "f#2 d3 a3 d4 f#4",
            "e3 g3 b3 d4 g4",
            "a2 e3 g3 c#4 e4",
          ],
          "012343",
          0.5,
        ),
      },
      {
        voice: flute,
        volume: 0.3,
        notes:
          "f#5 2 a5 1 e5 2.5 - .5 d5 2 f#5 1 c#5 2.5 - .5 b4 1 d5 1 g5 1 f#5 1.5 e5 .5 d5 1 e5 1 g5 1 b4 1 c#5 2 - 1",
      },
      {
        voice: pad,
        volume: 0.1,
        notes: held(
          [
            "d4 f#4 a4",
            "c#4 e4 a4",
            "b3 d4 f#4",
            "a3 c#4 f#4",
            "g3 b3 d4",
            "a3 d4 f#4",
            "g3 b3 e4",
            "g3 c#4 e4",
          ],
          3,
        ),
      },
    ],
  },
  // Market day: marimba over a strummed string, in C.
  hub: {
    tempo: 120,
    beats: 32,
    room: 0.55,
    drums: "s.ss.sskt.ss.ssk",
    parts: [
      {
        voice: strings,
        volume: 0.34,
        notes: arpeggio(
          [
            "c3 e4 g4 c5",
            "a2 e4 g4 c5",
            "f2 c4 f4 a4",
            "g2 d4 g4 b4",
            "e3 g4 c5 e5",
            "f2 c4 f4 a4",
            "d3 f4 a4 c5",
            "g2 d4 f4 b4",
          ],
          ".1.23.21",
          0.5,
        ),
      },
      {
        voice: marimba,
        volume: 0.42,
        notes:
          "e5 1 g5 .5 e5 .5 d5 1 c5 1 a4 .5 c5 .5 e5 1 d5 2 c5 .5 d5 .5 f5 1 a5 1 g5 1 g5 .5 f5 .5 d5 1 b4 2 " +
          "e5 1 g5 .5 e5 .5 c6 1 b5 1 a5 1 f5 .5 a5 .5 g5 2 f5 .5 e5 .5 d5 1 a4 1 d5 1 c5 .5 b4 .5 d5 1 - 2",
      },
      {
        voice: bass,
        volume: 0.3,
        notes: ["c2 g2", "a2 e2", "f2 c2", "g2 d2", "e2 g2", "f2 c2", "d2 a2", "g2 g2"]
          .map((pair) =>
            pair
              .split(" ")
              .map((note) => `${note} 1.5 - .5`)
              .join(" "),
          )
          .join(" "),
      },
    ],
  },
  // A lane in the afternoon: kalimba that rocks in sixes, in G.
  lane: {
    tempo: 180,
    beats: 48,
    room: 0.8,
    parts: [
      {
        voice: kalimba,
        volume: 0.34,
        notes: arpeggio(
          [
            "g3 d4 g4 b4",
            "f#3 d4 a4 b4",
            "e3 b3 g4 b4",
            "d3 b3 f#4 a4",
            "c3 g3 e4 g4",
            "b2 g3 d4 g4",
            "a3 c4 e4 g4",
            "d3 a3 c4 f#4",
          ],
          "012321",
          1,
        ),
      },
      {
        voice: flute,
        volume: 0.22,
        notes:
          "- 3 d5 2 e5 1 d5 3 - 3 b4 2 d5 1 g5 2 f#5 1 e5 3 d5 3 - 3 e5 2 g5 1 d5 2 b4 1 g4 3 " +
          "a4 2 b4 1 c5 2 e5 1 d5 5 - 1",
      },
      {
        voice: bass,
        volume: 0.3,
        notes: "g2 5 - 1 f#2 5 - 1 e2 5 - 1 d2 5 - 1 c2 5 - 1 b2 5 - 1 a2 5 - 1 d2 5 - 1",
      },
    ],
  },
  // Evening at a camp fire, in A minor with a warm sixth.
  camp: {
    tempo: 75,
    beats: 20,
    room: 0.9,
    drums: "t...s...s...k...",
    parts: [
      {
        voice: strings,
        volume: 0.46,
        notes: arpeggio(
          ["a2 e3 a3 c4 e4", "f2 c3 a3 c4 f4", "c3 g3 c4 e4 g4", "d3 a3 d4 f#4 a4", "e2 b3 d4 e4 g4"],
          "01234321",
          0.5,
        ),
      },
      {
        voice: kalimba,
        volume: 0.26,
        notes:
          "e5 1.5 d5 .5 c5 1 a4 1 c5 1.5 a4 .5 f4 2 e5 1 g5 1 e5 1 c5 1 d5 1.5 e5 .5 f#5 1 a5 1 g5 1 e5 1 b4 2",
      },
      {
        voice: pad,
        volume: 0.12,
        notes: held(["a3 c4 e4", "a3 c4 f4", "g3 c4 e4", "a3 d4 f#4", "g3 b3 e4"], 4),
      },
    ],
  },
  // Setting out: a marching string and a merry flute, in F.
  mission: {
    tempo: 120,
    beats: 32,
    room: 0.5,
    drums: "t.s.k.s.t.s.k.ss",
    parts: [
      {
        voice: strings,
        volume: 0.4,
        notes: arpeggio(
          [
            "f3 c4 f4 a4",
            "f3 c4 f4 a4",
            "d3 a3 d4 f4",
            "d3 a3 d4 f4",
            "bb2 f3 bb3 d4",
            "c3 g3 c4 e4",
            "f3 c4 f4 a4",
            "c3 g3 bb3 e4",
          ],
          "0213.231",
          0.5,
        ),
      },
      {
        voice: flute,
        volume: 0.26,
        notes:
          "c5 .5 f5 .5 a5 1 g5 .5 f5 .5 g5 1 a5 1.5 f5 .5 c5 2 d5 .5 f5 .5 a5 1 g5 .5 f5 .5 e5 1 f5 1.5 d5 .5 a4 2 " +
          "bb4 .5 d5 .5 f5 1 bb5 1 a5 1 g5 .5 a5 .5 g5 .5 e5 .5 c5 2 f5 1 a5 1 c6 1.5 a5 .5 g5 2.5 - 1.5",
      },
      {
        voice: bass,
        volume: 0.3,
        notes:
          "f2 1 - 1 c2 1 - 1 f2 1 - 1 a2 1 - 1 d2 1 - 1 a2 1 - 1 d2 1 - 1 f2 1 - 1 bb2 1 - 1 f2 1 - 1 c2 1 - 1 g2 1 - 1 f2 1 - 1 c2 1 - 1 c2 1 - 1 e2 1 - 1",
      },
    ],
  },
  // A fight that stays friendly: quick marimba over a drum, in D minor.
  fight: {
    tempo: 150,
    beats: 40,
    room: 0.4,
    drums: "t.skt.sst.skttsk",
    parts: [
      {
        voice: marimba,
        volume: 0.34,
        notes: arpeggio(
          [
            "d4 f4 a4 d5",
            "d4 f4 a4 d5",
            "bb3 d4 f4 bb4",
            "c4 e4 g4 c5",
            "d4 f4 a4 d5",
            "g3 bb3 d4 g4",
            "a3 c#4 e4 a4",
            "bb3 d4 f4 bb4",
            "g3 bb3 e4 g4",
            "a3 c#4 e4 g4",
          ],
          "01232131",
          0.5,
        ),
      },
      {
        voice: strings,
        volume: 0.42,
        notes:
          "d5 1.5 a4 .5 d5 1 f5 1 e5 1.5 d5 .5 a4 2 f5 1.5 d5 .5 bb4 1 d5 1 e5 1.5 f5 .5 g5 2 " +
          "a5 1.5 f5 .5 d5 1 f5 1 g5 1 f5 .5 e5 .5 d5 2 c#5 1 e5 1 a5 2 bb5 1 a5 1 f5 2 e5 1 g5 1 bb5 1 g5 1 a5 2 e5 2",
      },
      {
        voice: bass,
        volume: 0.22,
        notes: ["d2", "d2", "bb2", "c2", "d2", "g2", "a2", "bb2", "g2", "a2"]
          .map((note) => `${note} .5 - .5 ${note} .5 - .5 ${note} 1 ${note} .5 - .5`)
          .join(" "),
      },
    ],
  },
};

const drumSounds: Readonly<Record<string, () => Float32Array>> = {
  s: () =>
    hiss(
      0.09,
      rate,
      () => [2600, 6500],
      (t) => Math.min(1, t * 160) * Math.exp(-t * 46) * 0.5,
      3,
    ),
  k: () =>
    marimba(620, 0.1, rate)
      .subarray(0, rate / 8)
      .map((value, i) => value * Math.exp(-i / 380) * 0.34),
  t: () => bass(72, 0.16, rate).map((value, i) => value * Math.exp(-i / 1100) * 0.22),
};

/** Plays a tune into a loop of its own length. */
export function playTune({ tempo, beats, parts, drums, room: wet }: Tune): Uint8Array {
  const beat = (60 / tempo) * rate;
  const out = new Float32Array(Math.round(beats * beat));
  const hand = seededRandom(beats * 100 + tempo);
  for (const { voice, volume, notes } of parts) {
    const words = notes.trim().split(/\s+/);
    let at = 0;
    for (let i = 0; i < words.length; i += 2) {
      const length = Number(words[i + 1]);
      const chord = words[i] ?? "-";
      // A hand never strikes twice alike, nor quite on time; the first beat of a bar is a little stronger.
      const force = volume * (0.86 + hand() * 0.2 + (at % 4 === 0 ? 0.06 : 0));
      const late = hand() * 0.008 * rate;
      if (chord !== "-") {
        for (const note of chord.split("+")) {
          const sound = voice(pitch(note), (length * beat * 0.92) / rate, rate);
          lay(out, sound, Math.round(at * beat + late), force, true);
        }
      }
      at += length;
    }
    if (Math.abs(at - beats) > 1e-6) throw new Error(`A part has ${at} beats instead of ${beats}`);
  }
  if (drums) {
    for (let step = 0; step < beats * 2; step++) {
      const sound = drumSounds[drums[step % drums.length] ?? "."]?.();
      if (sound) lay(out, sound, Math.round((step * beat) / 2 + hand() * 60), 0.5 + hand() * 0.2, true);
    }
  }
  return record(room(out, rate, wet, true), rate, { loop: true });
}
