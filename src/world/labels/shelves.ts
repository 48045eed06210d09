// Where pictures lie on a square sheet: side by side on shelves, each as high as what stands on it.

/** The room that a picture may take, also when it changes. */
export interface Spot {
  readonly x: number;
  readonly y: number;
  readonly width: number;
  readonly height: number;
}

interface Shelf {
  readonly y: number;
  readonly height: number;
  used: number;
}

/** Rooms are cut to such steps, so that a number that counts up or down can stay in its own. */
const step = 16;
const inSteps = (length: number): number => Math.ceil(length / step) * step;

export class Shelves {
  private shelves: Shelf[] = [];

  constructor(
    public size: number,
    private readonly largest: number,
  ) {}

  /** Whether an empty sheet could ever hold it. */
  fits(width: number, height: number): boolean {
    return Math.max(inSteps(width), inSteps(height)) <= this.largest;
  }

  /** Null when the sheet is full, or too small. */
  place(forWidth: number, forHeight: number): Spot | null {
    const width = inSteps(forWidth);
    const height = inSteps(forHeight);
    const { shelves, size } = this;
    let shelf = shelves.find((each) => each.height === height && each.used + width <= size);
    if (!shelf) {
      const last = shelves.at(-1);
      const y = last ? last.y + last.height : 0;
      if (width > size || y + height > size) return null;
      shelf = { y, height, used: 0 };
      shelves.push(shelf);
    }
    shelf.used += width;
    return { x: shelf.used - width, y: shelf.y, width, height };
  }

  /** Starts anew, on a sheet of twice the size if wanted and possible. */
  clear(grows: boolean): void {
    this.shelves = [];
    if (grows && this.size < this.largest) this.size *= 2;
  }
}
