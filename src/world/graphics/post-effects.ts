// The effects laid over a drawn frame. Without any of them the renderer draws right onto the screen.
import { Vector2, type WebGLRenderTarget } from "three";
import type { EffectComposer } from "three/addons/postprocessing/EffectComposer.js";
import { loadCode } from "../../core/assets/code";
import { Settings, type SettingsRecord } from "../../core/settings";
import type { RenderEngine } from "../engine/engine";

export type EffectChoice = Pick<
  SettingsRecord,
  "ao" | "bloom" | "bloomStrength" | "vignette" | "grain" | "smaa"
>;

function wantedEffects(): EffectChoice | null {
  const { lowPower, ao, bloom, bloomStrength, vignette, grain, smaa } = Settings;
  if (lowPower || !(ao || bloom || vignette || grain || smaa)) return null;
  return { ao, bloom, bloomStrength, vignette, grain, smaa };
}

export class PostEffects {
  private composer: EffectComposer | null = null;
  /** What the chain was built for, or is being built for. */
  private key = "null";
  private disposeChain: ((composer: EffectComposer) => void) | null = null;

  constructor(private readonly engine: RenderEngine) {}

  /** What the scene is drawn into; null for the screen. */
  get target(): WebGLRenderTarget | null {
    return this.composer?.readBuffer ?? null;
  }

  /** Draws through the chain; false when there is none. */
  render(): boolean {
    this.composer?.render();
    return this.composer !== null;
  }

  /** Builds the chain anew when other effects are wanted. */
  async apply(): Promise<void> {
    const effects = wantedEffects();
    const key = JSON.stringify(effects);
    if (key === this.key) return;
    this.key = key;
    this.drop();
    if (!effects) return;
    try {
      const { makeEffectChain, disposeEffectChain } = await loadCode(() => import("./effect-chain"));
      if (this.key !== key) return;
      this.disposeChain = disposeEffectChain;
      this.composer = makeEffectChain(this.engine, effects);
    } catch (error) {
      // The next change of a setting tries again.
      if (this.key === key) this.key = "";
      console.error("[graphics]", error);
    }
  }

  /** Takes the renderer's size and sharpness. */
  resize(): void {
    const { renderer } = this.engine;
    const { x, y } = renderer.getSize(new Vector2());
    this.composer?.setPixelRatio(renderer.getPixelRatio());
    this.composer?.setSize(x, y);
  }

  /** The graphics card has lost everything that the chain had there. */
  rebuild(): void {
    this.key = "";
    void this.apply();
  }

  private drop(): void {
    if (this.composer) this.disposeChain?.(this.composer);
    this.composer = null;
  }
}
