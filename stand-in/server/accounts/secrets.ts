// Passwords and delete codes as salted hashes, and tickets that can't be guessed. Nothing here is ever logged.
import { createHash, randomBytes, scryptSync, timingSafeEqual } from "node:crypto";

const derive = (secret: string, salt: string): Buffer => scryptSync(secret.normalize("NFC"), salt, 32);

export function hashSecret(secret: string): string {
  const salt = randomBytes(16).toString("base64url");
  return `${salt}.${derive(secret, salt).toString("base64url")}`;
}

/** An empty hash belongs to somebody whom no secret lets in. */
export function matchesSecret(secret: string, hash: string): boolean {
  const [salt, wanted] = hash.split(".");
  return !!salt && !!wanted && timingSafeEqual(derive(secret, salt), Buffer.from(wanted, "base64url"));
}

export const newTicket = (): string => randomBytes(24).toString("base64url");

/** Tickets are long and random, so a plain hash keeps them: the state file alone lets nobody in. */
export const hashTicket = (ticket: string): string => createHash("sha256").update(ticket).digest("base64url");

/** A password to be read from a console and typed: no letters that look alike. */
export const newPassword = (): string =>
  Array.from(randomBytes(12), (byte) => "abcdefghjkmnpqrstuvwxyz23456789"[byte % 31]).join("");
