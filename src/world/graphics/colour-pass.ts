// Draws the finished picture once more in other colours. Filters of the page could do the same, but not over a 3D view in
// every browser. Nothing is drawn while nobody has such a look on.
import {
  FramebufferTexture,
  GLSL3,
  Matrix3,
  Matrix4,
  Mesh,
  NoBlending,
  OrthographicCamera,
  PlaneGeometry,
  RawShaderMaterial,
  Vector2,
  Vector4,
  type WebGLRenderer,
} from "three";
import { type ColourLook, filterMatrix, lookStep, tintBlends } from "./colour-looks";

const vertexShader = `
in vec3 position;
void main() {
  gl_Position = vec4(position.xy, 0.0, 1.0);
}`;

/**
 * The order of the steps is fixed: ramp, matrix, tint, sight, the same as the numbers that
 * lookStep gives. The ramp is read at the centres of its points: with a width of 256, light 0
 * lands at 0.5 / 256 and light 1 at 255.5 / 256, so its ends don't blur. Sight is mixed in linear
 * light, hence the way there and back around its matrix.
 */
const fragmentShader = `
precision highp float;
uniform sampler2D picture, ramp, mask;
uniform vec2 size;
uniform float rampShare;
uniform vec4 tint;
uniform int blend;
uniform bool byLight, isSeen;
uniform mat4 colours;
uniform mat3 sight;
out vec4 drawn;

float lightOf(vec3 colour) {
  return dot(colour, vec3(0.22, 0.707, 0.071));
}

// The hue of one colour with the light of another.
vec3 hueOf(vec3 colour, vec3 below) {
  const vec3 parts = vec3(0.3, 0.59, 0.11);
  float light = dot(below, parts);
  vec3 moved = colour + light - dot(colour, parts);
  float least = min(min(moved.r, moved.g), moved.b);
  float most = max(max(moved.r, moved.g), moved.b);
  if (least < 0.0) moved = light + (moved - light) * light / (light - least);
  if (most > 1.0) moved = light + (moved - light) * (1.0 - light) / (most - light);
  return moved;
}

vec3 blended(vec3 below) {
  if (blend == 1) return below + tint.rgb - below * tint.rgb;
  if (blend == 2) return below * tint.rgb;
  return blend == 3 ? hueOf(tint.rgb, below) : tint.rgb;
}

vec3 toLight(vec3 colour) {
  return mix(pow((colour + 0.055) / 1.055, vec3(2.4)), colour / 12.92, vec3(lessThanEqual(colour, vec3(0.04045))));
}

vec3 fromLight(vec3 light) {
  return mix(1.055 * pow(light, vec3(1.0 / 2.4)) - 0.055, light * 12.92, vec3(lessThanEqual(light, vec3(0.0031308))));
}

void main() {
  vec2 at = gl_FragCoord.xy / size;
  vec4 seen = texture(picture, at);
  vec3 colour = seen.rgb;
  if (rampShare > 0.0) {
    float width = float(textureSize(ramp, 0).x);
    vec3 found = texture(ramp, vec2((lightOf(colour) * (width - 1.0) + 0.5) / width, 0.5)).rgb;
    colour = mix(colour, found, rampShare);
  }
  colour = clamp((colours * vec4(colour, 1.0)).rgb, 0.0, 1.0);
  if (tint.a > 0.0) {
    vec4 cover = texture(mask, at);
    colour = mix(colour, blended(colour), tint.a * (byLight ? lightOf(cover.rgb) * cover.a : cover.a));
  }
  if (isSeen) colour = fromLight(clamp(sight * toLight(colour), 0.0, 1.0));
  drawn = vec4(colour, seen.a);
}`;

/** Its program is linked before it is wanted in the middle of play. */
export const colourPassMaterial = (): RawShaderMaterial =>
  new RawShaderMaterial({
    glslVersion: GLSL3,
    vertexShader,
    fragmentShader,
    uniforms: {
      picture: { value: null },
      ramp: { value: null },
      mask: { value: null },
      size: { value: new Vector2() },
      rampShare: { value: 0 },
      tint: { value: new Vector4() },
      blend: { value: 0 },
      byLight: { value: false },
      isSeen: { value: false },
      colours: { value: new Matrix4() },
      sight: { value: new Matrix3() },
    },
    depthTest: false,
    depthWrite: false,
    blending: NoBlending,
  });

/**
 * Works on the picture that the renderer has just drawn. Each drawing copies it into a texture and
 * covers it with the recoloured one, so the next drawing goes on from that result.
 */
export class ColourPass {
  private readonly material = colourPassMaterial();
  private readonly sheet = new Mesh(new PlaneGeometry(2, 2), this.material);
  private readonly camera = new OrthographicCamera();
  /**
   * Scratch space for one filter at a time, so that no matrix is made per frame.
   */
  private readonly filter = new Matrix4();
  private picture: FramebufferTexture | null = null;

  constructor(private readonly renderer: WebGLRenderer) {
    // The vertex shader ignores the camera, so a test against the camera's view would mean
    // nothing.
    this.sheet.frustumCulled = false;
  }

  /** One look after the other; most of them fit into one drawing. */
  run(looks: readonly ColourLook[]): void {
    this.reset();
    // Lies before every step, so the first look never forces a drawing.
    let done = -1;
    for (const look of looks) {
      const step = lookStep(look);
      // A drawing holds one look of each step, in rising order. Filter, filter, tint, sight (1, 1,
      // 2, 3) fit into one, as filters multiply into a single matrix; two tints (2, 2), or a ramp
      // after a filter (1, 0), need a second.
      if (step < done || (step === done && typeof look !== "string")) {
        this.draw();
        this.reset();
      }
      this.take(look);
      done = step;
    }
    // Draws the last group, which the loop has only gathered.
    this.draw();
  }

  /**
   * Makes every step neutral, or looks of the last drawing would be applied again. The old
   * textures may stay, since the shader doesn't read them at these values.
   */
  private reset(): void {
    const { uniforms } = this.material;
    uniforms["rampShare"].value = 0;
    uniforms["tint"].value.w = 0;
    uniforms["isSeen"].value = false;
    uniforms["colours"].value.identity();
  }

  private take(look: ColourLook): void {
    const { uniforms } = this.material;
    // Multiplied from the left, so that a later filter works on the result of the earlier ones.
    if (typeof look === "string") uniforms["colours"].value.premultiply(filterMatrix(look, this.filter));
    else if ("ramp" in look) {
      uniforms["ramp"].value = look.ramp;
      uniforms["rampShare"].value = look.level;
    } else if ("tint" in look) {
      uniforms["tint"].value.set(...look.tint, look.level);
      // The shader compares with these places in the list: "screen" is 1, "multiply" 2, "color" 3.
      uniforms["blend"].value = tintBlends.indexOf(look.blend);
      uniforms["mask"].value = look.mask;
      uniforms["byLight"].value = look.byLight;
    } else {
      uniforms["sight"].value = look.sight;
      uniforms["isSeen"].value = true;
    }
  }

  private draw(): void {
    const { renderer, material } = this;
    const { width, height } = renderer.domElement;
    // Also true the first time, when there is no picture yet.
    if (this.picture?.image.width !== width || this.picture.image.height !== height) {
      this.picture?.dispose();
      this.picture = new FramebufferTexture(width, height);
    }
    // Has to come before the drawing, which overwrites what is copied here.
    renderer.copyFramebufferToTexture(this.picture);
    material.uniforms["picture"].value = this.picture;
    material.uniforms["size"].value.set(width, height);
    const { autoClear } = renderer;
    // Otherwise render would clear the target first. The old value is put back for whoever draws
    // next.
    renderer.autoClear = false;
    renderer.render(this.sheet, this.camera);
    renderer.autoClear = autoClear;
  }
}
