// Two more curves for the renderer's fog, chosen by the sign of a stored value: a negative density means the plain
// exponential curve, a negative near value the straight ramp.
import { ShaderChunk } from "three";

/** What a straight ramp from `start` stores as its near value. */
export const straightNear = (start: number): number => -(start + 1);

ShaderChunk.fog_fragment = `
#ifdef USE_FOG
  #ifdef FOG_EXP2
    float fogFactor = fogDensity < 0.0
      ? 1.0 - exp(fogDensity * vFogDepth)
      : 1.0 - exp(-fogDensity * fogDensity * vFogDepth * vFogDepth);
  #else
    float fogFactor = fogNear < 0.0
      ? clamp((vFogDepth + fogNear + 1.0) / (fogFar + fogNear + 1.0), 0.0, 1.0)
      : smoothstep(fogNear, fogFar, vFogDepth);
  #endif
  gl_FragColor.rgb = mix(gl_FragColor.rgb, fogColor, fogFactor);
#endif
`;
