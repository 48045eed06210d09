// Writes one letter: to whom, its words, and the items and Gil that go with it.
import { clamp } from "../../../core/numbers";
import { refusalTexts, translate } from "../../../core/text";
import { maxNameInputLength } from "../../../game/rules/characters/names";
import { mailPostage, mostAttachments } from "../../../game/rules/economy/mail";
import { formatAmount } from "../../../game/rules/economy/rewards";
import { isQuestItem, itemName } from "../../../game/rules/items/item-traits";
import { type BagEntry, itemIconUrl, printBag } from "../../../game/rules/items/items";
import type { ItemTable } from "../../../game/rules/static-data";
import type { GameSession } from "../../../net/session/session";
import { areAsShown } from "../../../net/shown-stacks";
import { windowRefusals } from "../../../net/window-refusals";
import { touchFirst } from "../../account/fields";
import type { ChatPanel } from "../../chat/chat-panel";
import { actionButton, makeElement, makeImage } from "../../kit/elements";
import { isInBag } from "../npc/kit/goods";
import { formInput, makeGroup, takeTyping } from "../shared/form-window";
import type { StackAction } from "../shared/item-card";
import { redraw } from "../shared/placing";
import { tellWhenTapped } from "../shared/tooltip";
import { TicketWindow } from "./ticket-window";

/**
 * Lets the player write one letter, attach stacks and Gil, and send it. The window works on its
 * own snapshot of the bag, and followBag compares that with the live one before an attachment or a
 * sending, dropping what has changed. The chosen quantities live in attached, from which draw
 * rebuilds the rows and the summary. post checks the stacks once more through the session, sends,
 * and after a lost answer judges by the purse whether the letter went.
 */
export interface MailWriteOptions {
  readonly session: Pick<GameSession, "mailSend" | "settledBag">;
  /** As they are at any moment. */
  readonly game: { readonly bag: readonly BagEntry[]; readonly gil: number };
  readonly items: ItemTable;
  readonly chat: Pick<ChatPanel, "system"> | null;
  /** The bag slot that is attached from the start. */
  readonly pick: number | null;
  /** Reads bag and Gil again. Never fails. */
  reread(): Promise<void>;
  onSent(): void;
}

/** What a request can carry. */
const mostGil = 2_147_483_647;

const mailErrorText = refusalTexts(windowRefusals.mailSend, {
  nobody: "ไม่พบผู้เล่นชื่อนี้",
  subject: "กรุณาใส่หัวเรื่อง",
  item: "มีไอเทมที่ส่งไม่ได้ (ล็อก / ผูกไอดี / มีวันหมดอายุ / สวมอยู่ / ของเควส / ไม่มีแล้ว)",
  tooManyItems: "แนบไอเทมเกินจำนวน",
  short: "Gil ไม่พอ (ค่าส่ง + Gil ที่แนบ)",
  gil: "แนบ Gil เกินที่กำหนด",
  empty: "จดหมายถึงตัวเองต้องมีข้อความหรือของ",
});

const heldBackText = translate("ส่งไม่ได้: ล็อก / ผูกไอดี / มีวันหมดอายุ / สวมอยู่");

/** Empty for what may be sent. */
function whyUnsendable({ code, meta }: BagEntry): string {
  if (isQuestItem(code)) return translate("ส่งไม่ได้: ของเควส");
  return meta && (meta.locked || meta.bound || meta.expires || meta.worn) ? heldBackText : "";
}

/**
 * "12.7" gives 12, and an empty or unreadable box gives 0, because || replaces NaN. Negative input
 * stays negative, so the callers set the lower limit.
 */
const wholeNumber = (typed: string): number => Math.floor(Number(typed)) || 0;

function numberBox(name: string, min: number, value: number): HTMLInputElement {
  const box = Object.assign(makeElement("input"), { type: "number", min, value, inputMode: "numeric" });
  return takeTyping(box, name);
}

function labelled(text: string, field: HTMLElement): HTMLElement {
  const label = makeElement("label", "mwfield");
  label.append(makeElement("b", null, text), field);
  return label;
}

export class MailWriteWindow extends TicketWindow {
  /** The bag as the list shows it. */
  private bag: readonly BagEntry[] = [];
  private gil = 0;
  /** Quantities by slot, in the order they were attached. */
  private readonly attached = new Map<number, number>();
  private readonly to = formInput(translate("ชื่อตัวละครผู้รับ"), maxNameInputLength);
  private readonly subject = formInput(translate("หัวเรื่อง"), 30);
  private readonly text = takeTyping(makeElement("textarea"), translate("ข้อความ"));
  private readonly gilBox = numberBox(translate("แนบ Gil"), 0, 0);
  private readonly list = makeGroup("mwlist");
  private readonly summary = makeGroup("mwsum");
  private readonly button = actionButton(translate("ส่งจดหมาย"), () => void this.post(), "gold ecgo");

  constructor(private readonly options: MailWriteOptions) {
    super(translate("เขียนจดหมาย"), "mwwin");
    Object.assign(this.text, { rows: 4, maxLength: 300, placeholder: translate("ข้อความ") });
    this.gilBox.addEventListener("input", () => this.drawSummary());
    this.page.append(
      makeGroup(
        "mwwords",
        labelled(translate("ถึง"), this.to),
        labelled(translate("หัวเรื่อง"), this.subject),
        this.text,
      ),
      makeGroup("mwitems", makeElement("b", null, translate("แนบไอเทม (คลิกเลือก)")), this.list),
      makeGroup("mwfoot", labelled(translate("แนบ Gil"), this.gilBox), this.summary, this.button),
    );
    // followBag draws the summary from gil, so the purse has to be set first.
    this.gil = options.game.gil;
    this.followBag();
    const picked = this.bag.find(({ slot }) => slot === options.pick);
    if (picked) this.attach(picked);
    if (!touchFirst()) this.to.focus();
  }

  override stackAction(entry: BagEntry): StackAction | null {
    if (!isInBag(entry)) return null;
    const title = whyUnsendable(entry);
    return { label: translate("แนบในจดหมาย"), fn: () => this.attach(entry), off: title !== "", title };
  }

  attach({ slot, code }: BagEntry): void {
    // The entry comes from outside and may be stale, so the snapshot is brought up to date first.
    // The stack must still have the same slot and the same code; otherwise it is refused with the
    // general text.
    const kept = this.followBag();
    const entry = this.bag.find((other) => other.slot === slot && other.code === code);
    const why = entry ? whyUnsendable(entry) : heldBackText;
    if (!entry || why) this.note(why, true);
    else if (this.add(entry)) {
      // A refusal that followBag has just written must stay readable, so the note is cleared only
      // when nothing was dropped.
      if (kept) this.note("");
      this.list.querySelector(`[data-slot="${slot}"]`)?.scrollIntoView({ block: "nearest" });
    }
  }

  private add({ slot, qty }: BagEntry): boolean {
    // A slot already attached takes no further place, so it passes even at the limit. Its quantity
    // then goes back to the whole stack, and it keeps its position in the order.
    const fits = this.attached.has(slot) || this.attached.size < mostAttachments;
    if (fits) this.attached.set(slot, qty);
    else this.note(translate("แนบได้ไม่เกิน {n} ชิ้น", { n: mostAttachments }), true);
    // Drawn after a refusal too, as the clicked checkbox is already ticked and has to go back to
    // the real state.
    this.draw();
    return fits;
  }

  /** Shows the bag as it is now. False, and the player is told, when something attached is no longer what he saw. */
  private followBag(): boolean {
    // A deep copy, because a change made in place to the live bag would otherwise show on both
    // sides of the comparison and go unnoticed.
    const now = structuredClone(this.options.game.bag);
    const at = (bag: readonly BagEntry[], slot: number) => printBag(bag.filter((one) => one.slot === slot));
    // Must run before this.bag is replaced. With 10 pieces seen in slot 5 and 8 there now, the two
    // prints differ and the slot is detached. Changes in slots that aren't attached are shown
    // without a refusal.
    const changed = [...this.attached.keys()].filter((slot) => at(now, slot) !== at(this.bag, slot));
    for (const slot of changed) this.attached.delete(slot);
    this.bag = now;
    this.draw();
    if (changed.length > 0) this.refuse(windowRefusals.mailSend.item);
    return changed.length === 0;
  }

  private refuse(ret: number): void {
    this.note(mailErrorText(ret, "ส่งไม่สำเร็จ"), true);
  }

  private get amount(): number {
    return Math.max(0, wholeNumber(this.gilBox.value));
  }

  private draw(): void {
    const { scrollTop } = this.list;
    redraw(
      this.list,
      this.bag.filter(({ code, qty }) => code && qty > 0).map((entry) => this.row(entry)),
    );
    this.list.scrollTop = scrollTop;
    this.drawSummary();
  }

  private row(entry: BagEntry): HTMLElement {
    const { slot, code, qty, meta } = entry;
    const name = itemName(this.options.items, code);
    const why = whyUnsendable(entry);
    const on = this.attached.has(slot);
    const tick = Object.assign(makeElement("input"), { type: "checkbox", checked: on, disabled: why !== "" });
    tick.dataset["key"] = `tick ${slot}`;
    tick.addEventListener("change", () => {
      if (tick.checked) this.add(entry);
      else if (this.attached.delete(slot)) this.draw();
    });
    const count = numberBox(`${translate("จำนวน")} ${name}`, 1, this.attached.get(slot) ?? qty);
    // A stack with meta goes whole, so its quantity can't be edited; for others the box opens once
    // the stack is attached.
    Object.assign(count, { max: qty, disabled: !on || meta !== null });
    count.addEventListener("change", () => {
      // With 20 in the stack, 99 becomes 20, and 0 or an empty box becomes 1. The box is rewritten
      // to show the number that counts.
      const pieces = clamp(wholeNumber(count.value), 1, qty);
      if (this.attached.has(slot)) this.attached.set(slot, pieces);
      count.value = String(pieces);
    });
    const label = makeElement("label");
    label.append(takeTyping(tick, name), makeImage(itemIconUrl(code)), `${name} (${qty})`);
    const row = makeGroup("mwrow", label, count);
    row.classList.toggle("on", on);
    row.classList.toggle("off", why !== "");
    tellWhenTapped(row).title = why;
    row.dataset["slot"] = String(slot);
    return row;
  }

  private drawSummary(): void {
    const [cost, total, have] = [mailPostage, mailPostage + this.amount, this.gil].map(formatAmount);
    this.summary.replaceChildren(
      makeElement(
        "span",
        null,
        translate("แนบ {n}/{max} ชิ้น", { n: this.attached.size, max: mostAttachments }),
      ),
      makeElement(
        "span",
        null,
        translate("ค่าส่ง {cost} Gil · รวมจ่าย {total} Gil (มี {have})", { cost, total, have }),
      ),
    );
  }

  private async post(): Promise<void> {
    // reread and onSent are called apart from the options object, so their implementations must
    // not rely on "this".
    const { session, game, chat, reread, onSent } = this.options;
    const { attached, amount, button } = this;
    if (amount + mailPostage > mostGil) return this.note(translate("ราคาไม่ถูกต้อง"), true);
    if (!this.followBag()) return;
    const name = this.to.value.trim();
    const [subject, text] = [this.subject.value.trim(), this.text.value];
    // Both lists come from one map and so share its order: 3 pieces of slot 4 and 1 of slot 9 give
    // [4, 9] and [3, 1]. They are copies, so ticking boxes during the wait below doesn't alter the
    // letter.
    const [slots, quantities] = [[...attached.keys()], [...attached.values()]];
    button.disabled = true;
    const areThere = await areAsShown(
      session,
      this.bag.filter(({ slot }) => slots.includes(slot)),
    );
    // Read after the check and just before sending, as the branch for a lost answer measures the
    // purse against this amount.
    const purse = game.gil;
    const reply = areThere
      ? await this.send(session.mailSend(name, subject, text, slots, quantities, amount))
      : null;
    // Compared with false itself: with another falsy result nothing is sent either, but it ends in
    // the last branch, with ret 0 and no claim about the items.
    if (areThere === false) {
      await reread();
      this.followBag();
      this.refuse(windowRefusals.mailSend.item);
    } else if (reply === "lost") {
      // What is left in the bag and the purse tells the player whether the letter has gone.
      await reread();
      // A purse that fell by at least the gift and the postage counts as a letter sent. With 10000
      // before and a gift of 2000, that means 8000 less the postage, or lower. The gift is then
      // set to 0, so that another press doesn't send the Gil again.
      if (game.gil <= purse - amount - mailPostage) this.gilBox.value = "0";
      this.gil = game.gil;
      this.followBag();
      this.noteLostAnswer();
    } else if (reply?.ret === 1) {
      chat?.system(translate("ส่งจดหมายถึง {name} แล้ว", { name }));
      this.close();
      await reread();
      onSent();
    } else this.refuse(reply?.ret ?? 0);
    button.disabled = false;
  }
}
