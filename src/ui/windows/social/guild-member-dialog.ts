// What a guild's leader can do with one member: promote, demote or remove him.
import { translate } from "../../../core/text";
import { GuildRank, guildRankNames } from "../../../game/rules/guild/guild-ranks";
import type { GameSession } from "../../../net/session/session";
import type { GuildMember } from "../../../net/session/session-social";
import { askConfirm } from "../../kit/ask";
import { makeButton } from "../../kit/elements";
import { GameWindow } from "../shared/game-window";
import { guildErrorText } from "./guild-errors";
import "./social.css";

export interface GuildMemberOptions {
  readonly member: Pick<GuildMember, "id" | "name" | "rank">;
  readonly session: GameSession;
  /** With what came of it. */
  onDone(text: string): void;
}

/**
 * The buttons follow the rank the member had when the dialog was opened. The outcome doesn't show
 * here: report closes the dialog and hands the text to onDone.
 */
export class GuildMemberDialog extends GameWindow {
  constructor(private readonly options: GuildMemberOptions) {
    const { name, rank } = options.member;
    super(`${name} · ${guildRankNames.get(rank) ?? ""}`);
    this.root.classList.add("memberwin");
    // A smaller number is a higher rank. Promotion ends at subLeader, so nobody can be made leader
    // from here, and demotion ends at member.
    this.offer(translate("เลื่อนขั้น"), () => this.changeRank(true)).disabled = rank <= GuildRank.subLeader;
    this.offer(translate("ลดขั้น"), () => this.changeRank(false)).disabled = rank >= GuildRank.member;
    this.offer(translate("ให้ออกจากกิลด์"), () => void this.kick()).className = "danger";
  }

  private offer(label: string, onClick: () => void): HTMLButtonElement {
    const button = makeButton(null, label);
    button.addEventListener("click", onClick);
    this.body.append(button);
    return button;
  }

  /**
   * The server gets only the id and the direction. The new rank is worked out here just for the
   * message: up takes one off the number, down adds one.
   */
  private changeRank(up: boolean): void {
    const { member, session } = this.options;
    const rank = guildRankNames.get(member.rank + (up ? -1 : 1)) ?? "";
    this.report(
      session.guildRank(member.id, up),
      translate("{name} เป็น{rank}แล้ว", { name: member.name, rank }),
    );
  }

  private async kick(): Promise<void> {
    const { member, session } = this.options;
    const { id, name } = member;
    const text = translate("ให้ {name} ออกจากกิลด์?", { name });
    // A no leaves the dialog open and sends nothing. Number turns an answer of true into 1, the
    // one value that report takes as success.
    if (await askConfirm({ text, yes: translate("ให้ออก"), danger: true }))
      this.report(session.kickGuild(id).then(Number), translate("{name} ออกจากกิลด์แล้ว", { name }));
  }

  /**
   * The request is already on its way when the dialog closes. A result other than 1 gets its
   * refusal text, and a failed request a general one.
   */
  private report(request: Promise<number | null>, done: string): void {
    const { onDone } = this.options;
    this.close();
    request.then(
      (result) => onDone(result === 1 ? done : guildErrorText(result)),
      () => onDone(translate("ทำไม่ได้")),
    );
  }
}
