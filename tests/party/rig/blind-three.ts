// three.js as the rig's pages get it: everything is real but the renderer, which draws nothing.
import { type Camera, Color, type Object3D, type Vector2 } from "three";

export * from "three";

const nothing = (): void => {};

export class WebGLRenderer {
  readonly domElement = document.createElement("canvas");
  readonly shadowMap = {};
  readonly info = { memory: { geometries: 0, textures: 0 }, render: {}, programs: [] };
  readonly capabilities = { getMaxAnisotropy: () => 1 };
  private ratio = 1;

  constructor() {
    this.domElement.getBoundingClientRect = () => new DOMRect(0, 0, innerWidth, innerHeight);
    Object.defineProperties(this.domElement, {
      clientWidth: { value: innerWidth },
      clientHeight: { value: innerHeight },
    });
  }

  getContext = () => ({ getExtension: () => null, getParameter: () => "none" });
  getPixelRatio = (): number => this.ratio;
  getSize = (size: Vector2): Vector2 => size.set(innerWidth, innerHeight);
  getDrawingBufferSize = this.getSize;
  getClearColor = (color: Color): Color => color.copy(new Color());
  getClearAlpha = (): number => 1;
  getRenderTarget = (): null => null;
  compileAsync = async (): Promise<void> => {};
  setSize = nothing;
  setViewport = nothing;
  setScissor = nothing;
  setScissorTest = nothing;
  setClearColor = nothing;
  setRenderTarget = nothing;
  readRenderTargetPixels = nothing;
  setOpaqueSort = nothing;
  setTransparentSort = nothing;
  initTexture = nothing;
  copyFramebufferToTexture = nothing;
  compile = nothing;
  clear = nothing;
  dispose = nothing;
  forceContextLoss = nothing;

  setPixelRatio(ratio: number): void {
    this.ratio = ratio;
  }

  /** Brings the matrices up to date, as a drawn frame does. */
  render(scene: Object3D, camera: Camera): void {
    scene.updateMatrixWorld();
    camera.updateMatrixWorld();
  }
}
