// What can be done with another player of the town.
import { translate } from "../../../core/text";
import { makeElement } from "../../kit/elements";
import { GameWindow } from "../shared/game-window";
import { makeReasonButton } from "../shared/item-cell";
import { TradeWindow } from "../trade/trade-window";
import "./social.css";

/** A button without its callback is left out. */
export interface PlayerMenuOptions {
  readonly player: { readonly name: string; readonly level: number };
  readonly near: boolean;
  readonly trading: boolean;
  readonly isFriend: boolean;
  /** Why he can't be invited; an empty text switches the button off without a word. */
  readonly guildWhy: string | null;
  readonly blocked: boolean;
  onTrade(): void;
  onWhisper(): void;
  onFriend(): void;
  onStall?(): void;
  onInspect?(): void;
  onReport?(): void;
  onGuild?(): void;
  onBlock?(): void;
}

/**
 * Shows the player as he was when the menu was opened. Only the friend button can change later,
 * through setFriend.
 */
export class PlayerMenu extends GameWindow {
  private friendButton: HTMLElement;
  private isFriend: boolean;
  /**
   * Whether a pointer has gone down on the menu itself since it was opened.
   */
  private pressed = false;

  constructor(private readonly options: PlayerMenuOptions) {
    const { player, near, trading, guildWhy, blocked } = options;
    // An older menu gives the trade back first.
    if (GameWindow.current instanceof PlayerMenu) GameWindow.current.close();
    // Has to be read after the older menu is closed, as closing it can change the current window.
    // Only a trade window goes on to super, and only while trading.
    const { current } = GameWindow;
    super(player.name, trading && current instanceof TradeWindow ? current : null);
    // A running trade is named before the distance, so a trading player who is also too far away
    // gets the first reason. Null leaves the button on.
    const tradeWhy = trading ? translate("กำลังแลกเปลี่ยนอยู่") : near ? null : translate("เข้าใกล้ไม่เกิน 6 ม.");
    this.isFriend = options.isFriend;
    this.friendButton = this.makeFriendButton();
    this.root.classList.add("playermenu");
    this.body.append(
      makeElement("p", "muted", `Lv.${player.level || "?"}`),
      this.choice(translate("ดูแผง"), options.onStall),
      this.choice(translate("แลกเปลี่ยน"), options.onTrade, tradeWhy),
      this.choice(translate("กระซิบ"), options.onWhisper),
      this.friendButton,
      this.choice(translate("ดูข้อมูล"), options.onInspect),
      this.choice(translate("รายงาน"), options.onReport),
      this.choice(translate("ชวนเข้ากิลด์"), options.onGuild, guildWhy),
      this.choice(translate(blocked ? "เลิกบล็อก" : "บล็อก"), options.onBlock),
    );
    this.root.addEventListener("pointerdown", () => {
      this.pressed = true;
    });
  }

  /**
   * The button is replaced as a whole because its reason is set when it is made. The field must
   * follow, or the next change would replace a button that is no longer in the menu.
   */
  setFriend(isFriend: boolean): void {
    if (isFriend === this.isFriend) return;
    this.isFriend = isFriend;
    const button = this.makeFriendButton();
    this.friendButton.replaceWith(button);
    this.friendButton = button;
  }

  private makeFriendButton(): HTMLElement {
    const { isFriend } = this;
    // A friend can't be added again, so the empty reason switches the button off without a word.
    return this.button(
      translate(isFriend ? "เป็นเพื่อนแล้ว" : "เพิ่มเพื่อน"),
      this.options.onFriend,
      isFriend ? "" : null,
    );
  }

  /**
   * Append takes the empty string as empty text, so a missing callback leaves no button.
   */
  private choice(label: string, run: (() => void) | undefined, why: string | null = null): HTMLElement | "" {
    return run ? this.button(label, run, why) : "";
  }

  private button(label: string, run: () => void, why: string | null): HTMLElement {
    const button = makeReasonButton(null, label, why);
    // A click from the keyboard has a detail of 0 and passes without a press; one from a pointer
    // counts from 1 and needs the pointerdown.
    button.addEventListener("click", ({ detail }) => {
      // The menu opens under the finger that picked the player, and that finger's release is no choice.
      if (detail > 0 && !this.pressed) return;
      // Closes first, so that whatever the callback opens finds the menu gone.
      this.close();
      run();
    });
    return button;
  }
}
