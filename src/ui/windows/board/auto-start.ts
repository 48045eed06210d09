// Under auto-quest the board makes a room for the quest's mission and starts it, or pauses with the reason why not.
import { Settings } from "../../../core/settings";
import { translate } from "../../../core/text";
import { isDungeon } from "../../../game/rules/mission-codes";
import { missionName } from "../../../game/rules/mission-table";
import { CurrentMissionRoom } from "../../../net/current-room";
import type { Countdown } from "./countdown";
import type { RoomFinder } from "./room-finder";
import type { AutoQuestHandle, Board } from "./types";

export class AutoStart {
  /** The room that it starts as soon as it can. One that the player has left isn't made again. */
  private roomId: number | null = null;

  constructor(
    private readonly board: Board,
    private readonly finder: Pick<RoomFinder, "create">,
    private readonly countdown: Countdown,
  ) {}

  async autoQuest(): Promise<void> {
    const { board } = this;
    const { quest } = board.options;
    if (!quest?.on() || board.life.disposed) return;
    const hindrance = this.hindrance(quest);
    if (hindrance) return quest.pause(hindrance);
    if (!CurrentMissionRoom) {
      if (this.roomId !== null) return;
      await this.finder.create(quest.code);
    }
    if (!CurrentMissionRoom) return quest.pause(board.state.msg || translate("สร้างห้องไม่ได้"));
    this.roomId = CurrentMissionRoom.id;
    this.autoStart();
  }

  autoStart(): void {
    const { board, countdown } = this;
    const { quest, session } = board.options;
    const room = CurrentMissionRoom;
    if (!quest?.on() || room?.id !== this.roomId || countdown.counts(room) || board.life.disposed) return;
    if (room.slots[0]?.uid !== session.uid) board.update({ msg: translate("รอหัวหน้าห้องกดเริ่ม") });
    else if (room.members.some(({ slot, ready }) => slot > 0 && !ready))
      board.update({ msg: translate("รอเพื่อนกด พร้อม แล้วกด เริ่ม") });
    else countdown.start(room);
  }

  private hindrance({ code, item }: AutoQuestHandle): string | null {
    const { missions, level } = this.board.options;
    const room = CurrentMissionRoom;
    const nameOf = (of: number): string => {
      const known = missions.get(of);
      return known ? missionName(known) : `M${of}`;
    };
    if (room?.boss) return translate("อยู่ในห้องบอสกิลด์ ออโต้เควสไม่เริ่มให้ ออกจากห้องก่อนแล้วกด ทำต่อ");
    if (room && room.code !== code)
      return translate("อยู่ในทีม {mission} อยู่ ออกจากทีมก่อนแล้วกด ทำต่อ", { mission: nameOf(room.code) });
    const lv = missions.get(code)?.lv;
    if (lv === undefined) return translate("ไม่พบภารกิจของเควสบนกระดานนี้");
    if (lv > level) return translate("ต้องการเลเวล {lv} สำหรับ {mission}", { lv, mission: nameOf(code) });
    if (isDungeon(code)) return translate("ภารกิจนี้ต้องใช้กุญแจ/ไอเทมเข้า ออโต้ไม่เข้าให้ เข้าเองแล้วกด ทำต่อ");
    return item && !Settings.autoLoot ? translate('เปิด "เก็บของ" ในหน้าตั้งค่าออโต้ก่อน (เมนูระบบ > Auto)') : null;
  }
}
