// The bat's passives by what they do.

// biome-ignore format: one passive a line
export const passives = {
  tripleBolt:     103,
  /** The highest one counts. */
  charge:         [111, 112, 113],
  /** Counted in any order. */
  amplify:        [251, 252, 253, 254],
  /** Of these two lists the highest that is learned counts. */
  stacking:       [263, 264],
  illusion:       [361, 362, 363],
  massMimic:      373,
  trueCopies:     401,
  demonBane:      402,
  distantOrb:     403,
  demonGaze:      412,
  deepDissolute:  422,
  chiroptophobia: 423,
  massCast:       431,
  deepCurse:      432,
  freeSwitch:     433,
  deepDreams:     443,
} as const;
