// Where the next control of a script's window goes: groups move the origin, and runs line labels up.
import type { Area } from "../core/values";
import type { Spot } from "./zoom";

interface Run extends Spot {
  readonly across: boolean;
  /** The height of its highest entry, while it goes across. */
  line: number;
}

const widthWithoutArea = 400;
const leastWidth = 40;
const labelHeight = 1.4;

export class GuiLayout {
  private readonly origins: Spot[] = [{ x: 0, y: 0 }];
  private readonly runs: Run[] = [];
  private areaWidth: number | null = null;

  get origin(): Readonly<Spot> {
    return this.origins[this.origins.length - 1];
  }

  reset(): void {
    this.origins.length = 1;
    this.runs.length = 0;
    this.areaWidth = null;
  }

  beginGroup({ x, y }: Area): void {
    this.origins.push({ x: this.origin.x + x, y: this.origin.y + y });
  }

  endGroup(): void {
    if (this.origins.length > 1) this.origins.pop();
  }

  beginArea(area: Area): void {
    this.beginGroup(area);
    this.areaWidth = area.width;
    this.runs.length = 0;
    this.beginRun(false);
  }

  endArea(): void {
    this.endGroup();
    this.areaWidth = null;
    this.runs.length = 0;
  }

  beginRun(across: boolean): Run {
    const { x = 0, y = 0 } = this.runs.at(-1) ?? {};
    const run = { across, x, y, line: 0 };
    this.runs.push(run);
    return run;
  }

  endRun(): void {
    const ended = this.runs.pop();
    const outer = this.runs.at(-1);
    if (!ended || !outer) return;
    if (outer.across) {
      outer.x = ended.x;
      outer.line = Math.max(outer.line, ended.y - outer.y);
    } else outer.y = ended.y + (ended.across ? ended.line : 0);
  }

  space(pixels: number): void {
    const run = this.runs.at(-1);
    if (run) run[run.across ? "x" : "y"] += pixels;
  }

  /** Takes the room for a label of a font size. */
  nextLabel(fontSize: number): Area {
    const run = this.runs.at(-1) ?? this.beginRun(false);
    const left = this.areaWidth === null ? null : this.areaWidth - run.x;
    const width = left === null ? widthWithoutArea : run.across ? Math.max(leastWidth, left / 2) : left;
    const area = { x: run.x, y: run.y, width, height: labelHeight * fontSize };
    this.space(run.across ? width : area.height);
    run.line = Math.max(run.line, area.height);
    return area;
  }
}
