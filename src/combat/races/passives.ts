// The passives that are the same in every race's tree. What a race has of its own stands in its folder. `game/rules/`, which
// can't import these, asks for some by number: for what a character carries, what he pays, and what his laboratory makes.

// biome-ignore format: one passive a line
export const sharedPassives = {
  /** One more blow each in the normal attack. A race with fewer blows has something else in the later places. */
  combo:       [101, 102, 103, 104],
  /** Without it there is no charged attack. */
  firstCharge: 111,
  /** It makes the charged attack better, each race's in its own way. */
  deepCharge:  411,
  /** Skills cost half as many skill points. */
  lightBreath: 404,
  /** Skills cost less mana. */
  clearMind:   414,
  /** Skills are ready sooner. */
  quickHand:   424,
  /** Ten points on every stat. */
  mastery:     441,
} as const;
