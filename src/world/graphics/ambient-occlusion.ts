// Ambient occlusion: darkens corners and the ground below things, by how much of the space before a point is taken up.
// For each point it looks along some lines across the picture for the highest thing on either side (ground truth
// ambient occlusion), and takes the grain out of the result while it lays it over the picture.
import {
  NoBlending,
  type PerspectiveCamera,
  RedFormat,
  ShaderMaterial,
  Vector2,
  type WebGLRenderer,
  WebGLRenderTarget,
} from "three";
import { FullScreenQuad, Pass } from "three/addons/postprocessing/Pass.js";

/**
 * Each field reaches the occlusion shader as the uniform of the same name, so both must be renamed
 * together. The numbers are copied when the pass is made; later changes to the object have no
 * effect.
 */
export interface OcclusionLook {
  /** How far away things still darken, in metres. */
  readonly radius: number;
  /** Above 1, more of the steps are taken nearby. */
  readonly distanceExponent: number;
  /** How deep things are behind what is seen of them, in metres. */
  readonly thickness: number;
  /** The strength: the brightness that is left is raised to this power. */
  readonly scale: number;
}

const vertexShader = `
varying vec2 vUv;
void main() {
  vUv = uv;
  gl_Position = vec4(position.xy, 0.0, 1.0);
}`;

/**
 * Depth is turned back into places in the camera's space. Each line is searched both ways for the
 * largest cosine between the view and a sample, and samples fade out towards the radius. With an
 * exponent of 2 and a start of 0.5, the five steps lie at 0.01, 0.09, 0.25, 0.49 and 0.81 of the
 * reach. An open surface that faces the viewer has tilt 0 and horizons at plus and minus 90
 * degrees: 0.25 * (2 + 1 + 1) = 1, full light.
 */
const occlusionShader = `
#include <common>
uniform sampler2D depthMap;
uniform mat4 projection, unprojection;
uniform vec2 size;
uniform float radius, distanceExponent, thickness, scale;
varying vec2 vUv;

vec3 placeAt(vec2 at) {
  vec4 place = unprojection * vec4(vec3(at, textureLod(depthMap, at, 0.0).r) * 2.0 - 1.0, 1.0);
  return place.xyz / place.w;
}

// The smaller of the two steps stays on the same surface.
vec3 slope(vec3 place, vec2 step) {
  vec3 ahead = placeAt(vUv + step) - place;
  vec3 behind = place - placeAt(vUv - step);
  return abs(ahead.z) < abs(behind.z) ? ahead : behind;
}

float highest(vec3 place, vec3 view, vec2 reach, float start, float horizon) {
  for (int i = 0; i < STEPS; i++) {
    vec2 at = vUv + reach * pow((float(i) + start) / float(STEPS), distanceExponent);
    if (any(greaterThan(abs(at - 0.5), vec2(0.5)))) break;
    vec3 way = placeAt(at) - place;
    if (abs(way.z) > thickness) continue;
    float far = length(way) / radius;
    horizon = mix(max(horizon, dot(way, view) / max(far * radius, 1e-4)), horizon, min(1.0, far * far));
  }
  return horizon;
}

void main() {
  vec3 place = placeAt(vUv);
  float across = 0.5 * radius * projection[1][1] / -place.z;
  // Far things and the sky have nothing to show.
  if (across * size.y < 1.5) {
    gl_FragColor = vec4(1.0);
    return;
  }
  vec2 texel = 1.0 / size;
  vec3 normal = normalize(cross(slope(place, vec2(texel.x, 0.0)), slope(place, vec2(0.0, texel.y))));
  vec3 view = normalize(-place);
  place *= 0.999;
  // Sixteen turns that repeat every four points, so that the average of a square has seen all of them.
  ivec2 cell = ivec2(gl_FragCoord.xy) & 3;
  float turn = float((cell.x * 4 + cell.y * 9 + cell.x * cell.y * 2) & 15) / 16.0;
  float start = 0.25 + 0.75 * fract(turn * 7.0 + 0.5 * float(cell.x & 1));
  float light = 0.0;
  for (int i = 0; i < LINES; i++) {
    float angle = (float(i) + turn) / float(LINES) * PI;
    vec3 line = vec3(cos(angle), sin(angle), 0.0);
    vec3 side = normalize(cross(line, view));
    vec3 ahead = cross(view, side);
    vec3 flatNormal = normal - side * dot(normal, side);
    float weight = length(flatNormal);
    flatNormal /= max(weight, 1e-4);
    float tilt = sign(dot(flatNormal, ahead)) * acos(clamp(dot(flatNormal, view), 0.0, 1.0));
    vec2 reach = line.xy * across * vec2(size.y / size.x, 1.0);
    // Below its own surface a point sees nothing.
    float up = acos(clamp(highest(place, view, reach, start, cos(tilt + PI / 2.0)), -1.0, 1.0));
    float down = -acos(clamp(highest(place, view, -reach, start, cos(tilt - PI / 2.0)), -1.0, 1.0));
    light += weight * 0.25 * (
      2.0 * cos(tilt) + 2.0 * (up + down) * sin(tilt) - cos(2.0 * up - tilt) - cos(2.0 * down - tilt));
  }
  gl_FragColor = vec4(pow(clamp(light / float(LINES), 0.0, 1.0), scale));
}`;

/**
 * Sixteen samples, one point apart, span one repeat of the turns, which averages the grain away.
 * At 10 metres, a sample 0.1 metres nearer or farther counts half, and from 0.2 metres on only
 * 0.001, so shade hardly leaks across edges. That floor also keeps the sum of the weights above
 * zero for the division.
 */
const blendShader = `
uniform sampler2D colourMap, depthMap, lightMap;
uniform vec2 size;
uniform float near, far;
varying vec2 vUv;

float distanceAt(vec2 at) {
  return near * far / (far - textureLod(depthMap, at, 0.0).r * (far - near));
}

void main() {
  float here = distanceAt(vUv);
  float light = 0.0;
  float weights = 0.0;
  for (int x = -2; x < 2; x++) for (int y = -2; y < 2; y++) {
    vec2 at = vUv + (vec2(x, y) + 0.5) / size;
    float weight = max(0.001, 1.0 - abs(distanceAt(at) - here) / (0.02 * here));
    light += weight * textureLod(lightMap, at, 0.0).r;
    weights += weight;
  }
  gl_FragColor = textureLod(colourMap, vUv, 0.0) * vec4(vec3(light / weights), 1.0);
}`;

/**
 * Wraps each value as a uniform. Numbers are copied, but matrices, vectors and textures stay
 * shared, so changes made to them in place show in the next drawing. The defines allow at most 3
 * lines * 2 sides * 5 steps = 30 horizon samples for a point.
 */
const shader = (fragmentShader: string, values: Readonly<Record<string, unknown>>): ShaderMaterial =>
  new ShaderMaterial({
    vertexShader,
    fragmentShader,
    uniforms: Object.fromEntries(Object.entries(values).map(([name, value]) => [name, { value }])),
    defines: { LINES: 3, STEPS: 5 },
    depthTest: false,
    depthWrite: false,
    blending: NoBlending,
  });

/** Needs a composer whose buffers carry a depth texture. */
export class AmbientOcclusionPass extends Pass {
  /** How much light reaches each point of the picture. */
  private readonly light = new WebGLRenderTarget(1, 1, { depthBuffer: false, format: RedFormat });
  /**
   * Both materials hold this very vector, so it has to be changed in place, not replaced.
   */
  private readonly size = new Vector2();
  private readonly occlusion: ShaderMaterial;
  private readonly blend: ShaderMaterial;
  private readonly quad = new FullScreenQuad();

  constructor(
    private readonly camera: PerspectiveCamera,
    look: OcclusionLook,
  ) {
    super();
    const { size, light } = this;
    // Three.js rewrites these matrices in place when the camera's projection is updated, so
    // handing them over once is enough.
    const { projectionMatrix: projection, projectionMatrixInverse: unprojection } = camera;
    this.occlusion = shader(occlusionShader, { ...look, depthMap: null, projection, unprojection, size });
    const maps = { colourMap: null, depthMap: null, lightMap: light.texture };
    this.blend = shader(blendShader, { ...maps, size, near: 0, far: 0 });
  }

  /**
   * Has to run before the first drawing, since both shaders divide by a size that starts at 0 by
   * 0. A composer calls it when the pass is added and when it is resized itself.
   */
  override setSize(width: number, height: number): void {
    this.size.set(width, height);
    this.light.setSize(width, height);
  }

  override render(renderer: WebGLRenderer, writeBuffer: WebGLRenderTarget, drawn: WebGLRenderTarget): void {
    const { occlusion, blend, camera } = this;
    const { texture, depthTexture } = drawn;
    // Set anew for each drawing, since a composer swaps its buffers and the depth may come from
    // the other one.
    occlusion.uniforms["depthMap"].value = depthTexture;
    // Replaces these four uniforms only; lightMap and size stay as the constructor set them.
    Object.assign(blend.uniforms, {
      colourMap: { value: texture },
      depthMap: { value: depthTexture },
      near: { value: camera.near },
      far: { value: camera.far },
    });
    // The light has to be complete before the blend reads it.
    this.draw(renderer, occlusion, this.light);
    this.draw(renderer, blend, this.renderToScreen ? null : writeBuffer);
  }

  override dispose(): void {
    this.light.dispose();
    this.occlusion.dispose();
    this.blend.dispose();
  }

  private draw(renderer: WebGLRenderer, material: ShaderMaterial, target: WebGLRenderTarget | null): void {
    this.quad.material = material;
    renderer.setRenderTarget(target);
    this.quad.render(renderer);
  }
}
