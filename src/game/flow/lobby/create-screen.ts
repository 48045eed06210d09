// Makes a new character: first its race, then its name, its looks and its stats.
import { isPadDriving } from "../../../core/device";
import { randomInt } from "../../../core/random";
import { englishOn, translate } from "../../../core/text";
import { endSilentLine } from "../../../net/ask-again";
import { messageOf } from "../../../net/error-text";
import { isConnectionError } from "../../../net/replies";
import { keepKeys, touchFirst } from "../../../ui/account/fields";
import { makeElement } from "../../../ui/kit/elements";
import { keyRanks, onKeyDown } from "../../../ui/kit/key-stack";
import { showIf, showText } from "../../../ui/kit/show";
import { StatKeys } from "../../rules/characters/characters";
import {
  checkCharacterName,
  maxNameInputLength,
  minNameLength,
  nameLength,
} from "../../rules/characters/names";
import { type RaceCode, raceLabels, raceWord } from "../../rules/characters/races";
import { raceStartStats, SuggestedBuilds } from "../../rules/characters/start-stats";
import type { Client, LobbyLayout, LobbyPodium } from "../client";
import { pageBox, pageButton, pageElement, pageImage, pageInput } from "../page/page-elements";
import { isShown, showScreens } from "../page/screens";
import { loadTownCode } from "../town/town";
import { createRaceOrder, raceBeside } from "./create-rules";
import { makeSpreadForm, speedAndWeight } from "./create-spread";
import { furColours } from "./fur-colours";
import { createImage, drawButton, showPicture } from "./lobby-pictures";
import { makeRadar } from "./radar";
import "./create.css";

export interface CreateScreenOptions {
  readonly client: Client;
  podium(layout: LobbyLayout): LobbyPodium;
  /** Whether the account may use names that look like a staff member's. */
  staffOk(): boolean;
  /** Back to the list without a new character. */
  onLeave(): void;
  /** The server has made the character. */
  onCreated(name: string): Promise<void>;
}

export interface CreateScreen {
  /** Begins a new character. */
  open(): void;
  onRulesChanged(races: readonly string[]): void;
}

const colours = [1, 2, 3] as const;
const lastFace = 9;

// Buttons that are painted, where there are pictures of them.
const buttonPictures = [
  ["cr-pick", "button_create"],
  ["createbtn", "button_create"],
  ["cr-prev", "button_arrowleft"],
  ["cr-back", "button_arrowleft"],
  ["cr-next", "button_arrowright"],
  ["cr-face", "button_face"],
  ["cr-rotl", "button_rotateleft"],
  ["cr-rotr", "button_rotateright"],
  ["cr-color1", "button_color1"],
  ["cr-color2", "button_color2"],
  ["cr-color3", "button_color3"],
  ["cancelcreate", "button_close"],
] as const;

export function makeCreateScreen(options: CreateScreenOptions): CreateScreen {
  const { client, podium, staffOk, onLeave, onCreated } = options;
  const { session, state } = client;
  let race: RaceCode = "wlf";
  let colour = 1;
  let face = 0;
  const spread = makeSpreadForm(() => judgeName(false));
  const about = makeRaceCard(pageBox("cr-race"));
  const form = pageElement("createform", HTMLFormElement);
  const nameField = pageInput("cname");
  const createButton = pageButton("createbtn");

  const lookCode = (): number => 100 * colour + face;
  const ownsRace = (code: RaceCode): boolean => state.slots.some((slot) => !slot.empty && slot.race === code);
  const say = (text: string): void => showText(pageBox("createerr"), text);
  const showHero = (): void => {
    podium("create")
      .show(race, `a_${race}`, lookCode())
      .catch((error: unknown) => console.warn("[podium]", error));
  };

  /** A new face isn't seen from behind, nor a new character. From here it turns on. */
  function lookAtPlayer(): void {
    state.podium?.face(0);
    state.podium?.face();
  }

  function showRacePage(): void {
    const owned = ownsRace(race);
    const word = raceWord(race);
    showIf(true, pageBox("cr-race"));
    showIf(false, form);
    showIf(!owned, pageButton("cr-pick"));
    showIf(owned, pageBox("cr-owned"));
    const portrait = pageImage("cr-portrait");
    portrait.classList.toggle("owned", owned);
    const shown = race;
    const isCurrent = (): boolean => shown === race && isShown("create") && !pageBox("cr-race").hidden;
    void showPicture(portrait, createImage(`${owned ? "shadow" : "char"}_${word}`)).then((there) => {
      if (!isCurrent()) return;
      if (there) void podium("create").show(null);
      else showHero();
    });
    void showPicture(
      pageImage("cr-info"),
      createImage(`${englishOn ? "english" : "thai"}/info_${word}`),
    ).then((there) => {
      if (isCurrent()) about.show(there ? null : shown);
    });
  }

  function showCreateForm(): void {
    showIf(false, pageBox("cr-race"));
    showIf(true, form);
    for (const n of colours) {
      const button = pageButton(`cr-color${n}`);
      button.classList.toggle("on", n === colour);
      button.setAttribute("aria-pressed", String(n === colour));
    }
    spread.draw();
    showHero();
  }

  /** Paints the colour buttons with the race's own colours. */
  async function paintColours(): Promise<void> {
    const shown = race;
    const found = await furColours(race, 0, colours.length).catch(() => []);
    if (shown !== race) return;
    for (const n of colours) pageButton(`cr-color${n}`).style.backgroundColor = found[n - 1] ?? "";
  }

  function browse(step: 1 | -1): void {
    race = raceBeside(race, step);
    showRacePage();
  }

  // The name ------------------------------------------------------------------------------------------------

  /** Tells what is wrong with the name while it is typed, but doesn't nag about the first letter. */
  function judgeName(done: boolean): void {
    const name = nameField.value.trim();
    const begun = name !== "" && (done || nameLength(name) >= minNameLength);
    const refusal = name === "" ? null : checkCharacterName(name, { staffOk: staffOk() });
    nameField.classList.toggle("good", begun && refusal === null);
    nameField.classList.toggle("bad", begun && refusal !== null);
    say((begun && refusal) || "");
  }

  async function suggestName(): Promise<void> {
    const button = pageButton("cr-rname");
    button.disabled = true;
    const name = await session.nameSuggest(race).catch(() => null);
    button.disabled = false;
    if (!name) {
      say(translate("สุ่มชื่อไม่สำเร็จ ลองอีกครั้ง"));
      return;
    }
    nameField.value = name;
    judgeName(true);
  }

  async function send(slot: number, name: string): Promise<void> {
    try {
      await session.createCharacter(slot, name, race, lookCode(), spread.stats);
    } catch (error) {
      // Without an answer the character may have been made all the same.
      if (!isConnectionError(error)) throw error;
      const made = await session.characters();
      if (!made.some((one) => !one.empty && one.name === name)) throw error;
    }
  }

  async function create(): Promise<void> {
    if (createButton.disabled) return;
    const slot = state.slots.find(({ empty }) => empty);
    const refusal = spread.refusal();
    if (refusal !== null) {
      say(refusal);
      return;
    }
    const wrong = checkCharacterName(nameField.value, { staffOk: staffOk() });
    if (wrong !== null) {
      judgeName(true);
      say(wrong);
      nameField.focus();
      return;
    }
    if (!slot) {
      say(translate("ตัวละครเต็มแล้ว (3 ตัว)"));
      return;
    }
    createButton.disabled = true;
    say("");
    try {
      const name = nameField.value.trim();
      await send(slot.slot, name);
      lookAtPlayer();
      await onCreated(name);
    } catch (error) {
      say(messageOf(error));
      // On the next line his characters tell whether it has been made.
      endSilentLine(session, error);
    } finally {
      createButton.disabled = false;
    }
  }

  // The controls --------------------------------------------------------------------------------------------

  function drawControls(): void {
    for (const [id, picture] of buttonPictures) void drawButton(pageBox(id), picture);
    void showPicture(pageImage("cr-top"), createImage("topbg"));
    void showPicture(pageImage("cr-bottom"), createImage("bottombg"));
    void showPicture(pageImage("cr-bar"), createImage("bottombar"));
  }

  const onClick = (id: string, fn: () => void): void => pageButton(id).addEventListener("click", fn);
  onClick("cr-prev", () => browse(-1));
  onClick("cr-next", () => browse(1));
  onClick("cr-back", showRacePage);
  onClick("cancelcreate", onLeave);
  onClick("cr-rname", () => void suggestName());
  onClick("cr-pick", () => {
    spread.reset(race);
    showCreateForm();
    void paintColours();
    // The line is idle while the player thinks of a name.
    loadTownCode().catch(() => {});
    if (!touchFirst()) nameField.focus();
  });
  for (const n of colours)
    onClick(`cr-color${n}`, () => {
      colour = n;
      showCreateForm();
    });
  onClick("cr-face", () => {
    face = randomInt(0, lastFace);
    showCreateForm();
    lookAtPlayer();
  });
  nameField.maxLength = maxNameInputLength;
  keepKeys(nameField);
  nameField.addEventListener("input", () => judgeName(false));
  nameField.addEventListener("change", () => judgeName(true));
  onKeyDown(keyRanks.game, ({ key }) => {
    if (!isShown("create")) return false;
    const step = key === "ArrowLeft" ? -1 : key === "ArrowRight" ? 1 : 0;
    if (form.hidden && step !== 0) browse(step);
    else if (key !== "Escape") return false;
    else if (form.hidden) onLeave();
    else showRacePage();
    return true;
  });
  form.addEventListener("submit", (event) => {
    event.preventDefault();
    void create();
  });

  return {
    open() {
      say("");
      nameField.value = "";
      nameField.classList.remove("good", "bad");
      colour = 1;
      face = 0;
      race = createRaceOrder.find((code) => !ownsRace(code)) ?? "wlf";
      showScreens("create");
      podium("create");
      showRacePage();
      // On a slow line the pictures come in the order in which they were asked for.
      drawControls();
      // The arrow keys turn the races, and Enter chooses. A gamepad has a mark of its own.
      if (!isPadDriving()) pageButton("cr-pick").focus();
    },
    onRulesChanged(races) {
      if (!isShown("create") || form.hidden || !races.includes(race)) return;
      spread.reset(race);
      say(translate("ค่าสถานะเริ่มต้นของเผ่านี้เปลี่ยนแล้ว กรุณาจัดสรรใหม่"));
    },
  };
}

/** What the page itself can tell of a race, for as long as there is no picture that does. */
function makeRaceCard(page: HTMLElement): { show(race: RaceCode | null): void } {
  const card = makeElement("div", "cr-about panel");
  const name = makeElement("h2");
  const line = makeElement("p");
  const svg = document.createElementNS("http://www.w3.org/2000/svg", "svg");
  svg.setAttribute("aria-hidden", "true");
  const radar = makeRadar(svg);
  card.hidden = true;
  card.append(name, svg, line);
  page.append(card);
  return {
    show(race) {
      showIf(race !== null, card);
      if (race === null) return;
      const start = raceStartStats(race);
      const { speed } = speedAndWeight(race, start[StatKeys.indexOf("agi")] ?? 0);
      showText(name, raceLabels[race] ?? race);
      radar.draw(start);
      line.replaceChildren(
        ...SuggestedBuilds[race].map(([label]) => makeElement("span", null, label)),
        `${translate("ความเร็ว")} ${speed}`,
      );
    },
  };
}
