// What the life altar and the message board ask of a player.

/** In the order of the altar's list. */
export const altarTowns: readonly number[] = [51, 52, 54, 30, 56];
export const altarFee = 100;

export const postFee = 50;
export const longestPost = 80;
