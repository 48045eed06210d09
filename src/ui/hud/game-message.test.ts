// @vitest-environment happy-dom
import { expect, it, vi } from "vitest";
import { GameMessage } from "./game-message";

it("lets good news have its time before the next message", () => {
  vi.useFakeTimers();
  const message = new GameMessage();
  const shown = () => !message.root.classList.contains("gone") && message.root.textContent;
  message.cheer("Level up");
  for (const text of ["1 of 3", "2 of 3"]) message.show(text);
  vi.advanceTimersByTime(1900);
  expect(shown()).toBe("Level up");
  vi.advanceTimersByTime(200);
  expect(shown()).toBe("2 of 3");
  vi.advanceTimersByTime(2000);
  expect(shown()).toBe(false);
  vi.useRealTimers();
});
