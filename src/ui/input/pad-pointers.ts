// The gamepad clicks as a mouse would. Its events are known by their pointers' numbers.

export const padPointerIds = { focus: 41, cursor: 42 } as const;

/** Such a pointer can't be captured, and is no mouse button that could be bound. */
export const isPadPointer = (event: Event): boolean =>
  !event.isTrusted &&
  event instanceof PointerEvent &&
  (event.pointerId === padPointerIds.focus || event.pointerId === padPointerIds.cursor);
