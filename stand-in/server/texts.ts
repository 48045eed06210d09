// What the server itself tells players, in the two languages of the accounts.

type Line = readonly [thai: string, english: string];

export const lines = {
  takenOver: ["บัญชีนี้เข้าเล่นจากที่อื่นแล้ว", "This account is now playing somewhere else"],
  deletionAsked: ["รับคำขอลบบัญชีแล้ว", "The account will be deleted as you asked"],
  kicked: ["ทีมงานเชิญคุณออกจากเกม", "The staff removed you from the game"],
  nobody: ["ไม่พบผู้เล่นชื่อ {name}", "There is no player called {name}"],
  offline: ["{name} ไม่ได้ออนไลน์", "{name} is not online"],
  noGuild: ["คุณยังไม่มีกิลด์", "You are in no guild"],
  noTeam: ["คุณยังไม่มีทีม", "You are in no team"],
  tooFast: ["ประกาศถึงทุกคนได้ทุก 5 วินาที", "You can speak to the world once in 5 seconds"],
  noCommand: ["ไม่มีคำสั่ง {name}", "There is no command {name}"],
} as const satisfies Record<string, Line>;

export type LineLanguage = "en" | "th";
export type LineName = keyof typeof lines;

export const lineText = (
  name: LineName,
  language: LineLanguage,
  values: Record<string, string> = {},
): string =>
  lines[name][language === "en" ? 1 : 0].replace(/\{(\w+)\}/g, (whole, key: string) => values[key] ?? whole);
