// The way into a game on the server, at the entry and again after a lost line.
import { translate } from "../../core/text";
import { events } from "../../net/codes";
import type { GameSession } from "../../net/session/session";
import type { Lifetime } from "../../world/engine/lifetime";
import type { Flat, Point } from "../../world/space";

export interface JoinRequest {
  readonly session: GameSession;
  readonly life: Lifetime;
  readonly gameId: number;
  readonly code: number;
  readonly cid: number;
  /** In the server's axes. */
  readonly position: Point;
  readonly direction: Flat;
}

/** Seconds. The server lets everybody in when all have loaded, and doesn't wait for ever. */
const readyWait = 15;

/** Gives the player's actor. Once the life has ended it sends nothing more, and rejects. */
export async function joinGame(request: JoinRequest): Promise<number> {
  const { session, gameId } = request;
  const waiting = request.life.child();
  // The word may come before the answers do.
  const allReady = new Promise<void>((done, fail) => {
    waiting.add(session.on(events.allReady, () => done()));
    waiting.later(readyWait, () => fail(new Error(`event ${events.allReady} timed out`)));
    waiting.add(() => fail(new Error("left")));
  });
  const sayReady = async (): Promise<void> => {
    if (!waiting.disposed) await session.joinGame(gameId, request.code);
    if (!waiting.disposed) await session.gameReady();
  };
  try {
    await Promise.all([allReady, sayReady()]);
    if (waiting.disposed) throw new Error("left");
  } finally {
    waiting.dispose();
  }
  const actor = await session.createPlayer(gameId, request.cid, request.position, request.direction);
  if (actor === 0) throw new Error(translate("เซิร์ฟเวอร์ไม่ให้เข้าภารกิจนี้"));
  return actor;
}
