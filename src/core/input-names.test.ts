// @vitest-environment happy-dom
import { expect, it, onTestFinished } from "vitest";
import { onDeviceChange, setPadDriving, setTouchUi } from "./device";
import { keyHint, withInputNames, withOwnKey } from "./input-names";
import { translate } from "./text";

it("names what the player presses by the device that he used last", () => {
  const heard: string[] = [];
  const text = () => [
    // A key of a mission's script, which has no name here, is left to the script.
    withInputNames("{move} {attack} {target}{97}"),
    withInputNames("สมุด ({skill})"),
    withInputNames("{select}"),
    keyHint("talk"),
    withOwnKey("เควส (J)", "quest"),
    translate("คลิกเพื่อใช้"),
  ];
  onTestFinished(onDeviceChange(() => heard.push(...text())));
  const byKeys = ["WASD คลิกซ้าย Space", "สมุด (F2)", "คลิกขวา", "[F] ", "เควส (F3)", "คลิกเพื่อใช้"];
  expect(text()).toEqual(byKeys);
  const byFingers = ["จอยซ้ายล่าง ปุ่มดาบไขว้ ปุ่มเป้า", "สมุด", "", "", "เควส", "แตะเพื่อใช้"];
  setTouchUi(true);
  setPadDriving((action) => (action === "talk" ? "B" : ""));
  const byPad = ["  ", "สมุด", "", "[B] ", "เควส", "เลือกเพื่อใช้"];
  setPadDriving(null);
  setTouchUi(false);
  setTouchUi(false);
  expect(heard).toEqual([...byFingers, ...byPad, ...byFingers, ...byKeys]);
});
