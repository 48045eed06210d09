// The system menu: a column of pages, the rows of the chosen one, and the ways to the world map and out of the game.
import { mouseCode } from "../../../core/bindings";
import type { Scope } from "../../../core/scope";
import { type GearSet, onSettingsChange } from "../../../core/settings";
import { translate } from "../../../core/text";
import { gearSetsOf } from "../../../game/rules/items/gear-sets";
import { onCommunityLinks } from "../../account/community-links";
import { isPadPointer } from "../../input/pad-pointers";
import { askConfirm } from "../../kit/ask";
import { closeTitle } from "../../kit/close-button";
import { makeElement, makeImage } from "../../kit/elements";
import { keyRanks, onKeyDown } from "../../kit/key-stack";
import { skinImage } from "../../kit/skin";
import { placeAt, redraw } from "../shared/placing";
import { autoPage } from "./auto-page";
import type { Page, PageHost, SettingsContext } from "./context";
import { controlsPage } from "./controls-page";
import { gamePage } from "./game-page";
import { gearPage } from "./gear-page";
import { settingsPlaces as at } from "./geometry";
import { extrasPage, interfacePage, touchPage } from "./interface-pages";
import { KeyCapture } from "./key-capture";
import { audioPage, displayPage, postPage, videoPage } from "./picture-pages";
import { control, group, woodButton } from "./rows";
import { WorldMapWindow } from "./world-map";
import "./settings.css";

// biome-ignore format: a page a line
const settingsPages = {
  game:      ["Game",         "Game Options",   gamePage],
  video:     ["Video",        "Video Settings", videoPage],
  post:      ["Post Effects", "Post Effects",   postPage],
  audio:     ["Audio",        "Sound Settings", audioPage],
  interface: ["Interface",    "Game Display",   interfacePage],
  display:   ["Display",      "Display",        displayPage],
  touch:     ["Touch",        "Touch Screen",   touchPage],
  controls:  ["Controls",     "Controls",       controlsPage],
  gear:      ["Gear Sets",    "Gear Sets",      gearPage],
  auto:      ["Auto",         "Auto Battle",    autoPage],
  extras:    ["Extras",       "Extras & About", extrasPage],
} satisfies Record<string, readonly [button: string, title: string, build: (host: PageHost) => Page]>;

export type SettingsPage = keyof typeof settingsPages;

/** Its small print wants a little more room than the HUD's. */
const overHudScale = 1.25;

/** Where the style sheet leaves the skin out. */
const phoneScreen = "(max-height: 500px), (max-width: 560px)";

export class SettingsWindow implements PageHost {
  readonly map: WorldMapWindow;
  readonly keys = new KeyCapture(
    () => this.gearSets(),
    () => this.render(),
  );
  page: SettingsPage = "game";
  tab = 0;
  orderPick: number | null = null;
  panel: Scope | null = null;

  private readonly nav = placeAt(makeElement("nav", "smnav"), at.nav);
  private readonly title = makeElement("h2");
  private readonly head = group("smhead");
  private readonly rows = group("smrows");
  private readonly foot = group("smfoot");
  private readonly frame = group("smwin");
  private readonly root = group("sysmenu", this.frame);
  /** How far each page, and each tab of a page, has been scrolled. */
  private readonly scroll = new Map<string, number>();
  /** The press that is under way has been bound as a key, and is no click. */
  private pressTaken = false;

  constructor(readonly ctx: SettingsContext) {
    this.map = new WorldMapWindow(ctx);
    const close = placeAt(
      control("smx", "", "close", () => this.close()),
      at.close,
    );
    close.title = closeTitle();
    const flourish = makeImage(skinImage("gamewindow/optionmenu/flourish"), "smflourish");
    const content = placeAt(group("smpage", this.title, flourish, this.head, this.rows, this.foot), at.page);
    this.frame.append(placeAt(group("smplaque", "System Menu"), at.plaque), this.nav, content, close);
    this.frame.setAttribute("role", "dialog");
    this.frame.setAttribute("aria-label", "System Menu");
    this.foot.setAttribute("role", "status");
    this.root.hidden = true;
    document.body.append(this.root);
    this.listenToPointer();
    this.listenToKeys();
    onSettingsChange(() => this.render());
    addEventListener("resize", () => (this.page === "video" ? this.render() : this.fit()));
    ctx.graphics.onAuto(() => this.page === "video" && this.render());
    onCommunityLinks(() => this.page === "extras" && this.render());
  }

  get open(): boolean {
    return !this.root.hidden;
  }

  show(page = this.page): void {
    this.map.close();
    // An answer may have come while the window was closed.
    if (!this.open) this.keys.status = null;
    this.page = page;
    this.root.hidden = false;
    this.render();
  }

  close(): void {
    this.root.hidden = true;
    this.keys.cancel();
    this.panel?.dispose();
  }

  gearSets(): GearSet[] {
    return gearSetsOf(this.ctx.game.ch);
  }

  /** True while a box waits for a key: then nobody else gets it. */
  captureKey(input: KeyboardEvent | string): boolean {
    return this.keys.captureKey(input);
  }

  render(): void {
    if (!this.open) return;
    const [, title, build] = settingsPages[this.page];
    const { head = [], rows, pitch, foot = [] }: Page = build(this);
    this.fit();
    this.title.textContent = title;
    this.frame.style.setProperty("--pitch", `${pitch}px`);
    redraw(this.nav, this.navButtons());
    redraw(this.head, head);
    redraw(
      this.rows,
      rows.filter((row) => row !== false),
    );
    this.foot.replaceChildren(...foot.map((line) => group("", ...line)));
    // A phone has room for notes only after the last row. Those about keys tell what to press next.
    if (matchMedia(phoneScreen).matches && this.page !== "controls") this.rows.append(this.foot);
    else this.rows.after(this.foot);
    this.rows.scrollTop = this.scroll.get(this.page + this.tab) ?? 0;
  }

  private fit(): void {
    const [, , width, height] = at.window;
    const room = 0.98 * Math.min(innerWidth / width, innerHeight / height);
    this.frame.style.setProperty("--k", `min(var(--s) * ${overHudScale}, ${room})`);
  }

  private navButtons(): HTMLElement[] {
    const pages = Object.entries(settingsPages).map(([page, [name]]) => {
      const button = woodButton(name, page, () => {
        this.tab = 0;
        this.keys.cancel();
        this.show(page as SettingsPage);
      });
      button.classList.toggle("on", page === this.page);
      button.setAttribute("aria-current", String(page === this.page));
      return button;
    });
    const map = woodButton("World Map", "map", () => {
      this.close();
      void this.map.show();
    });
    return [...pages, map, control("smwood quit", "Quit Game", "quit", () => void this.askToQuit())];
  }

  private async askToQuit(): Promise<void> {
    const text = translate("ออกจากเกมและกลับไปหน้าเข้าสู่ระบบ?");
    if (await askConfirm({ text, yes: "Quit Game" })) this.ctx.onQuit();
  }

  private listenToPointer(): void {
    const { root, rows } = this;
    const press = (event: PointerEvent): void => {
      const { target } = event;
      this.pressTaken = target instanceof Element && target.matches(".smkey.wait");
      // The wheel and the side buttons are for a box that waits, wherever they are pressed.
      const isClick = event.button === 0 || event.button === 2;
      if (target === root && (isClick || !this.keys.binding)) this.close();
      if (!this.pressTaken) return;
      event.preventDefault();
      event.stopPropagation();
      // A finger or a gamepad is no mouse button: it only takes the question back.
      this.captureKey(event.pointerType === "touch" || isPadPointer(event) ? "Escape" : mouseCode(event));
    };
    root.addEventListener("pointerdown", press, true);
    root.addEventListener(
      "click",
      (event) => this.pressTaken && event.detail > 0 && event.stopPropagation(),
      true,
    );
    root.addEventListener("contextmenu", (event) => event.preventDefault());
    rows.addEventListener("scroll", () => this.open && this.scroll.set(this.page + this.tab, rows.scrollTop));
  }

  private listenToKeys(): void {
    onKeyDown(keyRanks.binding, (event) => this.captureKey(event));
    addEventListener("keyup", (event) => this.captureKey(event) && event.preventDefault(), true);
    // Otherwise Enter would open the chat, which lies under the backdrop.
    onKeyDown(keyRanks.list, ({ key, target }) => {
      const isOurs =
        key === "Enter" && this.open && target instanceof HTMLButtonElement && this.root.contains(target);
      if (isOurs) target.click();
      return isOurs;
    });
  }
}
