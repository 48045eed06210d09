// The player's own arrangement of the HUD: one for each kind of device, laid over the places of the style sheet.
import { isTouchUi } from "../../core/device";
import { clamp } from "../../core/numbers";
import { recordOr } from "../../core/read";
import { Settings } from "../../core/settings";
import type { TextKey } from "../../core/text";
import { bodyClasses, classNames } from "../kit/class-names";

export interface BlockPlace {
  /** Pixels from the block's own place. */
  readonly x?: number;
  readonly y?: number;
  readonly s?: number;
}

/** By block key; a block without a place stays where the HUD puts it. */
export type HudLayout = Record<string, BlockPlace>;

const layoutProfiles = ["desk", "phone", "phoneClassic", "tablet", "tabletClassic"] as const;
export type LayoutProfile = (typeof layoutProfiles)[number];

export interface HudLayoutRecord extends Partial<Record<LayoutProfile, HudLayout>> {
  /** The one touch arrangement of older versions. */
  touch?: HudLayout;
  /** The editor's toolbar. */
  bar?: { x?: number; y?: number; folded?: boolean };
}

export interface HudBlock {
  readonly key: string;
  readonly label: TextKey;
  /** Classes of the HUD root's children that belong to the block. */
  readonly classes: readonly string[];
  readonly lowest: number;
  readonly highest: number;
}

const n = classNames;
const block = (
  key: string,
  label: TextKey,
  classes: readonly string[],
  lowest = 0.6,
  highest = 1.5,
): HudBlock => ({ key, label, classes, lowest, highest });

export const hudBlocks: readonly HudBlock[] = [
  block("map", "มินิแมพ", [n.mapBar, n.hudMute, n.channelButton, n.channelList], 0.6, 1.6),
  block("quick", "เมนูข้างจอ", [n.quick]),
  block("score", "แถบคะแนน / สถานะ", [n.scoreBar, n.announce]),
  block("event", "กิจกรรม / บูสต์", [n.eventBox]),
  block("target", "แถบเป้าหมาย", [n.targetBar]),
  block("char", "สถานะตัวละคร", [n.charBar]),
  block("cmd", "แถบคำสั่ง", [n.commandBar]),
  block("chat", "แชท", [n.chatLines, n.chatTabs, n.chatMini]),
  block("quest", "กล่องเควส", [n.questBox]),
  block("team", "ทีม / ศัตรูใกล้", [n.roster], 0.5),
];

export function clampBlockScale({ lowest, highest }: HudBlock, scale: number): number {
  return Math.round(clamp(scale, lowest, highest) * 100) / 100;
}

/** The HUD root's children that belong to a block. */
export const blockElements = (root: HTMLElement, { classes }: HudBlock): HTMLElement[] =>
  ([...root.children] as HTMLElement[]).filter((child) =>
    classes.some((className) => child.classList.contains(className)),
  );

export function layoutProfile(): LayoutProfile {
  if (!isTouchUi()) return "desk";
  const device = Math.min(innerWidth, innerHeight) >= 600 ? "tablet" : "phone";
  return document.body.classList.contains(bodyClasses.compact) ? device : `${device}Classic`;
}

export function hudLayoutRecord(): HudLayoutRecord {
  Settings.hudLayout = recordOr(Settings.hudLayout);
  return Settings.hudLayout as HudLayoutRecord;
}

/** The arrangement for this device, empty at first. */
export function currentHudLayout(): HudLayout {
  const record = hudLayoutRecord();
  const profile = layoutProfile();
  if (!record[profile] && record.touch && profile.endsWith("Classic")) {
    record[profile] = structuredClone(record.touch);
  }
  record[profile] ??= {};
  return record[profile];
}

/** Puts an arrangement on the HUD, over each element's own place and size. */
export function applyHudLayout(root: HTMLElement, layout: HudLayout = currentHudLayout()): void {
  for (const hudBlock of hudBlocks) {
    const { x = 0, y = 0, s = 1 } = layout[hudBlock.key] ?? {};
    const offset = x || y ? `${x}px ${y}px` : "";
    const scale = s !== 1 ? String(s) : "";
    for (const { style } of blockElements(root, hudBlock)) {
      if (style.translate !== offset) style.translate = offset;
      if (style.scale === scale) continue;
      style.scale = scale;
      // For a block that brings itself to its size.
      style.setProperty("--own-scale", scale);
    }
  }
}
