// What a letter between players costs and holds.

/** In Gil. */
export const mailPostage = 100;
export const mostAttachments = 5;
