// The sounds: tunes, short sounds, and the tables that say when they are heard.
import type { Recipe } from "../recipe";
import { aliases, cueTable, soundIndex } from "../sound/cues";
import { makeSounds } from "../sound/effects";
import { playTune, tunes } from "../sound/tunes";

export const recipe: Recipe = {
  name: "sounds",
  make(out) {
    const made = makeSounds();
    for (const [name, tune] of Object.entries(tunes)) made.set(name, playTune(tune));
    for (const [name, file] of made) out.write(`assets/audio/${name}.flac`, file);
    for (const [name, sound] of Object.entries(aliases)) {
      const file = made.get(sound);
      if (!file) throw new Error(`${name} wants ${sound}, which nobody makes`);
      out.write(`assets/audio/${name}.flac`, file);
    }
    out.json("assets/audio/index.json", soundIndex(made.keys()));
    out.json("assets/audio/sounds.json", cueTable());
  },
};
