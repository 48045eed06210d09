// What the server itself tells players, in the two languages of the accounts.

type Line = readonly [thai: string, english: string];

/**
 * Each entry holds the Thai text first and the English second, and lineText picks by that
 * position, so swapping the two would show the wrong language without a type error. `satisfies`
 * checks that both texts are there, while `as const` keeps the exact texts as types. A word in
 * braces is a slot for lineText to fill. Both languages draw on the same values, so a slot needs
 * the same spelling in both, though its place in the sentence may differ. Spaces count: byMail
 * begins with one and nothing here trims it.
 */
const lines = {
  takenOver: ["บัญชีนี้เข้าเล่นจากที่อื่นแล้ว", "This account is now playing somewhere else"],
  deletionAsked: ["รับคำขอลบบัญชีแล้ว", "The account will be deleted as you asked"],
  kicked: ["ทีมงานเชิญคุณออกจากเกม", "The staff removed you from the game"],
  nobody: ["ไม่พบผู้เล่นชื่อ {name}", "There is no player called {name}"],
  offline: ["{name} ไม่ได้ออนไลน์", "{name} is not online"],
  noGuild: ["คุณยังไม่มีกิลด์", "You are not in a guild"],
  noTeam: ["คุณยังไม่มีทีม", "You are not in a party"],
  tooFast: ["ประกาศถึงทุกคนได้ทุก 5 วินาที", "You can speak to everybody once every 5 seconds"],
  noCommand: ["ไม่มีคำสั่ง {name}", "There is no command {name}"],
  noRight: ["บัญชีนี้ใช้คำสั่ง {name} ไม่ได้", "This account may not use {name}"],
  commandUsage: ["วิธีใช้: {name} {takes}", "Use it like this: {name} {takes}"],
  notInMatch: ["ใช้ {name} ในการแข่ง PvP ไม่ได้", "{name} can't be used in a PvP match"],
  onlyInMission: ["ใช้ {name} ได้เฉพาะในภารกิจ", "{name} works only in a mission"],
  noSuchItem: ["ไม่มีไอเทมรหัสนี้", "No item has that code"],
  noSuchQuest: ["ไม่มีเควสนี้", "There is no such quest"],
  noPetOut: ["พาสัตว์เลี้ยงออกมาก่อน", "Take a pet out first"],
  unpaid: [
    "ใช้หายตัวหรืออมตะในภารกิจนี้ จึงไม่ได้รับรางวัล",
    "No reward: you were invisible or invincible in this mission",
  ],
  renamed: ["ทีมงานเปลี่ยนชื่อ {old} เป็น {name}", "The staff renamed {old} to {name}"],
  newLetter: ["มีจดหมายใหม่จาก {name}", "New mail from {name}"],
  bagDesk: ["กระเป๋า", "Bag"],
  pageGone: ["ของจากกระเป๋าหน้า 4", "From the bag's fourth page"],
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
  tradePurseFull: ["กระเป๋าเงินของฝ่ายหนึ่งใส่ Gil เพิ่มขนาดนั้นไม่ได้", "One of the two can't hold that much Gil"],
  byMail: [" (กระเป๋าเต็ม ส่งทางจดหมาย)", " (bag full: sent by mail)"],
  mallBought: ["ซื้อ {item} ด้วย {jil} Jil แล้ว", "Bought {item} for {jil} Jil"],
  marketListed: ["ลงขาย {item} แล้ว ค่าลงขาย {gil} Gil", "Listed {item} for a fee of {gil} Gil"],
  marketBought: ["ซื้อ {item} ด้วย {gil} Gil แล้ว", "Bought {item} for {gil} Gil"],
  marketCancelled: ["ยกเลิกการขาย {item} แล้ว", "Took {item} off the Market"],
  marketRemoved: ["นำ {item} ออกจากตลาดแล้ว", "Removed {item} from the Market"],
  marketClaimed: ["รับของจากช่องรับของแล้ว", "Collected"],
  marketOrdered: ["ตั้งรับซื้อ {item} แล้ว จ่าย {gil} Gil", "Ordered {item} and paid {gil} Gil"],
  marketFilled: ["ขาย {item} ได้ {gil} Gil", "Sold {item} for {gil} Gil"],
  marketOrderCancelled: [
    "ยกเลิกใบรับซื้อ {item} คืนมัดจำ {gil} Gil",
    "Cancelled the order for {item}: {gil} Gil back",
  ],
  boxSold: ["ขาย {name} ได้", "Sold: {name}"],
  boxFilled: ["ได้ {name} จากใบรับซื้อ", "From your buy order: {name}"],
  boxCancelled: ["ยกเลิก {name}", "Cancelled: {name}"],
  boxExpired: ["{name} หมดเวลา", "Time ran out: {name}"],
  boxRemoved: ["ทีมงานนำ {name} ออก", "Removed by the staff: {name}"],
  eventDesk: ["ฝ่ายกิจกรรม", "Events desk"],
  eventPrize: ["รางวัลกิจกรรม", "Event prize"],
  eventSoon: ["กิจกรรม {name} จะเริ่มในอีก {m} นาที", "{name} begins in {m} min"],
  duelFound: ["พบคู่ต่อสู้แล้ว", "Opponent found"],
  duelOffQueue: ["คุณไม่ได้อยู่ในคิวดวลแล้ว", "You are no longer in the duel queue"],
  seasonPrize: ["รางวัลฤดูกาลดวล", "Duel season prize"],
  seasonPaid: [
    "อันดับ {place} ระดับ {tier}: {jil} Jil เข้าไอดีแล้ว",
    "Rank {place} in tier {tier}: {jil} Jil have been paid to your account",
  ],
  noJil: ["Jil ไม่พอ", "Not enough Jil"],
  mixerRests: ["เครื่องยังไม่พร้อม ลองใหม่อีกครู่", "The mixer needs a moment"],
  mixed: ["ได้รับ {name}!", "You got {name}!"],
} as const satisfies Record<string, Line>;

/**
 * The type has to stay in step with the pairs above: "en" takes position 1 and anything else falls
 * to position 0, the Thai text. A third language added here alone would compile and be answered in
 * Thai.
 */
export type LineLanguage = "en" | "th";
/**
 * Derived from the table's own keys, so a new entry can be asked for at once, and a misspelt or
 * removed name fails at compile time instead of reaching a player. That works because `satisfies`,
 * unlike a type annotation of Record<string, Line>, doesn't widen the keys to string.
 */
export type LineName = keyof typeof lines;

/**
 * Picks the text by language, then fills its slots from `values` by name: "marketBought" in "en"
 * with item "Rope" and gil "50" gives "Bought Rope for 50 Gil". A slot without a value stays as
 * written, braces included, so a forgotten one shows up in the message; an empty string counts as
 * a value and leaves a gap. Values are strings, so callers turn numbers into text first. The
 * replacement is a function, so a dollar sign in a player's name has no special meaning, and
 * braces inside a value aren't filled in turn.
 */
export const lineText = (
  name: LineName,
  language: LineLanguage,
  values: Record<string, string> = {},
): string =>
  lines[name][language === "en" ? 1 : 0].replace(/\{(\w+)\}/g, (whole, key: string) => values[key] ?? whole);
