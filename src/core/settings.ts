// The player's settings: one live record for the whole client, kept in the browser, with a copy for each account.

import { defaultKeyBindings, type KeyBindings } from "./key-tables";
import { Listeners } from "./listeners";
import { ownValue, recordOr } from "./read";
import { safeLocalStorage } from "./storage";
import { englishOn } from "./text";

/** Whose pets or accessories are hidden. */
export type HideChoice = "none" | "mine" | "others" | "all";

export interface GearSet {
  items: string[];
  /** The hotkey's binding code, or empty. */
  key: string;
  at?: number;
}

/** Each setting with its value until the player changes it; the record's type follows from these. */
const standard = {
  autoAimAttack: true,
  autoAimSkill: true,
  showMessage: true,
  showAnnounce: true,
  showTutorial: true,
  vivid: true,
  playerVoice: true,
  npcVoice: true,
  showTitle: true,
  nameTags: true,
  showOwner: true,
  showCharName: true,
  showGuild: true,
  chatBubble: true,
  statusBubble: true,
  minimap: true,
  teamBuffs: true,
  faceTeamPick: true,
  inspectGear: true,
  inspectFashion: true,
  padOn: true,
  padRumble: true,
  autoSkills: true,
  autoLoot: true,
  autoHidden: true,
  autoFinish: true,
  updateNotice: true,
  questBox: true,

  /** Mirrors englishOn; setLanguage changes it. */
  english: false,
  lockMouse: false,
  ao: false,
  sceneLight: false,
  charFog: false,
  bloom: false,
  vignette: false,
  grain: false,
  smaa: false,
  muted: false,
  menuSlide: false,
  hideAll: false,
  lowAngle: false,
  centerHud: false,
  inspectStats: false,
  hideMyFashion: false,
  autoJilItems: false,
  autoFood: false,
  autoValuable: false,
  autoRepeat: false,
  lootOnly: false,
  lowPower: false,
  townSnow: false,
  invertY: false,
  questBoxSmall: false,
  talkAuto: false,
  chatHidden: false,
  chatBig: false,

  channel: 0,
  /** The hour of the day in towns. */
  townTime: 12,
  renderScale: 1,
  /** 0 for no limit. */
  fps: 0,
  nearby: 50,
  brightness: 100,
  bloomStrength: 4,
  musicVolume: 60,
  sfxVolume: 80,
  camSpeed: 5,
  uiScale: 1,
  turnSpeed: 5,
  touchSize: 100,
  padDead: 25,
  padCamSpeed: 5,
  autoHp: 35,
  autoMp: 20,
  autoSp: 0,
  autoKo: 0,
  autoRadius: 0,
  autoCharge: 0,
  touchAlpha: 100,
  touchDead: 28,
  tagSize: 1,
  talkSpeed: 1,
  /** Stamps of the stored format. */
  keysVersion: 2,
  gfxVersion: 1,

  /** A level from 0 to 5, or left to the tuner. */
  quality: "auto" as "auto" | number,
  colorBlind: "none" as "none" | "protanopia" | "deuteranopia" | "tritanopia",
  hidePets: "none" as HideChoice,
  hideAcc: "none" as HideChoice,
  touch: "auto" as "auto" | "on" | "off",
  touchSlots: "auto" as "auto" | 5 | 10,
  touchLayout: "classic" as "classic" | "compact",
  padGlyphs: "auto" as "auto" | "xbox" | "ps" | "nin",
  tagRange: "mid" as "near" | "mid" | "far",
  monTags: "all" as "all" | "near" | "off",
  touchStick: "float" as "float" | "fixed",
  camView: "mid" as "near" | "mid" | "far",
  chatSize: "auto" as "auto" | "small" | "normal",
  /** Older records hold true or false. */
  statusBar: "chip" as "chip" | "classic" | "off" | boolean,

  /** Places of the command bar, in the order in which auto battle tries them. */
  autoOrder: [0, 1, 2, 3, 4, 5, 6, 7, 8, 9] as number[],
  autoOff: [] as number[],
  lootNever: [] as string[],
  lootFirst: [] as string[],

  /** Which rosters are unfolded. */
  rosterOpen: { desk: { team: true, foes: true }, touch: { team: true, foes: false } },
  /** By character id. */
  gearSets: {} as Record<string, GearSet[]>,
  presets: {} as Record<string, unknown>,
  keys: defaultKeyBindings(),
};

/** Absent until somebody sets them. */
interface LaterSettings {
  /** The player's arrangements of the HUD; the layout editor knows what they hold. */
  hudLayout?: Record<string, unknown>;
  touchGuided?: boolean;
  mobileTuned?: boolean;
  questSkip?: boolean;
  /** The old loot lists are on their way to the server. */
  lootMoving?: boolean;
  padInvertX?: boolean;
  padInvertY?: boolean;
  padMap?: Record<string, unknown>;
}

export type SettingsRecord = typeof standard & LaterSettings;

export type RosterFolds = SettingsRecord["rosterOpen"]["desk"];

export const DefaultSettings: Readonly<SettingsRecord> = standard;

/** Settings that stay with the device, whoever plays on it. */
export const DeviceSettingKeys = [
  "touch",
  "touchLayout",
  "touchSlots",
  "touchStick",
  "touchSize",
  "touchAlpha",
  "lowPower",
  "tagRange",
] as const satisfies readonly (keyof SettingsRecord)[];

const baseKey = "brm.settings";
const mutedKey = "brm.muted";

/** Brings a stored record of an older format up to date, in place. */
export function migrateSettings(stored: Record<string, unknown>): void {
  if (stored["gfxVersion"] !== 1 && "quality" in stored) {
    if (stored["quality"] === 5) stored["quality"] = "auto";
    else if (stored["mobileTuned"] && stored["quality"] === 2 && stored["renderScale"] === 0.75) {
      stored["quality"] = "auto";
      stored["renderScale"] = 1;
    }
  }
  if (!("hidePets" in stored) && stored["showPets"] === false) stored["hidePets"] = "others";
  if (!("hideAcc" in stored) && stored["showTrinkets"] === false) stored["hideAcc"] = "others";
  delete stored["showPets"];
  delete stored["showTrinkets"];
}

/** Damaged storage must not reach the code that counts on lists and numbers. */
function fits(value: unknown, standard: unknown): boolean {
  if (standard === undefined) return true;
  // A choice may be stored as a text, a number or a switch.
  if (typeof standard === "string") return ["string", "number", "boolean"].includes(typeof value);
  if (typeof standard !== "object") return typeof value === typeof standard;
  return typeof value === "object" && value !== null && Array.isArray(value) === Array.isArray(standard);
}

function readRecord(key: string): Record<string, unknown> | null {
  const text = safeLocalStorage.get(key);
  return text === null ? null : recordOr(JSON.parse(text));
}

function storedBindings(stored: Record<string, unknown>): KeyBindings {
  const keys = defaultKeyBindings();
  if (stored["keysVersion"] !== 2) return keys;
  for (const [action, codes] of Object.entries(recordOr(stored["keys"]))) {
    if (Array.isArray(codes)) keys[action] = codes.map(String);
  }
  return keys;
}

/** The settings under a storage key, or else those of the device, or else the defaults. */
export function loadSettings(key = baseKey): SettingsRecord {
  const settings = structuredClone(DefaultSettings) as SettingsRecord;
  try {
    const stored = readRecord(key) ?? readRecord(baseKey) ?? {};
    const keys = storedBindings(stored);
    migrateSettings(stored);
    const muted = safeLocalStorage.get(mutedKey);
    if (muted !== null) stored["muted"] = muted === "1";
    const known = Object.entries(stored).filter(([name, value]) =>
      fits(value, DefaultSettings[name as keyof SettingsRecord]),
    );
    return { ...settings, ...Object.fromEntries(known), keys, keysVersion: 2, gfxVersion: 1 };
  } catch {
    return settings;
  }
}

/** The live record. Change it in place, then call saveSettings. */
export const Settings: SettingsRecord = loadSettings();
Settings.english = englishOn;

let currentKey = baseKey;
const listeners = new Listeners<[settings: SettingsRecord]>();

/** Calls fn after every save; gives back what ends that. */
export function onSettingsChange(fn: (settings: SettingsRecord) => void): () => void {
  return listeners.add(fn);
}

function saveDeviceSettings(): void {
  let base: Record<string, unknown> = {};
  try {
    base = readRecord(baseKey) ?? {};
  } catch {
    // A damaged record is written anew.
  }
  for (const name of DeviceSettingKeys) base[name] = Settings[name];
  safeLocalStorage.set(baseKey, JSON.stringify(base));
}

/** Stores the live record and tells the listeners, whether or not the browser lets it be stored. */
export function saveSettings(): void {
  const stored =
    safeLocalStorage.set(currentKey, JSON.stringify(Settings)) &&
    safeLocalStorage.set(mutedKey, Settings.muted ? "1" : "0");
  if (stored && currentKey !== baseKey) saveDeviceSettings();
  listeners.call(Settings);
}

/** Changes to the settings of an account; those of the device and the mute button stay as they are. */
export function useAccountSettings(account: string | null | undefined): void {
  const name = (account ?? "").trim().toLowerCase();
  const key = `${baseKey}:${name}`;
  if (!name || key === currentKey) return;
  currentKey = key;
  const loaded: Record<string, unknown> = { ...loadSettings(key) };
  const live = Settings as unknown as Record<string, unknown>;
  for (const field of ["muted", ...DeviceSettingKeys]) if (field in live) loaded[field] = live[field];
  // Everybody holds the same record, so it is refilled, not replaced.
  for (const field of Object.keys(live)) delete live[field];
  Object.assign(live, loaded, { english: englishOn });
  saveSettings();
}

/** The account has another id now, and keeps its settings. */
export function moveAccountSettings(account: string): void {
  currentKey = `${baseKey}:${account.toLowerCase()}`;
  saveSettings();
}

/** The camera's distance in metres. */
export const cameraDistance = (): number => ownValue({ near: 4, mid: 6, far: 10 }, Settings.camView) ?? 6;

/** Whether a pet, or an accessory, of this player (mine) or another is drawn. */
export function addOnVisible(kind: "pet" | "accessory", mine: boolean): boolean {
  const hidden = kind === "pet" ? Settings.hidePets : Settings.hideAcc;
  return hidden !== "all" && hidden !== (mine ? "mine" : "others");
}
