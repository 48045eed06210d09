// The passives that are the same in every race's tree. What a race has of its own stands in its folder.

// biome-ignore format: one passive a line
export const sharedPassives = {
  /** One more blow each in the normal attack. In the place of a blow that a race doesn't have stands something else. */
  combo:       [101, 102, 103, 104],
  /** The one gives the charged attack, the other crowns it. */
  firstCharge: 111,
  deepCharge:  411,
  /** Skills cost fewer skill points, or less mana, or are ready sooner. */
  lightBreath: 404,
  clearMind:   414,
  quickHand:   424,
  /** Ten points on every stat. */
  mastery:     441,
} as const;
