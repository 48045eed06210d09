// The life altar of a mission: the choice of another character, which the stage script opens and waits for.
import { gameStates } from "../../../script/host/statics";
import { ChangeState, CharacterChangeOverlay } from "../../../ui/windows/town/character-change";
import { audioPlayer } from "../../../world/sound/audio";
import type { CharacterSlot } from "../../rules/characters/characters";
import type { StageScript } from "../stage/script";
import type { Needs } from "./parts";

type Parts = Needs<"options" | "life" | "phase" | "form" | "changeCharacter"> & {
  readonly script: Pick<StageScript, "host" | "state">;
};

const levelsPerChapter = 7;

export class LifeAltar {
  private window: CharacterChangeOverlay<CharacterSlot> | null = null;
  private hasClosed = false;
  /** The script has closed it, and sees to its own state. */
  private closedByScript = false;

  constructor(private readonly parts: Parts) {
    parts.life.add(() => this.window?.close());
  }

  get isOpen(): boolean {
    return this.window !== null;
  }

  /** As the script sees it. */
  get state(): number {
    return this.window?.state ?? (this.hasClosed ? ChangeState.closed : 0);
  }

  open(): void {
    const { options, phase, form, life, script } = this.parts;
    const { altar, mission } = options;
    if (this.window) return;
    if (!altar || phase.ended) {
      this.letScriptGoOn();
      return;
    }
    const window = new CharacterChangeOverlay({
      slots: altar.slots(),
      current: form.character.cid,
      missionLv: mission.lv ?? 0,
      chapter: 1 + Math.floor((form.level - 1) / levelsPerChapter),
      portrait: altar.portrait,
      onPick: (slot) => void this.parts.changeCharacter(slot).then(() => window.close()),
      onClose: () => {
        this.hasClosed = true;
        this.window = null;
        if (!this.closedByScript) this.letScriptGoOn();
      },
    });
    this.window = window;
    this.closedByScript = false;
    for (const sound of ["ring", "beep"]) audioPlayer.play(sound);
    life.every(() => {
      if (window.state >= ChangeState.picked) return false;
      if (phase.finished || script.state !== gameStates.changingPlayer) window.close();
      return true;
    });
  }

  closeForScript(): void {
    this.closedByScript = true;
    this.window?.close();
  }

  private letScriptGoOn(): void {
    const { host } = this.parts.script;
    if (host?.state === gameStates.changingPlayer) host.state = gameStates.running;
  }
}
