// General help for playing with a gamepad, which names its buttons as they are set now.
import { withInputNames } from "../../core/input-names";
import { translate } from "../../core/text";

export const padHelpLines = (): string[] =>
  [
    translate("เดินด้วย{move} · สติ๊กขวา = หมุนกล้อง / ซูม"),
    translate(
      "{talk} = คุยกับ NPC / ใช้ทางออก · {item} = กระเป๋า จากนั้น {previous} / {next} = สกิล เควส เพื่อน · {map} = แผนที่ · {escape} = เมนูระบบ",
    ),
    translate(
      "ในภารกิจ: {attack} = ตี (กดค้าง = ชาร์จ) · {target} = ศัตรูถัดไป · {auto} = เล่นอัตโนมัติ · {cmd0} {cmd1} {cmd2} {cmd3} {cmd4} {cmd5} = ช่อง 1-6 ของแถบคำสั่ง · {page} = หน้าถัดไปของแถบ",
    ),
    translate(
      "ในหน้าต่าง: {choose} = เลือก · {close} = กลับ · {menu} = เมนูของไอเทม · {pointer} = ตัวชี้บนจอ ปิดหน้าต่างด้วย {escape} แล้วใช้ตัวชี้กับเมนูลัด กล่องเควส และแชทได้",
    ),
    translate("เปลี่ยนปุ่ม หรือให้ปุ่มหนึ่งเปิดแชทหรือตัวชี้ ได้ที่ System Menu > Interface > Gamepad"),
    translate("ปราบมอนสเตอร์ให้ครบแล้วบอสจะออกมา"),
  ].map(withInputNames);
