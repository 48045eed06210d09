// Keeps the snapshot of a running mission on this device and with the server, and picks the copy to resume from.
import { realClock, serverTime } from "../../core/clock";
import type { Outside } from "../../core/read";
import { safeLocalStorage } from "../../core/storage";
import { jsonOf } from "../../net/replies";
import type { GameSession } from "../../net/session/session";
import type { PendingMission } from "../../net/session/session-mission";
import { readSnapshot } from "./snapshot";
import type { MissionSnapshot } from "./types";

/** Milliseconds. */
const saveEvery = 3000;
const sameTextAfter = 60_000;
const oldest = 20 * 60_000;
const savesPerSend = 3;
/** What the server takes, in characters, and what a text on the wire can hold, in bytes. */
const mostCharacters = 30_000;
const mostBytes = 32_000;

export interface ResumableRun {
  readonly held: boolean;
  canResume(): boolean;
  snapshot(): MissionSnapshot;
}

const keyOf = (uid: number): string => `brm.resume.${uid}`;

export function saveResumeLocal(uid: number, record: MissionSnapshot): void {
  safeLocalStorage.set(keyOf(uid), JSON.stringify(record));
}

export const loadResumeLocal = (uid: number): Outside => jsonOf(safeLocalStorage.get(keyOf(uid)));

export function dropResumeLocal(uid: number): void {
  safeLocalStorage.remove(keyOf(uid));
}

/** The newer of the two copies that belong to the waiting mission and are young enough; the local one at a tie. */
export function pickResume(
  offer: Pick<PendingMission, "gameId" | "code" | "cid" | "snapshot">,
  local: Outside,
): MissionSnapshot | null {
  const fits = (copy: MissionSnapshot | null): copy is MissionSnapshot =>
    copy !== null &&
    copy.gameId === offer.gameId &&
    copy.code === offer.code &&
    copy.cid === offer.cid &&
    serverTime() - copy.at < oldest;
  const copies = [local, jsonOf(offer.snapshot)].map(readSnapshot).filter(fits);
  return copies.sort((a, b) => b.at - a.at)[0] ?? null;
}

/** A snapshot that can't be made is no reason to stop playing. */
export function snapshotOf(run: ResumableRun): MissionSnapshot | null {
  try {
    return run.snapshot();
  } catch (error) {
    console.warn("[resume] snapshot", error);
    return null;
  }
}

export interface SaverOptions {
  readonly session: Pick<GameSession, "uid" | "saveRun">;
  getRun(): ResumableRun | null;
}

/** For the page's life. */
export function startResumeSaver({ session, getRun }: SaverOptions): void {
  let saved: { readonly run: ResumableRun; readonly uid: number } | null = null;
  let sent = { text: "", at: 0 };
  let steps = 0;

  function send(text: string): void {
    if (text === sent.text && realClock.now() - sent.at < sameTextAfter) return;
    if (text.length > mostCharacters || new TextEncoder().encode(text).length > mostBytes) return;
    sent = { text, at: realClock.now() };
    session.saveRun(text);
  }

  function save(withServer: boolean): void {
    const run = getRun();
    const { uid } = session;
    if (!run?.canResume() || !uid) {
      if (saved && (saved.run !== run || !run.canResume())) {
        dropResumeLocal(saved.uid);
        saved = null;
      }
      return;
    }
    const record = run.held ? null : snapshotOf(run);
    if (!record) return;
    saved = { run, uid };
    saveResumeLocal(uid, record);
    if (withServer) send(JSON.stringify(record));
  }

  realClock.setInterval(() => save(++steps % savesPerSend === 0), saveEvery);
  addEventListener("pagehide", () => save(true));
  document.addEventListener("visibilitychange", () => {
    if (document.hidden) save(true);
  });
}
