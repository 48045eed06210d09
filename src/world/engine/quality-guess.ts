// The first guess at the graphics quality, by the name of the graphics chip.

export interface Device {
  /** Gigabytes, 0 when the browser doesn't tell. */
  readonly mem: number;
  readonly mobile: boolean;
}

const software = /SwiftShader|llvmpipe|softpipe|Software|Basic Render/i;
const weakPhone =
  /Mali-4\d\d(?!\d)|Mali-T\d|Mali-G(?:31|51|52|57)(?!\d)|Adreno\D*(?:[2-5]\d\d|60\d|61\d)(?!\d)|PowerVR|SGX/i;
const strongPhone =
  /Adreno\D*(?:6[4-9]\d|[78]\d\d)(?!\d)|Mali-G(?:7[6-9]|61\d|7\d\d|81\d|91\d)(?!\d)|Immortalis|Xclipse|Apple/i;

/** Whether the processor draws, for want of a graphics chip. */
export const isSoftwareRenderer = (gpuName: string): boolean => software.test(gpuName);

export function guessQualityLevel(gpuName: string, { mem, mobile }: Device): number {
  if (isSoftwareRenderer(gpuName)) return 0;
  if (mobile) {
    if ((mem > 0 && mem <= 2) || weakPhone.test(gpuName)) return 1;
    // Safari calls the chips of ten years so, and tells no memory.
    if (mem === 0 && gpuName === "Apple GPU") return 2;
    return (mem === 0 || mem >= 6) && strongPhone.test(gpuName) ? 3 : 2;
  }
  if (mem > 0 && mem <= 4) return 3;
  if (/Intel/i.test(gpuName) && !/\bArc\b/i.test(gpuName)) return /Iris/i.test(gpuName) ? 4 : 3;
  return 5;
}

/** An iPad says that it is a Mac, which has no touch screen, and may have a trackpad. */
const isTablet = (): boolean => /Macintosh/.test(navigator.userAgent) && navigator.maxTouchPoints > 1;

export const isMobileDevice = (): boolean =>
  (matchMedia("(pointer: coarse)").matches && !matchMedia("(any-pointer: fine)").matches) ||
  /Android|iPhone|iPad|iPod|Mobile/i.test(navigator.userAgent) ||
  isTablet();

export function gpuRendererName(context: WebGLRenderingContext | WebGL2RenderingContext): string {
  try {
    const info = context.getExtension("WEBGL_debug_renderer_info");
    return String(context.getParameter(info ? info.UNMASKED_RENDERER_WEBGL : context.RENDERER) ?? "");
  } catch {
    return "";
  }
}
