// A list of things to undo: whoever builds something that ends owns one.

export type Undo = () => void;

export class Scope {
  private undos: Undo[] = [];
  private ended = false;

  get disposed(): boolean {
    return this.ended;
  }

  /** Adds something to undo; runs it at once when the scope has already ended. Gives it back. */
  add<T extends Undo>(undo: T): T {
    if (this.ended) undo();
    else this.undos.push(undo);
    return undo;
  }

  /** Listens until the scope ends. */
  listen(
    target: EventTarget,
    type: string,
    // biome-ignore lint/suspicious/noExplicitAny: each event type has its own class
    fn: (event: any) => void,
    options?: AddEventListenerOptions | boolean,
  ): void {
    target.addEventListener(type, fn, options);
    this.add(() => target.removeEventListener(type, fn, options));
  }

  /** Takes something off the list without undoing it. */
  protected forget(undo: Undo): void {
    const index = this.undos.lastIndexOf(undo);
    if (index >= 0) this.undos.splice(index, 1);
  }

  /** Undoes everything, newest first. One failing entry doesn't keep the others. */
  dispose(): void {
    if (this.ended) return;
    this.ended = true;
    for (const undo of this.undos.splice(0).reverse()) {
      try {
        undo();
      } catch (error) {
        console.error("[scope]", error);
      }
    }
  }
}
