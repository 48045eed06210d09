// Dragging a name of the room onto another slot, with a mouse or a pen.
import type { Lifetime } from "../../../world/engine/lifetime";
import { makeElement } from "../../kit/elements";
import type { Board } from "./types";

/** Pixels; a shorter way is a click. */
const leastWay = 6;
/** Where the pointer holds the ghost, in the board's units. */
const grip = { x: 45, y: 20 };

export class SlotDrag {
  /** A drop has just happened: the click that follows it is none. */
  hasDropped = false;
  private press: Lifetime | null = null;
  private ghost: HTMLElement | null = null;

  constructor(
    private readonly board: Board,
    private readonly onDrop: (onto: number, from: number) => void,
  ) {}

  get isOn(): boolean {
    return this.ghost !== null;
  }

  start(down: PointerEvent, from: number, label: string): void {
    const isDragButton = down.button === 0 || down.button === 2;
    if (down.pointerType === "touch" || !isDragButton || this.board.state.moveFrom !== null) return;
    this.stop();
    const press = this.board.life.child();
    this.press = press;
    press.add(() => {
      this.ghost?.remove();
      this.ghost = null;
    });
    press.listen(window, "pointermove", (event: PointerEvent) => this.move(event, down, label));
    press.listen(window, "pointerup", (event: PointerEvent) => this.drop(event, from));
    press.listen(window, "pointercancel", () => this.stop());
  }

  stop(): void {
    this.press?.dispose();
    this.press = null;
  }

  private move({ clientX, clientY }: PointerEvent, down: PointerEvent, label: string): void {
    const scale = Number(this.board.root.style.getPropertyValue("--mws"));
    if (!this.ghost) {
      if (Math.hypot(clientX - down.clientX, clientY - down.clientY) < leastWay) return;
      this.ghost = makeElement("div", "mw-dragghost", label);
      this.ghost.style.scale = String(scale);
      document.body.append(this.ghost);
      this.board.update({ slotMenu: null });
    }
    this.ghost.style.translate = `${clientX - grip.x * scale}px ${clientY - grip.y * scale}px`;
  }

  private drop({ clientX, clientY }: PointerEvent, from: number): void {
    const { board, isOn } = this;
    this.stop();
    if (!isOn) return;
    this.hasDropped = true;
    board.life.later(0, () => {
      this.hasDropped = false;
    });
    const cell = document.elementFromPoint(clientX, clientY)?.closest<HTMLElement>("[data-slot]");
    const onto = cell && board.root.contains(cell) ? Number(cell.dataset["slot"]) : from;
    if (onto === from) board.update();
    else this.onDrop(onto, from);
  }
}
