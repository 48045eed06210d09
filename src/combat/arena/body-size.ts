// How large a body is for what wants to touch it. A monster has two widths, and each test must take the right one.
import { playerHeight, playerRadius } from "../space/shapes";

export interface BodySize {
  /** What a shape adds to its own reach: only large monsters have any. */
  readonly margin: number;
  /** How wide the body is, as a radius: for whatever flies at it or leaps to it. */
  readonly girth: number;
  readonly height: number;
}

export const playerSize: BodySize = { margin: playerRadius, girth: playerRadius, height: playerHeight };

/** For a thick ray or a lob no body is thinner than a player. */
export const broadly = ({ margin }: BodySize): number => Math.max(playerRadius, margin);
