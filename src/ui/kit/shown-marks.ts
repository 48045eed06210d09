// Classes of the page that tell which of its parts are shown, for the style sheets. `:has` on the page or the HUD could
// say the same, but then the browser works out all of its styles again whenever anything in it changes.
import type { Undo } from "../../core/scope";

const marked = new Map<string, Set<HTMLElement>>();

function mark(name: string): void {
  const isShown = [...(marked.get(name) ?? [])].some(({ hidden }) => !hidden);
  document.body.classList.toggle(name, isShown);
}

/** The body has the class while the element, or another one with the same mark, isn't hidden. */
export function markWhileShown(element: HTMLElement, name: string): Undo {
  const elements = marked.get(name) ?? new Set();
  marked.set(name, elements.add(element));
  const observer = new MutationObserver(() => mark(name));
  observer.observe(element, { attributeFilter: ["hidden"] });
  mark(name);
  return () => {
    observer.disconnect();
    elements.delete(element);
    mark(name);
  };
}
