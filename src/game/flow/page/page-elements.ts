// Finds the elements that the page document came with. One that is missing is a fault of the document, so it fails.

export function pageElement<T extends HTMLElement>(id: string, kind: new () => T): T {
  const found = document.getElementById(id);
  if (!(found instanceof kind)) throw new Error(`The page has no ${kind.name} called ${id}`);
  return found;
}

export const pageBox = (id: string): HTMLElement => pageElement(id, HTMLElement);
export const pageButton = (id: string): HTMLButtonElement => pageElement(id, HTMLButtonElement);
export const pageInput = (id: string): HTMLInputElement => pageElement(id, HTMLInputElement);
export const pageImage = (id: string): HTMLImageElement => pageElement(id, HTMLImageElement);
