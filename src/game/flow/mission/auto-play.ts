// The AUTO button, and the game that goes on under it while the page is hidden.
import { autoButton } from "../../../core/input-names";
import { Settings } from "../../../core/settings";
import { translate } from "../../../core/text";
import type { Client } from "../client";

/** Milliseconds. A shorter stand isn't worth a word; a longer one is told in minutes. */
const noticedStall = 10_000;
const longStall = 90_000;

export const sayForAuto = ({ chat }: Client, text: string): void =>
  chat?.system(translate("[ออโต้] {text}", { text }));

/** On, and not paused. */
export const isAutoPlaying = ({ state: { mission } }: Client): boolean =>
  mission?.auto?.on === true && !mission.auto.paused;

function pressAuto(client: Client): void {
  const { state, chat } = client;
  const auto = state.mission?.auto;
  if (!auto) return;
  if (auto.resume()) {
    chat?.system(translate("ออโต้ทำต่อ"));
    return;
  }
  auto.set(!auto.on);
  chat?.system(
    translate(auto.on ? "เปิดออโต้ (เดิน โจมตี หรือใช้ช่องลัดเองเพื่อพักออโต้ กดปุ่ม {auto} อีกครั้งเพื่อทำต่อ)" : "ปิดออโต้", {
      auto: autoButton(),
    }),
  );
}

function frozeText(stall: number): string {
  if (stall < noticedStall) return "";
  const time =
    stall < longStall
      ? translate("{n} วินาที", { n: Math.round(stall / 1000) })
      : translate("{n} นาที", { n: Math.round(stall / 60_000) });
  return translate("เบราว์เซอร์หยุดเกมไว้ประมาณ {time} ระหว่างพับจอ", { time });
}

function welcomeBack(client: Client, froze: string): string {
  const { mission, repeating } = client.state;
  if (isAutoPlaying(client) || repeating) return froze && translate("{froze}: ออโต้ทำต่อจากตรงนี้แล้ว", { froze });
  const why = mission?.auto?.paused;
  if (!why) return "";
  const auto = autoButton();
  return froze
    ? translate("{froze}: ออโต้หยุดชั่วคราว ({why}) กดปุ่ม {auto} เพื่อทำต่อ", { froze, why, auto })
    : translate("ระหว่างพับจอ ออโต้หยุดชั่วคราว ({why}) กดปุ่ม {auto} เพื่อทำต่อ", { why, auto });
}

/** Once, for the page's life. */
export function startAutoPlay(client: Client): void {
  const { engine, hud, state } = client;
  let ranWhenHidden = false;
  hud.onAuto = () => pressAuto(client);
  engine.background = () => Settings.autoHidden && (state.mission?.auto?.on === true || state.repeating);
  document.addEventListener("visibilitychange", () => {
    const stall = engine.takeStall();
    const isBack = !document.hidden && ranWhenHidden && Settings.autoHidden;
    ranWhenHidden = document.hidden && (isAutoPlaying(client) || state.repeating);
    const text = isBack && welcomeBack(client, frozeText(stall));
    if (!text) return;
    hud.gameMessage(text);
    sayForAuto(client, text);
  });
}
