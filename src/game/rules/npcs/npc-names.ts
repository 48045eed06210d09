// What the people and the things of a town or a mission are called, and what the prompt says in front of them.
import { ownValue } from "../../../core/read";
import { type TextKey, translate } from "../../../core/text";
import { npcOwnName } from "./npc-lines";

/** An entry of a town's list, or something to use in a mission, as far as its name goes. */
export interface NamedThing {
  readonly kind: string;
  readonly name: string;
  /** The window that it opens. */
  readonly gui?: string;
  readonly type?: number;
  /** Its own name; "none" for none. */
  readonly label?: string;
  readonly command?: string;
}

type Names = Readonly<Record<string, TextKey>>;

const shown = (names: Names, key: string | undefined): string | null => {
  const name = key === undefined ? undefined : ownValue(names, key);
  return name === undefined ? null : translate(name);
};

/** What the keeper of a window does. */
const guiNames: Names = {
  ShopGui: "ร้านค้า",
  BankGui: "ธนาคาร",
  QuestGui: "เควส",
  MissionGui: "ภารกิจ",
  GuildGui: "กิลด์",
  CompoundGui: "หลอมไอเทม",
  CollectorGui: "สะสมไอเทม",
  PetShopGui: "สัตว์เลี้ยง",
  TransportGui: "เดินทาง",
  TutorialGui: "แนะนำการเล่น",
};

/** Things that are used, not talked to, by base name. */
const interactableNames: Names = {
  LifeAltar: "แท่นวาร์ป",
  MessageBoard: "กระดานข้อความ",
  Mailbox: "ตู้จดหมาย",
  StorageBox: "กล่องเก็บของ",
  IceMixer: "เครื่องผสมน้ำแข็ง",
  TrashBin: "ถังขยะ",
  SignPost: "ป้ายบอกทาง",
  BookShelf: "ชั้นหนังสือ",
  RankBoard: "กระดานอันดับ",
  Statue: "รูปปั้น",
  FirstPlumeShrine: "แท่นสักการะ FirstPlume",
  AlchemistLab: "ห้องแล็บนักเล่นแร่แปรธาตุ",
  EngineerLab: "ห้องแล็บวิศวกร",
};

/** The things of missions, by name without digits at the end. */
const interactLabels: Names = {
  ShadowMirror: "กระจก",
  BigShadowMirror: "กระจกบานใหญ่",
  ManaPillar: "เสามาน่า",
  GateIcon: "ประตู",
  CatGate: "ประตู",
  LightVault_gate: "ประตู",
  IceTowerGate: "ประตู",
  LightVault_mainGate: "ประตูใหญ่",
  ShadowPortal: "ประตูมิติ",
  LifeAltar: "แท่นเปลี่ยนตัวละคร",
  PirateAltar: "แท่น",
  ZapperSwitch: "สวิตช์",
  PirateSwitch: "สวิตช์",
  WarSwitch: "สวิตช์",
  BladeSwitch: "สวิตช์",
  ClamIcon: "หอย",
  CactusIcon: "กระบองเพชร",
  MagmaOre: "แร่แมกมา",
  FrostCrystal: "ผลึกน้ำแข็ง",
  WarFlag: "ธง",
  DesertWarFlag: "ธง",
  PirateCannon: "ปืนใหญ่",
  Coffin: "โลง",
  WaterStatue: "รูปปั้น",
  Camp_Sign: "ป้าย",
};

const commandLabels: Names = { UseShadowTower: "หอคอยเงา" };

const withoutEndDigits = (name: string): string => name.replace(/\d+$/, "");

/** "OldOwl" becomes "Old Owl". */
const apart = (name: string): string => name.replace(/([a-z])(?=[A-Z])/g, "$1 ");

export const spacedName = (text: string): string => apart(text.replaceAll("_", " "));

/** The role that a window's keeper has, or null. */
export const guiName = (gui: string | undefined): string | null => shown(guiNames, gui);

/** "Owl2_npc" is an "Owl". */
export const npcBaseName = ({ name }: NamedThing): string => withoutEndDigits(name.replace(/_npc$/i, ""));

const interactableName = (thing: NamedThing): string | null => shown(interactableNames, npcBaseName(thing));

export const npcRoleName = (npc: NamedThing): string | null => guiName(npc.gui) ?? interactableName(npc);

export const npcTitle = (npc: NamedThing): string =>
  interactableName(npc) ?? npcOwnName(npc.gui, npc.type) ?? apart(npcBaseName(npc));

/** What the prompt offers in front of an NPC of a town. */
export function npcPrompt(npc: NamedThing): string {
  const thing = interactableName(npc);
  if (thing !== null) return translate("ใช้{thing}", { thing });
  const name = npcTitle(npc);
  const role = guiName(npc.gui);
  return role === null
    ? translate("คุยกับ {name}", { name })
    : translate("คุยกับ {name} · {role}", { name, role });
}

/** What the prompt offers in front of something in a mission. */
export function interactPrompt(target: NamedThing): string {
  const talks = target.kind === "npc";
  const offer = (name: string): string => translate(talks ? "คุยกับ {name}" : "ใช้ {name}", { name });
  if (target.label && target.label !== "none") return offer(spacedName(target.label));
  const base = withoutEndDigits(target.name);
  const thing = talks
    ? null
    : (shown(interactLabels, base) ?? shown(commandLabels, target.command) ?? interactableName(target));
  return thing === null ? offer(spacedName(base)) : translate("ใช้{thing}", { thing });
}
