// A window's code, or what it shows, may come many seconds after the press. By then it closes nothing newer.
import { GameWindow } from "../../../ui/windows/shared/game-window";

let wishes = 0;

/** The answer tells whether the player still waits for what he wished for last, and has opened nothing since. */
export function watchWish(): () => boolean {
  const [wish, { opened }] = [wishes, GameWindow];
  return () => {
    const { current } = GameWindow;
    return wish === wishes && (opened === GameWindow.opened || !current || current.staysOpen === true);
  };
}

/** The player asks for a window that takes the place of the open one. */
export function wishForWindow(): () => boolean {
  wishes++;
  return watchWish();
}
