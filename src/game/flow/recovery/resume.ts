// Brings the player back after the page was loaded again: the tab keeps a ticket and the place where he was.

import { realClock } from "../../../core/clock";
import { recordOr, textOr } from "../../../core/read";
import { useAccountSettings } from "../../../core/settings";
import { tabStore } from "../../../core/storage";
import { translate } from "../../../core/text";
import { endSilentLine } from "../../../net/ask-again";
import { refusals, subs } from "../../../net/codes";
import { messageOf } from "../../../net/error-text";
import { LoginError } from "../../../net/session/session-base";
import type { Client, ResumeFlow, Whereabouts } from "../client";
import { pageInput } from "../page/page-elements";
import { showLoading } from "../page/screens";
import { offerResume, showListAfterFailure } from "./resume-offer";
import { returnToPlace } from "./return-to-place";
import { currentWhere, readWhere } from "./whereabouts";

interface ResumeRecord {
  /** The server that gave the ticket. */
  readonly ws: string;
  readonly name: string;
  readonly ticket: string;
  readonly where: Whereabouts | null;
}

const storageKey = "brm.resume";
/** Between two tries to spend the ticket. */
const longestPause = 4000;
/** Refusals that the player should read. */
const toldRefusals: readonly number[] = [refusals.logIn.kicked, refusals.logIn.deletion];

function readResumeRecord(): ResumeRecord | null {
  try {
    const { ws, name, ticket, where } = recordOr(JSON.parse(tabStore.get(storageKey) ?? "null"));
    if (!textOr(ticket)) return null;
    return { ws: textOr(ws), name: textOr(name), ticket: textOr(ticket), where: readWhere(where) };
  } catch {
    return null;
  }
}

export function makeResume(client: Client): ResumeFlow {
  const { session, state } = client;

  function saveResumeRecord(where: Whereabouts | null = readResumeRecord()?.where ?? null): void {
    if (!session.resume) return;
    const record: ResumeRecord = {
      ws: session.net.address,
      name: state.login,
      ticket: session.resume,
      where,
    };
    tabStore.set(storageKey, JSON.stringify(record));
  }

  function clearResumeRecord(): void {
    session.resume = null;
    tabStore.remove(storageKey);
  }

  function keepResumeRecord(): void {
    session.onTicket = () => saveResumeRecord();
    const save = (): void => {
      // Whoever loads the page again on his way somewhere still wants to get there.
      if (session.uid !== 0) saveResumeRecord(state.destination ?? currentWhere(client));
    };
    addEventListener("pagehide", save);
    document.addEventListener("visibilitychange", () => {
      if (document.hidden) save();
    });
  }

  /** Silence leaves the ticket good, until a later request on the same line shows that its answer has come. */
  async function spendTicket(ticket: string): Promise<void> {
    for (let pause = 1000; ; pause *= 2) {
      try {
        await client.flow.connectOnce();
        await session.logIn("#resume", ticket);
        return;
      } catch (error) {
        if (error instanceof LoginError || pause > longestPause) throw error;
        session.close();
      }
      await realClock.wait(pause);
    }
  }

  async function comeBack({ name, ticket, where }: ResumeRecord): Promise<void> {
    showLoading(translate("กำลังกลับเข้าเกม..."));
    try {
      await spendTicket(ticket);
    } catch (error) {
      const isRefused = error instanceof LoginError;
      const told = isRefused && toldRefusals.includes(error.code);
      if (isRefused) clearResumeRecord();
      client.flow.showLogIn(told ? error.message : translate("กรุณาเข้าสู่ระบบอีกครั้ง"));
      if (name) pageInput("user").value = name;
      return;
    }
    state.login = name;
    if (name) useAccountSettings(name);
    saveResumeRecord(null);
    await goBack(where);
  }

  async function goBack(where: Whereabouts | null): Promise<void> {
    let slotsRead = false;
    // A line that breaks on the way must not make the page forget where to.
    state.destination = where && { ...where, from: null };
    try {
      const account = await session.account(subs.account.state).catch(() => null);
      state.slots = await session.characters();
      slotsRead = true;
      const place = state.slots.findIndex(({ empty, cid }) => !empty && cid === where?.cid);
      const mustBind = Boolean(account?.guest && account.mustBind);
      if (where && !mustBind && (await returnToPlace(client, place, where)) !== "failed") return;
      state.destination = null;
      await client.flow.showCharacterList(state.slots);
      if (mustBind) await client.flow.openForcedAccount(true);
      await offerResume(client);
    } catch (error) {
      // After a lost line, or one that has fallen silent, the recovery goes on from here.
      endSilentLine(session, error);
      if (session.net.state !== "ok") return;
      console.error("[reload]", error);
      state.destination = null;
      if (slotsRead) await showListAfterFailure(client, error).catch(() => client.flow.showLogIn(""));
      else client.flow.showLogIn(messageOf(error));
    }
  }

  function resumeAfterReload(): boolean {
    const saved = readResumeRecord();
    if (saved?.ws !== session.net.address) return false;
    void comeBack(saved);
    return true;
  }

  return { saveResumeRecord, clearResumeRecord, keepResumeRecord, resumeAfterReload };
}
