// The missions that are played by keys which their scripts read themselves, and how those keys lie on a screen.
import { englishOn, translate } from "../../core/text";
import type { ScriptHost } from "../../script/host/host";

/** With the number by which scripts know the key. */
export type Keys = readonly (readonly [label: string, code: number])[];

export interface KeyPad {
  readonly kind: "pair" | "cross" | "lanes" | "menu";
  readonly pad: boolean;
  readonly stick: boolean;
  readonly keys: Keys;
  readonly menu?: Keys;
}

// biome-ignore format: a list
const menuKeys: Keys = [["↑", 273], ["↓", 274], [translate("ตกลง"), 13]];
const menuPad: KeyPad = { kind: "menu", pad: true, stick: true, keys: menuKeys };

// biome-ignore format: a mission a line
const miniGameKeyPads = new Map<number, KeyPad>([
  [601, { kind: "pair",  pad: false, stick: true,  keys: [[englishOn ? "Fire" : "ยิง", 323], [englishOn ? "Boost" : "บูสต์", 324]] }],
  [922, { kind: "cross", pad: false, stick: false, keys: [["↑", 273], ["←", 276], ["↓", 274], ["→", 275]] }],
  [961, { kind: "lanes", pad: false, stick: false, keys: [["A", 97], ["S", 115], ["D", 100]], menu: menuKeys }],
  [965, menuPad],
  [967, { kind: "menu",  pad: true,  stick: true,  keys: [[translate("ปาน้ำ"), 103]] }],
  [981, menuPad],
  [991, menuPad],
]);

export const keyPadOf = ({ cls }: Pick<ScriptHost, "cls">): KeyPad | undefined =>
  miniGameKeyPads.get(Number(/^M(\d{3})/.exec(cls)?.[1]));
