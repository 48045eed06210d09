// What the sections of the account window get from it, and what they are built from.

import type { CharacterSlot } from "../../../game/rules/characters/characters";
import { isConnectionError } from "../../../net/replies";
import type { GameSession } from "../../../net/session/session";
import type { AccountReply } from "../../../net/session/session-base";
import { makeAccountInput } from "../../account/fields";
import { actionButton, makeElement } from "../../kit/elements";
import { onEnter } from "../shared/form-window";

export interface AccountOptions {
  readonly session: Pick<GameSession, "account" | "askDeletion" | "whenBack">;
  /** A member of the staff may look like one. */
  readonly gm: boolean;
  /** For a guest who may not play on before he has bound his account. */
  readonly forced: { readonly slots: readonly CharacterSlot[]; onLogout(): void } | null;
  /** The guest's password where the log-in was by a ticket; null where the session holds it. */
  guestPassword(): Promise<string | null>;
  onBound(id: string, password: string): void;
  onPassword(password: string): void;
  onDisplay(name: string): void;
}

export interface AccountForm {
  readonly options: AccountOptions;
  readonly closed: boolean;
  /** Of a window that has closed, a toast. */
  note(text: string, bad?: boolean): void;
  /** Reads the account's state again, and draws it. */
  load(): Promise<void>;
  close(): void;
}

/** Enter in one of its fields presses the section's first button. */
export function section(title: string, text: string, ...parts: (HTMLElement | null | false)[]): HTMLElement {
  const box = makeElement("section", "acc-sec");
  box.append(makeElement("h3", null, title));
  if (text) box.append(makeElement("p", "gmsub", text));
  box.append(...parts.flatMap((part) => part || []));
  for (const field of box.querySelectorAll<HTMLElement>(".acc-in"))
    onEnter(field, () => box.querySelector("button")?.click());
  return box;
}

export const sendButton = (text: string, press: () => Promise<void>, className = "gold"): HTMLButtonElement =>
  actionButton(text, () => void press(), className);

/**
 * The request's result. Without an answer it may have been carried out all the same: then `findOut` asks for that, after a
 * lost line on the next one.
 */
export async function resultOf(
  { options: { session } }: AccountForm,
  request: Promise<AccountReply>,
  findOut: () => Promise<boolean>,
): Promise<Pick<AccountReply, "ret">> {
  try {
    return await request;
  } catch (error) {
    if (isConnectionError(error) && (await session.whenBack()) && (await findOut())) return { ret: 1 };
    throw error;
  }
}

/** The button rests while its request is out. Null when no answer came. */
export async function sendBy<Reply>(
  button: HTMLButtonElement,
  request: Promise<Reply>,
): Promise<Reply | null> {
  button.disabled = true;
  const reply = await request.catch(() => null);
  button.disabled = false;
  return reply;
}

/** Makes a button ask once more; any change in the fields takes the question back. */
export function twoPresses(button: HTMLButtonElement, fields: readonly (HTMLElement | null)[]) {
  const label = button.textContent;
  function disarm(): void {
    button.classList.remove("ask");
    button.textContent = label;
  }
  for (const field of fields) field?.addEventListener("input", disarm);
  return {
    disarm,
    /** False when it was armed already. */
    arm(question: string): boolean {
      if (button.classList.contains("ask")) return false;
      button.classList.add("ask");
      button.textContent = question;
      return true;
    },
  };
}

export const newPasswordInput = (placeholder: string): HTMLInputElement =>
  Object.assign(makeAccountInput(placeholder, "password", "new-password"), { maxLength: 72 });

export const passwordInput = (placeholder: string): HTMLInputElement =>
  makeAccountInput(placeholder, "password", "current-password");

export function clear(...fields: (HTMLInputElement | null)[]): void {
  for (const field of fields) if (field) field.value = "";
}
