// The relay by which a player tells that he wears another body, looks like somebody else, or is himself again.
import { isSafeName, textOr } from "../../core/read";
import { isRaceCode } from "../../game/rules/characters/races";
import { keys, relays } from "../../net/codes";
import type { Payload, RelayKind } from "./types";
import { numberAt, recordAt, textAt } from "./values";

export type Shape =
  | { readonly kind: "own" }
  /** A monster's model. */
  | { readonly kind: "body"; readonly name: string }
  | {
      readonly kind: "mimic";
      readonly race: string;
      readonly skin: number;
      readonly equipment: string;
      readonly fashion: string;
    };

/** Both texts become part of a file's address, so anything but a plain name or a known race is dropped. */
function readShape(payload: Payload): Shape | null {
  const text = textAt(payload, keys.body.look);
  if (text === "") return { kind: "own" };
  if (isSafeName(text)) return { kind: "body", name: text };
  const [, race = "", skin] = /^mimic:(\w+):(\d{1,4})$/.exec(text) ?? [];
  if (!isRaceCode(race)) return null;
  const { e, f } = recordAt(payload, keys.body.mimic);
  return { kind: "mimic", race, skin: Number(skin), equipment: textOr(e), fashion: textOr(f) };
}

export const transformEvent: RelayKind<Shape, { actor: number; shape: Shape }> = {
  code: relays.body,
  write: (shape, me) =>
    shape.kind === "mimic"
      ? {
          [keys.body.who]: me,
          [keys.body.look]: `mimic:${shape.race}:${shape.skin}`,
          [keys.body.mimic]: JSON.stringify({ e: shape.equipment, f: shape.fashion }),
        }
      : { [keys.body.who]: me, [keys.body.look]: shape.kind === "body" ? shape.name : "" },
  read(payload) {
    const shape = readShape(payload);
    return shape && { actor: numberAt(payload, keys.body.who), shape };
  },
};
