// The passes that a drawn frame goes through on its way to the screen. Loaded only for players who want one of them.
import { DepthTexture, HalfFloatType, Vector2, WebGLRenderTarget } from "three";
import { EffectComposer } from "three/addons/postprocessing/EffectComposer.js";
import { FilmPass } from "three/addons/postprocessing/FilmPass.js";
import { OutputPass } from "three/addons/postprocessing/OutputPass.js";
import { RenderPass } from "three/addons/postprocessing/RenderPass.js";
import { ShaderPass } from "three/addons/postprocessing/ShaderPass.js";
import { SMAAPass } from "three/addons/postprocessing/SMAAPass.js";
import { UnrealBloomPass } from "three/addons/postprocessing/UnrealBloomPass.js";
import { VignetteShader } from "three/addons/shaders/VignetteShader.js";
import type { RenderEngine } from "../engine/engine";
import { AmbientOcclusionPass } from "./ambient-occlusion";
import type { EffectChoice } from "./post-effects";

const occlusion = { radius: 0.6, distanceExponent: 1.5, thickness: 1, scale: 1.2 };
const bloomUnit = 0.15;
const bloomRadius = 0.45;
const bloomThreshold = 0.82;
const vignette = { offset: 1.05, darkness: 1.25 };
/** The corners get darker than black, and what comes after can't tell what colour that is. */
const vignetteShader = {
  ...VignetteShader,
  fragmentShader: VignetteShader.fragmentShader.replace(/}\s*$/, "gl_FragColor = max(gl_FragColor, 0.0);\n}"),
};
const grainIntensity = 0.3;

export function makeEffectChain(
  { renderer, scene, camera }: RenderEngine,
  effects: EffectChoice,
): EffectComposer {
  const size = renderer.getSize(new Vector2());
  const ratio = renderer.getPixelRatio();
  const context = renderer.getContext();
  const target = new WebGLRenderTarget(size.x * ratio, size.y * ratio, {
    type: HalfFloatType,
    // Edges are as smooth as without the chain.
    samples: effects.smaa ? 0 : context.getParameter(context.SAMPLES),
    ...(effects.ao && { depthTexture: new DepthTexture(size.x * ratio, size.y * ratio) }),
  });
  const composer = new EffectComposer(renderer, target);
  composer.setPixelRatio(ratio);
  composer.setSize(size.x, size.y);

  composer.addPass(new RenderPass(scene, camera));
  if (effects.ao) composer.addPass(new AmbientOcclusionPass(camera, occlusion));
  if (effects.bloom)
    composer.addPass(
      new UnrealBloomPass(size, bloomUnit * effects.bloomStrength, bloomRadius, bloomThreshold),
    );
  if (effects.vignette) {
    const pass = new ShaderPass(vignetteShader);
    pass.uniforms["offset"].value = vignette.offset;
    pass.uniforms["darkness"].value = vignette.darkness;
    composer.addPass(pass);
  }
  if (effects.grain) composer.addPass(new FilmPass(grainIntensity));
  composer.addPass(new OutputPass());
  if (effects.smaa) composer.addPass(new SMAAPass());
  return composer;
}

export function disposeEffectChain(composer: EffectComposer): void {
  for (const pass of composer.passes) pass.dispose();
  composer.dispose();
}
