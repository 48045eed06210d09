// A text that is written once and then shown as a picture.
import { canvasFonts } from "./canvas-font";
import { overlayRatio } from "./overlay";
import { type PictureSheet, pictureChanged } from "./picture-sheet";

export type Ruler = Pick<CanvasRenderingContext2D, "measureText">;

export interface Lettering {
  /** In CSS pixels. */
  readonly size: number;
  /** From one line to the next. */
  readonly step?: number;
  readonly colour: string;
  readonly outline?: { readonly width: number; readonly colour: string };
  /** Breaks the text into lines. */
  readonly wrap?: (ruler: Ruler, text: string) => readonly string[];
}

export class TextPicture {
  private readonly pen = document.createElement("canvas").getContext("2d");
  private written = "";

  /** Puts the middle of the text on a point. */
  draw(on: PictureSheet, text: string, x: number, y: number, lettering: Lettering): void {
    const { pen } = this;
    const { size } = lettering;
    if (!pen || size <= 0) return;
    const ratio = overlayRatio();
    const key = `${size}/${ratio}/${text}`;
    if (key !== this.written) {
      this.written = key;
      write(pen, text, ratio, lettering);
      pictureChanged(pen.canvas);
    }
    const { canvas } = pen;
    const width = canvas.width / ratio;
    const height = canvas.height / ratio;
    // Between the screen's pixels each letter would be mixed with what lies behind it.
    const whole = (place: number): number => Math.round(place * ratio) / ratio;
    on.draw(canvas, whole(x - width / 2), whole(y - height / 2), width, height);
  }
}

function write(
  pen: CanvasRenderingContext2D,
  text: string,
  ratio: number,
  { size, step = size, colour, outline, wrap }: Lettering,
): void {
  const font = `${size}px ${canvasFonts}`;
  pen.font = font;
  const lines = wrap?.(pen, text) ?? [text];
  // Thai marks stand above and below the line.
  const room = size + (outline?.width ?? 0);
  const width = Math.max(...lines.map((line) => pen.measureText(line).width)) + room;
  const height = (lines.length - 1) * step + size + room;
  // A new size also empties the canvas and forgets the font.
  pen.canvas.width = Math.ceil(width * ratio);
  pen.canvas.height = Math.ceil(height * ratio);
  pen.scale(ratio, ratio);
  pen.font = font;
  pen.textAlign = "center";
  pen.textBaseline = "middle";
  pen.lineJoin = "round";
  lines.forEach((line, i) => {
    const y = height / 2 + (i - (lines.length - 1) / 2) * step;
    if (outline) {
      pen.lineWidth = outline.width;
      pen.strokeStyle = outline.colour;
      pen.strokeText(line, width / 2, y);
    }
    pen.fillStyle = colour;
    pen.fillText(line, width / 2, y);
  });
}
