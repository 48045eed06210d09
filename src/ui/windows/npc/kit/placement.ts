// Where a keeper's window stands on a screen of some size, and what is left of the screen beside it.

export const designHeight = 1024;
/** Below this scale two panes side by side can't be read. */
const smallestScale = 0.55;
export const portraitRoom = 200;
/** A narrower strip of the world isn't worth a view of its own. */
const narrowestView = 0.3;

export interface FrameShape {
  readonly width: number;
  /** Where the background begins; the frame is empty to the left of it. */
  readonly left: number;
  /** How much of the frame's right the 3D view gives up. */
  readonly cut?: number;
  /** Ranges of x that narrow screens show one at a time. */
  readonly panes?: readonly (readonly [from: number, to: number])[];
  /** This x stands in the middle of the screen; without it the frame stands at the right edge. */
  readonly centre?: number;
}

export interface Screen {
  readonly width: number;
  readonly height: number;
  /** The touch controls make windows taller than the screen, to be dragged up and down. */
  readonly zoom: number;
}

export interface Placement {
  readonly scale: number;
  readonly offset: number;
  readonly onePane: boolean;
  readonly showsPortrait: boolean;
  /** The share of the screen's width that the 3D view keeps; 1 for all. */
  readonly view: number;
}

export function placeFrame(shape: FrameShape, pane: number, screen: Screen): Placement {
  const { width, left, cut = 0, panes = [], centre } = shape;
  const visible = width - left;
  const heightScale = (screen.height / designHeight) * screen.zoom;
  const scale = Math.min(heightScale, screen.width / visible);
  if (panes.length >= 2 && scale < smallestScale && screen.width / visible < heightScale) {
    const [from, to] = panes[pane];
    const larger = Math.min(heightScale, screen.width / (to - from));
    const offset = -from * larger + Math.max(0, (screen.width - (to - from) * larger) / 2);
    return { scale: larger, offset, onePane: true, showsPortrait: false, view: 1 };
  }
  const atEdge = screen.width - width * scale;
  const free = screen.width - visible * scale;
  return {
    scale,
    offset: centre === undefined ? atEdge : Math.max(0, Math.min(atEdge, screen.width / 2 - centre * scale)),
    onePane: false,
    showsPortrait: free >= portraitRoom,
    view: cut > 0 && free > narrowestView * screen.width ? 1 - (cut * scale) / screen.width : 1,
  };
}
