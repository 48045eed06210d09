// Two more curves for the renderer's fog, chosen by the sign of a stored value: a negative density means the plain
// exponential curve, a negative near value the straight ramp. One shader program draws them all.
import { Fog, type Scene, ShaderChunk } from "three";

/** What a straight ramp from `start` stores as its near value. */
export const straightNear = (start: number): number => -(start + 1);

// A negative far value says that the near one is a density.
ShaderChunk.fog_fragment = `
#ifdef USE_FOG
  #ifdef FOG_EXP2
    float fogNear = fogDensity, fogFar = -1.0;
  #endif
  float fogFactor, fogAmount = fogNear * vFogDepth;
  if (fogFar < 0.0) fogFactor = 1.0 - exp(fogNear < 0.0 ? fogAmount : -fogAmount * fogAmount);
  else if (fogNear < 0.0) fogFactor = clamp((vFogDepth + fogNear + 1.0) / (fogFar + fogNear + 1.0), 0.0, 1.0);
  else fogFactor = smoothstep(fogNear, fogFar, vFogDepth);
  gl_FragColor.rgb = mix(gl_FragColor.rgb, fogColor, fogFactor);
#endif
`;

const standIn = new Fog(0);

/** The renderer links every program anew for each kind of fog, and for none; so it is only ever shown this kind. */
export function asLinearFog(fog: Scene["fog"]): Fog {
  if (fog instanceof Fog) return fog;
  if (fog) standIn.color = fog.color;
  standIn.near = fog?.density ?? 0;
  standIn.far = -1;
  return standIn;
}

/** For as long as a frame is being drawn, the scene's fog is a linear one. */
export function drawWithLinearFog(scene: Scene): void {
  let own = scene.fog;
  scene.onBeforeRender = () => {
    // A frame that failed has left the stand-in there.
    if (scene.fog !== standIn) own = scene.fog;
    scene.fog = asLinearFog(own);
  };
  scene.onAfterRender = () => {
    scene.fog = own;
  };
}
