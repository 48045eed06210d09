// The site's top-up page, which hands out Jil for trying things to whoever knows an account's password.
import type { IncomingMessage, ServerResponse } from "node:http";
import { ownValue } from "../../../src/core/read";
import { provePassword } from "../accounts/guess-limit";
import { hasRoomFor, intoPurse } from "../game/purse";
import { pushMoney } from "../game/pushes";
import type { Realm } from "../realm";
import { siteHtml } from "../site";
import { isOwnOrigin } from "../sockets";
import type { LineLanguage } from "../texts";

const mostJil = 100_000;
const longestForm = 1000;

const words = {
  title: ["เติม Jil (ทดสอบ)", "Top Up Jil (Test)"],
  about: [
    "เซิร์ฟเวอร์นี้แจก Jil สำหรับทดลองเล่น ไม่มีการเก็บเงิน",
    "This server hands out Jil for trying things. Nothing is charged.",
  ],
  id: ["ไอดี", "ID"],
  password: ["รหัสผ่าน", "Password"],
  send: ["เติม Jil", "Top Up"],
} as const;

const results = {
  done: ["เติม Jil แล้ว กลับไปที่เกมได้เลย", "The Jil has arrived. You can go back to the game."],
  wrong: ["ไอดีหรือรหัสผ่านไม่ถูกต้อง หรือพิมพ์ผิดหลายครั้งเกินไป", "Wrong ID or password, or too many wrong tries."],
  amount: ["เติมได้ครั้งละ 1 ถึง 100,000 Jil", "A top-up is 1 to 100,000 Jil."],
} as const;

function formPage(language: LineLanguage, result: string): string {
  const pick = (texts: readonly [string, string]): string => texts[language === "en" ? 1 : 0];
  const told = ownValue<readonly [string, string]>(results, result);
  const field = (label: string, attributes: string): string =>
    `<p><label>${label}<br><input required ${attributes}></label></p>`;
  const parts = [
    `<p>${pick(words.about)}</p>`,
    told ? `<p role="status"><b>${pick(told)}</b></p>` : "",
    '<form method="post" action="topup">',
    field(pick(words.id), 'name="id" autocomplete="username" autocapitalize="off"'),
    field(pick(words.password), 'name="password" type="password" autocomplete="current-password"'),
    field("Jil", `name="jil" type="number" min="1" max="${mostJil}" value="1000"`),
    `<button>${pick(words.send)}</button></form>`,
  ];
  return siteHtml(language, pick(words.title), parts.join(""));
}

async function topUp(realm: Realm, address: string, form: URLSearchParams): Promise<keyof typeof results> {
  const jil = Number(form.get("jil"));
  if (!Number.isInteger(jil) || jil < 1 || jil > mostJil) return "amount";
  const account = realm.store.byId(form.get("id") ?? "");
  if (!account || account.guest) return "wrong";
  const { password } = account;
  const proof = await provePassword(realm, address, account, form.get("password") ?? "");
  if (proof !== "right" || account.password !== password) return "wrong";
  if (!hasRoomFor(account, "jil", jil)) return "amount";
  intoPurse(account, "jil", jil);
  realm.store.moved();
  realm.store.settle();
  const session = realm.sessionOf(account);
  if (session) pushMoney(session);
  return "done";
}

export function answerTopUp(
  realm: Realm,
  request: IncomingMessage,
  response: ServerResponse,
  language: LineLanguage,
): void {
  if (request.method !== "POST") {
    const result = new URLSearchParams(request.url?.split("?")[1]).get("result") ?? "";
    response.writeHead(200, { "Content-Type": "text/html; charset=utf-8" }).end(formPage(language, result));
    return;
  }
  if (!isOwnOrigin(request)) {
    response.writeHead(403).end();
    return;
  }
  let form = "";
  request.on("data", (part: Buffer) => {
    form += part;
    if (form.length > longestForm) request.destroy();
  });
  request.on("end", () =>
    topUp(realm, request.socket.remoteAddress ?? "", new URLSearchParams(form)).then(
      // The result is a page of its own, so that reloading it tops nothing up.
      (result) => response.writeHead(303, { Location: `topup?result=${result}` }).end(),
      () => response.destroy(),
    ),
  );
}
