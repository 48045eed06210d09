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
  slotEmpty: ["ไม่มีไอเทมในช่องนั้นแล้ว", "There is nothing in that slot any more"],
  pageClosed: ["กระเป๋าหน้านั้นยังล็อกอยู่", "That page of the bag is still locked"],
  cannotSplit: ["แบ่งกองนี้ไม่ได้", "That stack can't be split like that"],
  itemLocked: ["ไอเทมนี้ถูกล็อกอยู่", "That item is locked"],
  itemInUse: [
    "ไอเทมนี้มีตัวละครใช้อยู่ ถอดออกก่อนจึงจะทิ้งได้",
    "A character is using that item: take it off before you throw it away",
  ],
  cannotWear: ["ตัวละครนี้สวมไอเทมชิ้นนี้ไม่ได้", "This character can't wear that piece"],
  cannotUse: ["ตอนนี้ใช้ไอเทมนี้ไม่ได้", "That item can't be used now"],
  recipeKnown: ["เรียนสูตรนี้ไปแล้ว", "You know that recipe already"],
  atTheMost: ["ถึงขีดสูงสุดแล้ว ไอเทมยังอยู่ในกระเป๋า", "That is at its limit already: the item stays in your bag"],
  bagFull: ["ต้องมีช่องว่างในกระเป๋า 1 ช่อง", "You need a free slot in your bag"],
  prize: ["ได้รับ {name}", "You got {name}"],
  questRunning: ["รับเควสได้ทีละหนึ่งเควสเท่านั้น", "You can have only one quest at a time"],
  questNotOffered: ["เควสนี้ไม่ได้อยู่บนกระดาน", "That quest is not on the board"],
  questUnfinished: ["เควสนี้ยังทำไม่ครบ", "That quest is not done yet"],
  questItemsMissing: [
    "ของที่ต้องส่งยังไม่ครบ หรือมีตัวละครใช้อยู่",
    "Something that the quest asks for is missing, or is being worn",
  ],
  questItemLocked: [
    "ของที่ต้องส่งถูกล็อกอยู่ ปลดล็อกก่อน",
    "Something that the quest asks for is locked: unlock it first",
  ],
  itemOffered: ["ของชิ้นนี้อยู่ในการแลกเปลี่ยน เอาออกก่อน", "That is part of your trade: take it out first"],
  tradeNoRoom: ["กระเป๋าของฝ่ายหนึ่งมีที่ไม่พอ", "One of the two bags has too little room"],
  noJil: ["Jil ไม่พอ", "Not enough Jil"],
  mixerRests: ["เครื่องยังไม่พร้อม ลองใหม่อีกครู่", "The mixer needs a moment"],
  mixed: ["ได้รับ {name}!", "You got {name}!"],
} as const satisfies Record<string, Line>;

export type LineLanguage = "en" | "th";
export type LineName = keyof typeof lines;

export const lineText = (
  name: LineName,
  language: LineLanguage,
  values: Record<string, string> = {},
): string =>
  lines[name][language === "en" ? 1 : 0].replace(/\{(\w+)\}/g, (whole, key: string) => values[key] ?? whole);
