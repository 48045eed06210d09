// The maps of the matches: one ring of sand in several sizes, a wall in the middle, each team under its own banners.
import { pvpTeamOf, pvpTeamRules } from "../../../src/game/rules/team-rules";
import { mix, palette } from "../kit/palette";
import { banner } from "../maps/monuments";
import { circle, type Spot, towards } from "../maps/plan";
import { floorRing, makeField, ring, treesRound } from "../missions/field";
import { benches } from "../missions/stands";
import { missions } from "../missions/table";
import { stoneWall, teamColours } from "../missions/walls";
import type { Recipe } from "../recipe";

/** Metres across, by mission. */
const sizes: Readonly<Record<number, number>> = {
  108: 40,
  208: 24,
  408: 46,
  608: 52,
  918: 34,
  967: 36,
  982: 60,
  984: 60,
  985: 60,
  986: 60,
  989: 60,
};

/** Fought on open sand. */
const waterFight = 967;

/** A start point for every place that a member can get, side by side with those of his team. */
function startsOf(code: number, teams: number, radius: number): Spot[] {
  const players = missions[code]?.players ?? 2;
  const block = pvpTeamRules.get(code)?.block ?? 0;
  const places = block > 0 ? block * teams * Math.ceil(players / teams / block) : players;
  const taken = new Array<number>(teams).fill(0);
  return Array.from({ length: places }, (_, i) => {
    const side = (pvpTeamOf(code, i + 1) - 1) % teams;
    const nth = taken[side] ?? 0;
    taken[side] = nth + 1;
    const aside = Math.ceil(nth / 2) * (nth % 2 ? 2.2 : -2.2);
    const angle = Math.PI + (side / teams) * Math.PI * 2 + aside / radius;
    return [Math.sin(angle) * radius, Math.cos(angle) * radius];
  });
}

async function makeArena(code: number, size: number): Promise<Uint8Array> {
  const teams = missions[code]?.teams ?? 2;
  const radius = size / 2;
  const sand = circle(0, 0, radius + 0.6);
  const homes = ring(teams, radius - 5, 0, teams / 2);
  const field = await makeField({
    seed: 8,
    // The unseen wall stands well behind the stones, so that it doesn't push the camera.
    edge: radius + 3,
    // The sand is raked in rings.
    patches: [1, 0.8, 0.62, 0.42, 0.2].map((share, i) => ({
      shape: i === 0 ? sand : circle(0, 0, radius * share),
      colour: mix(palette.Sand, i % 2 ? palette.Bark : palette.Cream, i % 2 ? 0.09 : 0.12),
      play: 0.3,
    })),
    trees: treesRound(11, radius + 13),
    bare: sand,
    starts: startsOf(code, teams, radius - 5),
    furnish(builder) {
      builder.add(floorRing([0, 0], radius * 0.42, radius * 0.42 + 0.22, palette.Cream));
      for (const [team, home] of homes.entries())
        builder.add(
          floorRing(home, 2.9, 3.14, mix(palette.Sand, teamColours[team] ?? palette.Plum, 0.5), 0.045),
        );
      if (code !== waterFight) builder.stand(stoneWall(size * 0.22, 2.2, 0.9), [0, 0]);
      const pieces = Math.round(size / 2);
      const long = 2 * radius * Math.tan(Math.PI / pieces);
      for (const spot of ring(pieces, radius + 0.4))
        builder.stand(stoneWall(long + 0.1, 0.9, 0.7, true), spot, { turn: towards(spot, [0, 0]) });
      // The benches stand behind the stones, but not behind whoever arrives: there is his camera.
      const gaps = teams > 2 ? homes.map((_, i) => (i + 0.5) / teams) : [0.18, 0.32, 0.68, 0.82];
      for (const [i, share] of gaps.entries()) {
        const angle = Math.PI * (1 + 2 * share);
        const spot: Spot = [Math.sin(angle) * (radius + 5.2), Math.cos(angle) * (radius + 5.2)];
        const guests = benches(
          i + code,
          Math.min(9, radius * 0.4),
          teamColours[Math.round(share * teams) % teams],
        );
        builder.stand(guests, spot, { turn: towards(spot, [0, 0]) });
      }
      for (let team = 0; team < teams; team++) {
        const colour = teamColours[team] ?? palette.Plum;
        for (const side of [-1, 1]) {
          const angle = Math.PI + (team / teams) * Math.PI * 2 + (side * 4.4) / radius;
          const spot: Spot = [Math.sin(angle) * (radius + 1.5), Math.cos(angle) * (radius + 1.5)];
          builder.stand(banner(colour, palette.Cream), spot, { turn: towards(spot, [0, 0]) });
        }
      }
    },
  });
  return field.write();
}

export const recipe: Recipe = {
  name: "arenas",
  async make(out) {
    for (const [code, size] of Object.entries(sizes))
      out.write(`assets/maps/m${code}.glb`, await makeArena(Number(code), size));
  },
};
