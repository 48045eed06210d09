// The page's one renderer, scene, lights and camera, drawn into a container element for the page's life.
import {
  Color,
  DirectionalLight,
  Fog,
  HemisphereLight,
  PerspectiveCamera,
  Scene,
  Vector3,
  WebGLRenderer,
} from "three";
import { sortWithoutGarbage } from "./draw-order";
import { FrameLoop } from "./frame-loop";
import { gpuRendererName, isSoftwareRenderer } from "./quality-guess";
import { startTicker } from "./ticker";

/** A part of the canvas, in fractions of its size, from the bottom left corner. */
export interface ViewRect {
  readonly x: number;
  readonly y: number;
  readonly width: number;
  readonly height: number;
}

export const defaultSkyColor = 0x9fc4e8;
export const defaultFog = (): Fog => new Fog(defaultSkyColor, 120, 420);
const wholeView: ViewRect = { x: 0, y: 0, width: 1, height: 1 };
const tickerBeat = 100;
/** Where the sun stands, seen from what it lights. */
const sunOffset = new Vector3(30, 60, 20);

export class RenderEngine extends FrameLoop {
  readonly renderer: WebGLRenderer;
  readonly canvas: HTMLCanvasElement;
  readonly scene = new Scene();
  readonly hemi = new HemisphereLight(0xffffff, 0x667755, 1.8);
  readonly sun = new DirectionalLight(0xffffff, 1.3);
  readonly camera = new PerspectiveCamera(50, 1, 0.1, 1500);
  /** The part of the canvas that shows the world; null for all of it. */
  rect: ViewRect | null = null;

  constructor(container: HTMLElement) {
    super();
    this.renderer = openRenderer();
    this.renderer.setPixelRatio(Math.min(devicePixelRatio, 2));
    sortWithoutGarbage(this.renderer);
    this.canvas = this.renderer.domElement;
    container.append(this.canvas);

    this.scene.background = new Color(defaultSkyColor);
    this.scene.fog = defaultFog();
    this.scene.add(this.hemi, this.sun, this.sun.target);
    this.lightAround(this.sun.target.position);

    this.resize();
    addEventListener("resize", () => this.redrawAtOnce());
    const nextFrame = (stamp: number): void => {
      requestAnimationFrame(nextFrame);
      this.frame(stamp);
    };
    requestAnimationFrame(nextFrame);
    startTicker(() => this.tick(document.hidden), tickerBeat);
  }

  /** Shadows fall only near this point; the light is the same everywhere. */
  lightAround(point: Vector3): void {
    this.sun.target.position.copy(point);
    this.sun.position.copy(point).add(sunOffset);
  }

  render(): void {
    this.renderer.render(this.scene, this.camera);
  }

  resize(): void {
    const parent = this.canvas.parentElement;
    const width = parent?.clientWidth ?? 0;
    const height = parent?.clientHeight ?? 0;
    const rect = this.rect ?? wholeView;
    this.renderer.setSize(width, height);
    this.renderer.setViewport(rect.x * width, rect.y * height, rect.width * width, rect.height * height);
    this.renderer.setScissor(rect.x * width, rect.y * height, rect.width * width, rect.height * height);
    this.renderer.setScissorTest(this.rect !== null);
    this.camera.aspect = (rect.width * width) / (rect.height * height || 1);
    this.camera.updateProjectionMatrix();
  }

  /** Draws the world in a part of the canvas only, such as beside a window; null for the whole canvas. */
  setRect(rect: ViewRect | null): void {
    const next = normalised(rect);
    if (sameRect(next, this.rect)) return;
    this.rect = next;
    if (next) {
      // What the smaller view no longer covers would keep its last picture.
      this.renderer.setScissorTest(false);
      this.renderer.clear();
    }
    this.redrawAtOnce();
  }

  /** A new size empties the canvas, and with few frames a second the page would show it so. */
  private redrawAtOnce(): void {
    this.resize();
    this.render();
  }
}

function openRenderer(): WebGLRenderer {
  const renderer = new WebGLRenderer({ antialias: true });
  if (!isSoftwareRenderer(gpuRendererName(renderer.getContext()))) return renderer;
  // Without a graphics chip, smooth edges take longer than the whole rest of the picture.
  renderer.dispose();
  renderer.forceContextLoss();
  return new WebGLRenderer({ antialias: false });
}

const normalised = (rect: ViewRect | null): ViewRect | null =>
  rect && !(rect.x <= 0 && rect.y <= 0 && rect.width >= 1 && rect.height >= 1) ? rect : null;

const sameRect = (a: ViewRect | null, b: ViewRect | null): boolean =>
  a === b ||
  (a !== null && b !== null && a.x === b.x && a.y === b.y && a.width === b.width && a.height === b.height);
