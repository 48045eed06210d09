// The game screen's heads-up display: one for the page, told by towns, missions and windows what to show.

import { pageClock } from "../../core/clock";
import { Scope } from "../../core/scope";
import { onSettingsChange, Settings } from "../../core/settings";
import type { RenderEngine } from "../../world/engine/engine";
import { addOverlayLayer, installOverlay } from "../../world/labels/overlay";
import { bodyClasses, classNames } from "../kit/class-names";
import { muteButton } from "../kit/mute-button";
import { showIf } from "../kit/show";
import { markWhileShown } from "../kit/shown-marks";
import { Announcement } from "./announcement";
import { CharacterBar } from "./character-bar";
import { ChatLines } from "./chat-lines";
import { Combo } from "./combo";
import { CommandBar } from "./command-bar";
import { GameMessage } from "./game-message";
import {
  type CommandSlot,
  type DraggedCommand,
  type HudBuff,
  HudHooks,
  type HudTarget,
  type HudVitals,
  type MenuKind,
  type QuickMenuEntry,
} from "./hud-records";
import { Minimap } from "./minimap";
import { QuickMenu } from "./quick-menu";
import { type HudScore, ScoreBar, type ScoreSession } from "./score-bar";
import { TargetBar } from "./target-bar";
import type { TeamPanel } from "./team-panel";
import "./hud.css";
import "./minimap.css";
import "./quick-menu.css";
import "./combo.css";
import "./bars.css";
import "./character-bar.css";
import "./target-bar.css";
import "./command-bar.css";

export type * from "./hud-records";

export interface HudOptions {
  readonly engine: RenderEngine;
  readonly session: ScoreSession;
}

/**
 * Milliseconds. Any change of the HUD, however small, has the browser lay out and paint the page anew. So whatever changes
 * all the time does so in common frames.
 */
const beat = 100;
/** What needs no haste waits for so many beats. */
const slowBeats = { panel: 2.5, top: 5 };
/** The overlay's layer for the ring around the target. */
const ringLayer = 1;

export class Hud extends HudHooks {
  readonly engine: RenderEngine;
  readonly session: ScoreSession;
  /** Set by the owner. */
  teamPanel?: TeamPanel;

  private readonly character = new CharacterBar(this);
  private readonly commands = new CommandBar(this);
  private readonly score: ScoreBar;
  private readonly minimap: Minimap;
  private readonly quickMenu = new QuickMenu(this);
  private readonly target = new TargetBar((text) => this.gameMessage(text));
  private readonly combo = new Combo();
  private readonly chat = new ChatLines(this);
  private readonly message = new GameMessage();
  private readonly announcement = new Announcement();
  private readonly scope = new Scope();
  private beats = 0;

  constructor(
    readonly root: HTMLElement,
    { engine, session }: HudOptions,
  ) {
    super();
    this.engine = engine;
    this.session = session;
    this.score = new ScoreBar(session);
    this.minimap = new Minimap(this, engine.camera, () => this.race);
    installOverlay(engine);
    root.replaceChildren(
      this.minimap.root,
      muteButton(classNames.hudMute),
      this.quick,
      this.scorebar,
      this.announcement.root,
      this.target.root,
      this.combo.root,
      this.character.root,
      this.commands.root,
      this.lines,
      this.chat.tabs,
      this.message.root,
    );
    const { scope } = this;
    scope.add(() => root.replaceChildren());
    scope.add(markWhileShown(this.quickMenu.root, bodyClasses.withQuickMenu));
    scope.add(markWhileShown(this.target.root, bodyClasses.withTarget));
    // A pressed button would keep the focus, and the next jump would press it again.
    scope.listen(root, "mousedown", (event: MouseEvent) => {
      if (event.target instanceof Element && event.target.closest("button")) event.preventDefault();
    });
    for (const part of [this.quickMenu, this.target, this.message]) scope.add(() => part.dispose());
    scope.add(() => this.announcement.stop());
    scope.add(addOverlayLayer(ringLayer, this.target.drawArea));
    scope.add(
      engine.onUpdate(() => {
        this.score.countFrame();
        const beats = Math.floor(pageClock.now() / beat);
        if (beats !== this.beats) this.keepUp(beats);
        this.beats = beats;
      }),
    );
    scope.add(onSettingsChange(() => this.followSettings()));
    this.followSettings();
    this.updateTop();
  }

  private keepUp(beats: number): void {
    const isDue = (every: number): boolean => Math.floor(beats / every) !== Math.floor(this.beats / every);
    this.character.drawVitals();
    this.target.draw();
    this.score.draw();
    this.drawCombo();
    this.drawMap();
    this.ageLines();
    if (isDue(slowBeats.panel)) this.teamPanel?.refresh();
    if (isDue(slowBeats.top)) this.updateTop();
  }

  private followSettings(): void {
    showIf(Settings.minimap, this.minimap.root);
    this.commands.showKeys();
    this.chatView();
  }

  dispose(): void {
    this.scope.dispose();
  }

  // Elements and states that the touch layer, the status chip and others take hold of.
  get scorebar(): HTMLElement {
    return this.score.root;
  }
  get quick(): HTMLElement {
    return this.quickMenu.root;
  }
  get quickList(): HTMLElement {
    return this.quickMenu.list;
  }
  get lines(): HTMLElement {
    return this.chat.lines;
  }
  get attackBtn(): HTMLButtonElement {
    return this.commands.attackBtn;
  }
  get slots(): readonly HTMLButtonElement[] {
    return this.commands.slots;
  }
  get pageBtn(): HTMLButtonElement {
    return this.commands.pageBtn;
  }
  get menuBtns(): Readonly<Record<MenuKind, HTMLButtonElement>> {
    return this.commands.menuBtns;
  }
  get autoBtn(): HTMLButtonElement {
    return this.commands.autoBtn;
  }
  get autoGear(): HTMLButtonElement {
    return this.commands.autoGear;
  }
  get autoStat(): HTMLElement {
    return this.commands.autoStat;
  }
  /** The bar page, 0 to 2. */
  get page(): number {
    return this.commands.page;
  }
  get five(): boolean {
    return this.commands.five;
  }
  get half(): number {
    return this.commands.half;
  }
  get vitals(): HudVitals | null {
    return this.character.vitals;
  }
  get race(): string {
    return this.character.race;
  }

  // The player
  setCharacter(character: { readonly name: string; readonly race: string }): void {
    this.character.setCharacter(character);
  }
  setCharge(count: number): void {
    this.character.setCharge(count);
  }
  setVitals(vitals: HudVitals): void {
    this.character.vitals = vitals;
  }
  setExp(exp: number, next: number): void {
    this.character.setExp(exp, next);
  }
  setBuffs(buffs: readonly HudBuff[]): void {
    this.character.setBuffs(buffs);
  }

  // The strip at the top
  setScore(score: HudScore): void {
    this.score.shown = score;
  }
  resetTimer(): void {
    this.score.resetTimer();
  }
  updateTop(): void {
    this.score.update();
  }

  // The command bar
  setPage(page: number, half = 0): void {
    this.commands.setPage(page, half);
  }
  nextPage(): void {
    this.commands.nextPage();
  }
  setFive(on: boolean): void {
    this.commands.setFive(on);
  }
  slotIndex(index: number): number {
    return this.commands.slotIndex(index);
  }
  renderSlots(records: readonly (CommandSlot | null | undefined)[], picking = false): void {
    this.commands.renderSlots(records, picking);
  }
  slotAt(event: MouseEvent): number {
    return this.commands.slotAt(event);
  }
  dragCommand(press: PointerEvent, command: DraggedCommand): void {
    this.commands.dragCommand(press, command);
  }
  setActiveMenu(kind: MenuKind | null): void {
    this.commands.setActiveMenu(kind);
  }
  setAuto(state: boolean | null, reason: string | null = null): void {
    this.commands.setAuto(state, reason);
  }
  setAutoStatus(text = "", kind: "" | "wait" | "pause" = ""): void {
    this.commands.setAutoStatus(text, kind);
  }

  /** The quick menu and the announcement belong to a town and go together. */
  setQuick(entries: readonly QuickMenuEntry[] | null): void {
    this.quickMenu.set(entries);
    if (!entries) this.announcement.stop();
  }

  // Target, combo, map
  /** May be called every frame with a fresh record. */
  setTarget(target: HudTarget | null | undefined): void {
    this.target.set(target);
  }
  comboHit(damage = 0): void {
    this.combo.hit(damage);
  }
  drawCombo(): void {
    this.combo.draw();
  }
  comboNow(): number {
    return this.combo.now();
  }
  drawMap(): void {
    this.minimap.draw();
  }

  // Messages
  /** A short message in the middle of the screen. The owner may put a function of its own around it. */
  gameMessage(text: string): void {
    if (Settings.showMessage && text) this.message.show(text);
  }
  cheer(text: string): void {
    if (Settings.showMessage) this.message.cheer(text);
  }
  /** A system line among the chat lines. */
  notice(text: string): void {
    if (Settings.showMessage && text) this.chatText("system", "", text, true);
  }
  announce(idOrText: string): void {
    void this.announcement.announce(idOrText);
  }
  chatText(...line: Parameters<ChatLines["text"]>): void {
    this.chat.text(...line);
  }
  chatView(): void {
    this.chat.view();
  }
  ageLines(): void {
    this.chat.age();
  }
}
