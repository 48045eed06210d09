// What an error has to say to the player.

export const messageOf = (error: unknown): string => (error instanceof Error ? error.message : String(error));
