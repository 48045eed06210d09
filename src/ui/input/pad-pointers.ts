// How the rest of the page knows the gamepad, which clicks as a mouse would.

/** On the html element while the pad's buttons belong to a window, and not to the game. */
export const padInWindowClass = "pad-in-window";

export const padPointerIds = { focus: 41, cursor: 42 } as const;

/** Such a pointer can't be captured, and is no mouse button that could be bound. */
export const isPadPointer = (event: Event): boolean =>
  !event.isTrusted &&
  event instanceof PointerEvent &&
  (event.pointerId === padPointerIds.focus || event.pointerId === padPointerIds.cursor);
