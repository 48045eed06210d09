// Where things stand in the missions of bosses and towers, for their maps and their scripts alike.

export const orchard = {
  start: [0, -40],
  /** The wild ones, group by group; the near ones are the mild ones. */
  // biome-ignore format: a group a line
  wild: [
    ["StingBug", -3, -14], ["StingBug", 1, -11], ["StingBug", 4, -15],
    ["StingBug", -14, -1], ["StingBug", -17, -3], ["StingBug", -13, -5],
    ["Mupo1", -24, -40], ["SmashBall", 15, -35], ["IronBall", 19, -33], ["Snowman", -21, -29],
    ["StingNest", -24, -12], ["RockBug", 38, -6], ["ZapperPipe", 42, -22],
    ["YardBug", 0, 14], ["YardFail", 24, 8], ["StingDune", -27, 12],
    ["ReefBug", 44, 22], ["SkyBug", 20, 42], ["Ewiniar", -12, 42], ["LavuYard", -44, 30],
  ],
} as const;

const roadRadius = 72;

/** A place on the road that leads round the hill, by its stations, which lie 55 m apart; `aside` is toward the hill. */
export function onRoad(station: number, aside = 0): readonly [x: number, z: number] {
  const angle = Math.PI - (station * Math.PI) / 4;
  return [Math.sin(angle) * (roadRadius - aside), Math.cos(angle) * (roadRadius - aside)];
}

/** The tower reaches 40 m: as far as the king's first steps, and never to the camp. */
export const lampCamp = {
  start: [-3, -37],
  lamp: [0, -32],
  guard: [3, -29],
  king: [0, 8],
  tower: [9, 40],
} as const;
