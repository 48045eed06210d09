// The tuning numbers that several parts of a mission share. Seconds and metres.

/** Between two mounted attacks; also the pause after a swing whose timeline names none. */
export const attackGap = 0.55;
/** Of a normal attack, before statuses, where the race has no reach of its own. */
export const baseReach = 2.6;
/** From a knock-down to the start of the get-up clip, and from there to the end of the knock-down. */
export const getUpDelay = 3;
export const koLockExtra = 1;
/** Another player who was knocked down stands up by himself after this. */
export const remoteRecoverDelay = 4;
export const targetRange = 40;
export const maxSp = 100;

/** The statuses that each break takes off. */
export const breakStripLists: Readonly<Record<string, readonly string[]>> = {
  powerBreak: ["atkUp", "valor", "enrage", "comboPlus", "damagePlus"],
  armorBreak: [
    "defUp",
    "ironShield",
    "diamondShield",
    "perfectShield",
    "bubbleShield",
    "hardenSkin",
    "salvation",
    "iceShield",
    "reverse",
    "repel",
  ],
};
