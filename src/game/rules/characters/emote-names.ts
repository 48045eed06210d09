// The emotes by their numbers on the wire: first what the body does, from 531 on the bubbles over the head.

const rows: readonly (readonly [first: number, names: string])[] = [
  [501, "wave bow sit sleep"],
  [511, "laugh cry cheer beg"],
  [521, "chat pose battle dance"],
  [531, "smile haha happy blush"],
  [541, "sad mad wrath panic"],
  [551, "tear puke sweat pervert"],
  [561, "question exclaim angry heart"],
  [571, "zzz rock scissors paper"],
  [581, "disarm"],
];

export const emoteNames: ReadonlyMap<number, string> = new Map(
  rows.flatMap(([first, names]) => names.split(" ").map((name, i) => [first + i, name] as const)),
);

/** The picture of an emote that is only a bubble. */
export const bubbleOf = (code: number): string | undefined => (code > 530 ? emoteNames.get(code) : undefined);
