// Draws the picture of one name tag: staff mark, guild, owner, name and title, with the guild's emblem beside them.

import { openPicture } from "../../core/assets/pictures";
import { config } from "../../core/config";
import { Settings } from "../../core/settings";
import { canvasFonts } from "./canvas-font";

interface GuildOfTag {
  readonly name: string;
  readonly icon?: number;
  readonly rank?: number;
  readonly members?: readonly { readonly id: number; readonly rank: number }[];
}

export interface TagFields {
  name?: string;
  level?: number | null;
  /** A second name above the main one, such as a player's account name. */
  owner?: string | null;
  /** "name%icon%rank", a guild record, "none" or nothing. */
  guild?: string | GuildOfTag | null;
  /** The account, to find the rank among a guild record's members. */
  uid?: number;
  /** 2 is an admin, any other non-zero value staff. */
  gm?: number;
  enemy?: boolean;
  monster?: boolean;
  npc?: boolean;
  title?: string | null;
}

export interface TagPicture {
  readonly canvas: HTMLCanvasElement;
  /** The point of the picture that hangs on the actor. */
  ax: number;
  ay: number;
}

export interface GuildBadge {
  name: string;
  icon: number;
  rank: number;
}

const nametagSizes = [0.6, 0.75, 1, 1.25, 1.5, 2];
/** Pictures are drawn at twice their size, so that they stay sharp. */
export const tagResolution = 2;

const fontSize = 15;
const letterSpacing = 1.5;
const lineHeight = 20;
/** Over the first line, for the two marks that Thai stacks on a letter. */
const markRoom = 7;
const badgeWidth = 36;
const emblemSize = 32;
const rankBand = 16;
const gmIcon = 100;

const colors = {
  owner: "#80ccff",
  foeOwner: "#ffa373",
  name: "#e6e6e6",
  foe: "#cc4d4d",
  guild: "#9e4fe8",
  title: "#e2c062",
  npc: "#ffcf7a",
  staff: "#ff5a40",
  admin: "#ffb020",
} as const;
const outline = { width: 2.5, color: "rgba(0,0,0,.42)" };
/** Dark red on grass can't be read without it either. */
const strongOutline = { width: 3.5, color: "rgba(40,22,6,.8)" };
const rankImages = ["", "leader", "subleader", "officer"];

export function guildBadge(guild: TagFields["guild"], uid?: number): GuildBadge | null {
  if (!guild || guild === "none") return null;
  if (typeof guild === "string") {
    const [name = "", icon, rank] = guild.split("%");
    return { name: name.replaceAll(" ", ""), icon: Number(icon) || 0, rank: Number(rank) || 0 };
  }
  const member = guild.members?.find(({ id }) => id === uid);
  return { name: guild.name, icon: guild.icon ?? 0, rank: guild.rank ?? member?.rank ?? 0 };
}

export interface TagLine {
  text: string;
  color: string;
}

function mainColor(fields: TagFields): string {
  if (fields.npc) return colors.npc;
  // A monster on the player's side is named like a friend.
  if (fields.enemy) return colors.foe;
  return fields.gm && !fields.monster ? colors.staff : colors.name;
}

/** The lines of a tag, top to bottom, as the settings have them. */
export function tagLines(fields: TagFields, badge: GuildBadge | null): TagLine[] {
  const { name, level, owner, gm, enemy, monster, npc } = fields;
  const lines: TagLine[] = [];
  if (gm)
    lines.push(gm === 2 ? { text: "[ADMIN]", color: colors.admin } : { text: "[GM]", color: colors.staff });
  if (badge) lines.push({ text: `[${badge.name}]`, color: colors.guild });
  if (owner && owner !== name && Settings.showOwner) {
    lines.push({ text: owner, color: enemy ? colors.foeOwner : colors.owner });
  }
  if (name && (Settings.showCharName || monster || npc)) {
    lines.push({ text: level ? `${name} lv.${level}` : name, color: mainColor(fields) });
  }
  return lines;
}

interface GuildImage {
  readonly image: HTMLImageElement;
  ready: boolean;
}

const guildImages = new Map<string, GuildImage>();
const waiting = new Map<string, Set<() => void>>();

/** A guild image when it is there; else the tag is drawn again once it has come. */
function guildImage(name: string, redraw: () => void): HTMLImageElement | null {
  let entry = guildImages.get(name);
  if (!entry) {
    entry = { image: openPicture(`${config.assetBase}/ui/guild/${name}.webp`), ready: false };
    guildImages.set(name, entry);
    awaitGuildImage(name, entry);
  }
  if (entry.ready) return entry.image;
  waiting.get(name)?.add(redraw);
  return null;
}

function awaitGuildImage(name: string, entry: GuildImage): void {
  waiting.set(name, new Set());
  entry.image.onload = () => {
    entry.ready = true;
    const redraws = waiting.get(name) ?? [];
    waiting.delete(name);
    for (const redraw of redraws) redraw();
  };
}

/** Emblem layers by icon number, the background first. */
export function emblemLayers(icon: number): string[] {
  if (icon === gmIcon) return ["gm"];
  return icon > gmIcon ? [`b${icon % 100}`, `a${Math.floor(icon / 100)}`] : [];
}

/** The rank above the emblem, in a column at the block's left edge. */
function drawBadge(
  context: CanvasRenderingContext2D,
  badge: GuildBadge,
  left: number,
  middle: number,
  scale: number,
  redraw: () => void,
): void {
  const layers = emblemLayers(badge.icon);
  const rankName = rankImages[badge.rank];
  const band = rankName ? rankBand * scale : 0;
  const size = emblemSize * scale;
  let top = middle - (band + (layers.length > 0 ? size : 0)) / 2;
  const rank = rankName && guildImage(rankName, redraw);
  if (rank) {
    const shrink = Math.min(1, rankBand / (rank.naturalHeight || 1)) * scale;
    const width = rank.naturalWidth * shrink;
    context.drawImage(rank, left + (size - width) / 2, top, width, rank.naturalHeight * shrink);
  }
  top += band;
  for (const name of layers) {
    const image = guildImage(name, redraw);
    if (image) context.drawImage(image, left, top, size, size);
  }
}

/** Sizes a tag's picture to its texts and draws it. */
export function drawTag(picture: TagPicture, fields: TagFields, redraw: () => void): void {
  const { canvas } = picture;
  const context = canvas.getContext("2d");
  if (!context) return;
  const scale = tagResolution * (nametagSizes.includes(Settings.tagSize) ? Settings.tagSize : 1);
  const badge = Settings.showGuild || fields.monster ? guildBadge(fields.guild, fields.uid) : null;
  const lines = tagLines(fields, badge);
  const title = Settings.showTitle && fields.title ? `- ${fields.title} -` : "";

  // Setting a canvas's size forgets its text style.
  const setStyle = (): void => {
    context.font = `${fields.npc ? 600 : 400} ${fontSize * scale}px ${canvasFonts}`;
    context.letterSpacing = `${letterSpacing * scale}px`;
  };
  setStyle();
  const textWidth = Math.max(1, ...lines.map(({ text }) => context.measureText(text).width));
  const titleWidth = title ? context.measureText(title).width : 0;
  const badgeSpace = badge ? badgeWidth * scale : 0;
  const blockWidth = badgeSpace + textWidth;
  const titleHeight = title ? lineHeight * scale : 0;
  canvas.width = Math.ceil(Math.max(blockWidth, titleWidth) + 8 * scale);
  canvas.height = Math.ceil(lines.length * lineHeight * scale + titleHeight + (6 + markRoom) * scale);
  picture.ax = canvas.width / 2 + (badge ? 20 * scale : 0);
  picture.ay = canvas.height;

  setStyle();
  context.translate(0, markRoom * scale);
  context.textBaseline = "middle";
  context.lineJoin = "round";
  const edge = fields.npc || fields.enemy ? strongOutline : outline;
  context.strokeStyle = edge.color;
  context.lineWidth = edge.width * scale;
  const write = (text: string, color: string, x: number, y: number): void => {
    context.strokeText(text, x, y);
    context.fillStyle = color;
    context.fillText(text, x, y);
  };
  context.textAlign = "center";
  if (title) write(title, colors.title, canvas.width / 2, titleHeight / 2 + 2 * scale);
  const left = (canvas.width - blockWidth) / 2;
  if (badge) context.textAlign = "left";
  lines.forEach(({ text, color }, i) => {
    const y = titleHeight + (i + 0.5) * lineHeight * scale + 3 * scale;
    write(text, color, badge ? left + badgeSpace : canvas.width / 2, y);
  });
  const middle = titleHeight + (lines.length * lineHeight * scale) / 2 + 3 * scale;
  if (badge) drawBadge(context, badge, left, middle, scale, redraw);
}
