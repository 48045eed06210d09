// Puts pictures on a canvas by WebGL, all of a frame in one go. On a 2D canvas, a frame full of names and numbers costs the
// page's own thread more than the whole world does. Such a canvas is a layer of its own: in a scaled block, all that lies
// over it would be blurred.
import { Shelves, type Spot } from "./shelves";

export type Picture = HTMLCanvasElement | HTMLImageElement;

interface Place {
  readonly spot: Spot;
  /** Which of the picture's states is there, and how large that is. */
  state: number;
  width: number;
  height: number;
}

const vertexShader = `#version 300 es
layout(location = 0) in vec4 box;
layout(location = 1) in vec4 part;
layout(location = 2) in vec2 finish;
uniform vec2 view;
out vec2 at;
flat out vec4 edges;
flat out float opacity;
flat out float reach;
void main() {
  vec2 corner = vec2(gl_VertexID & 1, gl_VertexID >> 1);
  vec2 place = (box.xy + corner * box.zw) / view;
  gl_Position = vec4(place.x * 2.0 - 1.0, 1.0 - place.y * 2.0, 0.0, 1.0);
  at = part.xy + corner * part.zw;
  // The colours of a picture's edge would mix with its neighbour's.
  edges = vec4(part.xy + 0.5, part.xy + part.zw - 0.5);
  opacity = finish.x;
  reach = finish.y;
}`;

const fragmentShader = `#version 300 es
precision highp float;
uniform sampler2D sheet;
in vec2 at;
flat in vec4 edges;
flat in float opacity;
flat in float reach;
out vec4 drawn;
vec4 beside(float x, float y) {
  return texture(sheet, clamp(at + reach * vec2(x, y), edges.xy, edges.zw) / vec2(textureSize(sheet, 0)));
}
void main() {
  drawn = beside(-1.0, -1.0);
  if (reach > 0.0) drawn = (drawn + beside(1.0, -1.0) + beside(-1.0, 1.0) + beside(1.0, 1.0)) / 4.0;
  drawn *= opacity;
}`;

const firstSize = 1024;
const largestSize = 4096;
const mostAtOnce = 256;
/** A box, its part of the sheet, an opacity and a reach. */
const numbersEach = 10;

const states = new WeakMap<Picture, number>();

/** Whoever draws anew on a canvas that may have been shown says so here. */
export const pictureChanged = (picture: Picture): void =>
  void states.set(picture, (states.get(picture) ?? 0) + 1);

export const isLoaded = (image: HTMLImageElement): boolean => image.complete && image.naturalWidth > 0;

/** All pictures lie on one texture; whatever is wanted and has no place there gets one. */
export class PictureSheet {
  /** Of the pictures that come next, 0 to 1. */
  opacity = 1;
  private readonly gl: WebGL2RenderingContext | null;
  private view: WebGLUniformLocation | null = null;
  private ratio = 1;
  private readonly shelves = new Shelves(firstSize, largestSize);
  private places = new WeakMap<Picture, Place>();
  private readonly boxes = new Float32Array(mostAtOnce * numbersEach);
  private waiting = 0;
  private isBlank = true;
  private frame = 0;
  /** In which frame the sheet was emptied last. */
  private emptiedIn = Number.NEGATIVE_INFINITY;

  constructor(private readonly canvas: HTMLCanvasElement) {
    this.gl = canvas.getContext("webgl2", { antialias: false, depth: false });
    this.setUp();
    canvas.addEventListener("webglcontextlost", (event) => event.preventDefault());
    canvas.addEventListener("webglcontextrestored", () => this.setUp());
  }

  /** Empties the canvas. Boxes are told in parts of this width and height, from the top left corner. */
  begin(width: number, height: number, ratio: number): void {
    const { canvas, gl } = this;
    const across = Math.round(width * ratio);
    const down = Math.round(height * ratio);
    this.frame += 1;
    this.ratio = ratio;
    if (canvas.width !== across || canvas.height !== down) {
      canvas.width = across;
      canvas.height = down;
      gl?.viewport(0, 0, across, down);
    }
    gl?.uniform2f(this.view, width, height);
    // What isn't touched costs the browser nothing.
    if (!this.isBlank) gl?.clear(gl.COLOR_BUFFER_BIT);
    this.isBlank = true;
  }

  /** Puts a picture on a box. One of negative width is mirrored. */
  draw(picture: Picture, left: number, top: number, width: number, height: number): void {
    const place = this.placeOf(picture);
    if (!place) return;
    const { boxes } = this;
    let at = this.waiting * numbersEach;
    boxes[at++] = left;
    boxes[at++] = top;
    boxes[at++] = width;
    boxes[at++] = height;
    boxes[at++] = place.spot.x;
    boxes[at++] = place.spot.y;
    boxes[at++] = place.width;
    boxes[at++] = place.height;
    boxes[at++] = this.opacity;
    // At less than half its size a drawing would lose whole lines. Letters that are as thin would only turn grey.
    boxes[at] =
      "naturalWidth" in picture ? Math.max(0, place.width / Math.abs(width * this.ratio) / 2 - 1) : 0;
    this.waiting++;
    if (this.waiting === mostAtOnce) this.end();
  }

  /** Shows what was put on it since the last time. */
  end(): void {
    const { gl, waiting } = this;
    if (!gl || waiting === 0) return;
    gl.bufferData(gl.ARRAY_BUFFER, this.boxes, gl.STREAM_DRAW, 0, waiting * numbersEach);
    gl.drawArraysInstanced(gl.TRIANGLE_STRIP, 0, 4, waiting);
    this.waiting = 0;
    this.isBlank = false;
  }

  private placeOf(picture: Picture): Place | null {
    const state = states.get(picture) ?? 0;
    let place = this.places.get(picture);
    if (place?.state === state) return place;
    const isFile = "naturalWidth" in picture;
    if (isFile && !isLoaded(picture)) return null;
    const width = isFile ? picture.naturalWidth : picture.width;
    const height = isFile ? picture.naturalHeight : picture.height;
    if (!place || place.spot.width < width || place.spot.height < height) {
      const spot = this.findSpot(width, height);
      if (!spot) return null;
      place = { spot, state, width, height };
      this.places.set(picture, place);
    } else this.end();
    Object.assign(place, { state, width, height });
    const { gl } = this;
    gl?.texSubImage2D(gl.TEXTURE_2D, 0, place.spot.x, place.spot.y, gl.RGBA, gl.UNSIGNED_BYTE, picture);
    return place;
  }

  /** What is still wanted comes back by itself. A sheet that is full again at once is too small, and grows. */
  private findSpot(width: number, height: number): Spot | null {
    const { shelves } = this;
    if (!shelves.fits(width, height)) return null;
    for (;;) {
      const spot = shelves.place(width, height);
      if (spot) return spot;
      this.end();
      const { size } = shelves;
      shelves.clear(this.frame - this.emptiedIn < 2 || Math.max(width, height) > size);
      if (shelves.size > size) this.makeTexture();
      this.emptiedIn = this.frame;
      this.places = new WeakMap();
    }
  }

  private makeTexture(): void {
    const { gl } = this;
    const { size } = this.shelves;
    gl?.texImage2D(gl.TEXTURE_2D, 0, gl.RGBA, size, size, 0, gl.RGBA, gl.UNSIGNED_BYTE, null);
  }

  private setUp(): void {
    const { gl } = this;
    if (!gl) return;
    const program = gl.createProgram();
    for (const [kind, source] of [
      [gl.VERTEX_SHADER, vertexShader],
      [gl.FRAGMENT_SHADER, fragmentShader],
    ] as const) {
      const shader = gl.createShader(kind);
      if (!shader) return;
      gl.shaderSource(shader, source);
      gl.compileShader(shader);
      gl.attachShader(program, shader);
    }
    gl.linkProgram(program);
    gl.useProgram(program);
    this.view = gl.getUniformLocation(program, "view");

    gl.bindBuffer(gl.ARRAY_BUFFER, gl.createBuffer());
    let offset = 0;
    [4, 4, 2].forEach((numbers, attribute) => {
      gl.enableVertexAttribArray(attribute);
      gl.vertexAttribPointer(attribute, numbers, gl.FLOAT, false, 4 * numbersEach, offset);
      gl.vertexAttribDivisor(attribute, 1);
      offset += 4 * numbers;
    });

    gl.bindTexture(gl.TEXTURE_2D, gl.createTexture());
    for (const [name, value] of [
      [gl.TEXTURE_MIN_FILTER, gl.LINEAR],
      [gl.TEXTURE_WRAP_S, gl.CLAMP_TO_EDGE],
      [gl.TEXTURE_WRAP_T, gl.CLAMP_TO_EDGE],
    ] as const)
      gl.texParameteri(gl.TEXTURE_2D, name, value);
    gl.pixelStorei(gl.UNPACK_PREMULTIPLY_ALPHA_WEBGL, true);
    gl.enable(gl.BLEND);
    gl.blendFunc(gl.ONE, gl.ONE_MINUS_SRC_ALPHA);
    this.shelves.clear(false);
    this.places = new WeakMap();
    this.makeTexture();
  }
}
