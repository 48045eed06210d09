// The drawings on the pad's buttons and in the touch menu, in a box of 40 by 40.
import { drawIcon } from "../kit/icons";

// biome-ignore format: a drawing a line
const touchMenuIcons = {
  item:    "M10 15h20l3 19H7zM15 19v-7a5 5 0 0 1 10 0v7",
  skill:   "M20 5l4.500 10 10.500 1-8 7.500 2.500 10.500-9.500-5.500-9.500 5.500 2.500-10.500-8-7.500 10.500-1z",
  quest:   "M10 6h14l6 6v22H10zM15 18h10M15 25h10",
  network: "M10 14a5 5 0 1 0 10 0a5 5 0 1 0-10 0M5 33c0-12 20-12 20 0M25 9a5 5 0 0 1 0 10M29 24c4 1 6 4 6 9",
  emote:   "M6 20a14 14 0 1 0 28 0a14 14 0 1 0-28 0M15 16v1M25 16v1M14 24q6 6 12 0",
  potion:  "M15 6h10M17 6v9L8 31q-1 3 2 3h20q3 0 2-3l-9-16V6M12 25h16",
  chat:    "M6 9h28v18H19l-8 7v-7H6zM13 18h14",
  system:  "M13 20a7 7 0 1 0 14 0a7 7 0 1 0-14 0M20 5v4M20 31v4M5 20h4M31 20h4M9.500 9.500l3 3M27.500 27.500l3 3M9.500 30.500l3-3M27.500 12.500l3-3",
  touch:   "M15 24V8a3 3 0 0 1 6 0v10l9 2q2 1 2 3l-2 12H17l-9-10q2-5 7-1",
  guide:   "M20 11Q13 6 5 9v21q8-3 15 2 7-5 15-2V9q-8-3-15 2v21",
  gm:      "M20 3l16 4v14q0 11-16 16Q4 32 4 21V7zM17 15q-7-2-7 4.500T17 24v-4M22 24v-9l4 5 4-5v9",
  target:  "M9 20a11 11 0 1 0 22 0a11 11 0 1 0-22 0M20 4v9M20 27v9M4 20h9M27 20h9",
  ally:    "M14 13a6 6 0 1 0 12 0a6 6 0 1 0-12 0M8 34c0-14 24-14 24 0",
  menu:    "M9 11h22M9 20h22M9 29h22",
} as const;

export type TouchIcon = keyof typeof touchMenuIcons;

export const touchIcon = (name: TouchIcon): SVGSVGElement => drawIcon([[touchMenuIcons[name]]]);
