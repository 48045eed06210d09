// The effects: one pair of files for each race, and for items, statuses, pets, mounts, bodies, monsters and missions.

import { bodyEffects, callingLists, kaiserEffects, standingEffects } from "../fx/bodies";
import { chargeEffects } from "../fx/charges";
import { expand, monsterEffects, monsterFields, otherEffects, raceEffects } from "../fx/names";
import { bright, describe, type Effects, type Part } from "../fx/parts";
import { raceSpecials } from "../fx/races";
import { glassMaterial, mountEffects, petEffects, specialEffects } from "../fx/special";
import { trinketTracks } from "../fx/status";
import { statusEffects, statusLooks } from "../fx/status-looks";
import { structureEffects } from "../fx/structures";
import { supportEffects, supportLists } from "../fx/support";
import { swingEffects } from "../fx/swings";
import { burst, byName, groundRing, hues, link } from "../fx/templates";
import { makeTextures } from "../fx/textures";
import { races } from "../heroes/races/index";
import { writeGlb } from "../kit/glb";
import { mix, palette } from "../kit/palette";
import { monsterClasses } from "../monsters/tables";
import type { Recipe } from "../recipe";
import { raceContent } from "../skills";
import { beastEffects } from "../skills/monkey";
import { skillAnims } from "../tables/race-skills";
import { raceTimelines } from "../tables/timelines";

const neutral = bright(mix(palette.Honey, palette.Cream, 0.4));

/** Effects by hand win over those that the name alone makes. */
function complete(names: readonly string[], byHand: Effects, hue = neutral): Effects {
  const out: Record<string, Effects[string]> = {};
  for (const name of names) out[name] = byHand[name] ?? byName(name, hue);
  return { ...out, ...byHand };
}

interface Played {
  readonly fx?: string;
  readonly at?: string;
}

/** What stands as high as a caster's fists or head. Below a turn or a movement "up" may be any way. */
function fitted(part: Part, scale: number): Part {
  const { at, turn, keys, k } = part;
  return {
    ...part,
    at: at && at[1] > 0.3 ? [at[0], at[1] * scale, at[2]] : at,
    k: turn || keys ? k : k?.map((child) => fitted(child, scale)),
  };
}

/** Effects are drawn for a caster of 1.7 m. Those that only ever play on him get his height. */
function fitToCaster(race: string, effects: Effects, lists: readonly (readonly object[])[]): Effects {
  const scale = (races.find(({ code }) => code === race)?.height ?? 1.7) / 1.7;
  const steps = lists.flat() as Played[];
  const elsewhere = new Set(steps.filter(({ at }) => at !== "self").map(({ fx }) => fx));
  const onHim = new Set(steps.map(({ fx }) => fx).filter((fx) => fx !== undefined && !elsewhere.has(fx)));
  return Object.fromEntries(
    Object.entries(effects).map(([name, effect]) => [
      name,
      onHim.has(name) && !name.endsWith("_swing") ? { ...effect, tree: fitted(effect.tree, scale) } : effect,
    ]),
  );
}

/** A field without an effect of its own name shows one of three plain ones. */
function monsterEffectFor(cls: string, field: string): string {
  if (cls === "AutoGallonGun" && field === "nAttack") return "gunBurst";
  if (field in structureEffects) return field;
  if (/_ring|aura|create|summon/i.test(field)) return "monsterRing";
  return /Wall/.test(field) ? "monsterBolt" : "monsterBurst";
}

export const recipe: Recipe = {
  name: "effects",
  async make(out) {
    const textures = await makeTextures();
    for (const [name, image] of textures) out.write(`assets/effects/tex/${name}.webp`, image);
    const glass = glassMaterial(textures.get("flask") ?? new Uint8Array());

    const files: Record<string, Effects> = {};
    const index: Record<string, object> = {};
    const lists: Record<string, Record<string, readonly object[]>> = {};
    for (const [race, { plain, hits }] of Object.entries(raceEffects)) {
      const struck = expand(hits);
      const anims = skillAnims(race);
      const names = new Set([...expand(plain), ...struck, ...struck.map((name) => `${name}_hit`), ...anims]);
      const swings = swingEffects(race, hues[race] ?? neutral);
      files[race] = complete(
        [...names],
        {
          ...swings.effects,
          ...standingEffects[race],
          ...supportEffects[race],
          ...raceSpecials[race],
          ...raceContent[race]?.effects,
          ...chargeEffects[race],
        },
        hues[race],
      );
      index[race] = { file: race };
      lists[race] = {
        ...swings.lists,
        ...Object.fromEntries(anims.map((anim) => [anim, [{ t: 0, fx: anim, at: "self" }]])),
        ...supportLists[race],
        ...callingLists[race],
        ...Object.fromEntries(
          struck.map((name) => [`${name}_hit`, [{ t: 0, fx: `${name}_hit`, at: "hit" }]]),
        ),
        ...raceContent[race]?.lists,
      };
      files[race] = fitToCaster(race, files[race], Object.values(lists[race]));
    }
    const others: Readonly<Record<string, Effects>> = {
      special: specialEffects(glass),
      status: statusEffects,
      pet: petEffects,
      ...mountEffects,
      ...bodyEffects,
    };
    // Mounts share one file; an effect of the same name then belongs to all of them. Bodies have blows of their own.
    for (const [key, names] of Object.entries(otherEffects)) {
      const file = key.startsWith("mount:") ? "mounts" : key.replace(/^body:/, "");
      files[file] = { ...files[file], ...complete(expand(names), others[key] ?? {}) };
      index[key] = { file };
    }
    index["mount:DiduVizezu"] = { file: "mounts", fields: { nAttack_hit: "cannonBlast" } };
    files["monsters"] = {
      monsterRing: groundRing(neutral, 1.6),
      monsterBurst: burst(neutral, 1.3),
      monsterBolt: link(neutral),
      ...structureEffects,
      ...complete(Object.values(monsterEffects).flatMap(expand), { ...kaiserEffects, ...beastEffects }),
    };
    for (const cls of new Set([
      ...Object.keys(monsterFields),
      ...Object.keys(monsterEffects),
      ...monsterClasses,
    ])) {
      const fields = expand(`${monsterFields[cls] ?? ""} hitFx deadEffect`.trim()).map((field) => [
        field,
        monsterEffectFor(cls, field),
      ]);
      // Timelines and shots find the effects that have a name of their own through the index too.
      const res = Object.fromEntries(expand(monsterEffects[cls] ?? "").map((name) => [name, name]));
      index[`mon:${cls}`] = {
        file: "monsters",
        fields: { [cls]: { ...Object.fromEntries(fields), ...res } },
        res,
      };
    }

    for (const [file, effects] of Object.entries(files)) {
      const { nodes, clips, json } = describe(effects);
      out.write(`assets/effects/${file}.glb`, await writeGlb({ nodes, clips }));
      out.json(`assets/effects/${file}.json`, json);
    }
    out.json("assets/effects/index.json", index);
    out.json("assets/effects/skills.json", lists);
    out.json(
      "assets/effects/anims.json",
      Object.fromEntries(Object.keys(raceEffects).map((race) => [race, raceTimelines(race)])),
    );
    out.json("assets/effects/statusfx.json", statusLooks);
    out.json("assets/effects/trinkets.json", trinketTracks());
    out.json("assets/effects/scenes.json", {});
  },
};
