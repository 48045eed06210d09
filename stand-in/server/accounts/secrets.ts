// Passwords and delete codes as salted hashes, and tickets that can't be guessed. Nothing here is ever logged.
import { createHash, randomBytes, scrypt, scryptSync, timingSafeEqual } from "node:crypto";

const keyLength = 32;
const newSalt = (): string => randomBytes(16).toString("base64url");
const saltAndKey = (salt: string, key: Buffer): string => `${salt}.${key.toString("base64url")}`;

/** Slow on purpose, so it runs on another thread: the game goes on meanwhile. */
const derive = (secret: string, salt: string): Promise<Buffer> =>
  new Promise((done, fail) =>
    scrypt(secret.normalize("NFC"), salt, keyLength, (error, key) => (error ? fail(error) : done(key))),
  );

export async function hashSecret(secret: string): Promise<string> {
  const salt = newSalt();
  return saltAndKey(salt, await derive(secret, salt));
}

/** For the start and the console, where no player is kept waiting. */
export function hashSecretNow(secret: string): string {
  const salt = newSalt();
  return saltAndKey(salt, scryptSync(secret.normalize("NFC"), salt, keyLength));
}

/** An empty hash belongs to somebody whom no secret lets in. */
export async function matchesSecret(secret: string, hash: string): Promise<boolean> {
  const [salt, wanted] = hash.split(".");
  return !!salt && !!wanted && timingSafeEqual(await derive(secret, salt), Buffer.from(wanted, "base64url"));
}

export const newTicket = (): string => randomBytes(24).toString("base64url");

/** Tickets are long and random, so a plain hash keeps them: the state file alone lets nobody in. */
export const hashTicket = (ticket: string): string => createHash("sha256").update(ticket).digest("base64url");

/** A password to be read from a console and typed: no letters that look alike. */
export const newPassword = (): string =>
  Array.from(randomBytes(12), (byte) => "abcdefghjkmnpqrstuvwxyz23456789"[byte % 31]).join("");
