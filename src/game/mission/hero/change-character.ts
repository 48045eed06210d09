// Goes on as another character of the account, in the middle of a mission.
import { pageSeconds } from "../../../core/clock";
import { clamp } from "../../../core/numbers";
import { numbersOr } from "../../../core/read";
import { Settings } from "../../../core/settings";
import { translate } from "../../../core/text";
import { events, keys } from "../../../net/codes";
import { numberIn, payloadOf, textIn } from "../../../net/replies";
import type { WireParams } from "../../../net/wire";
import { buildHeroFromLook, type HeroModel } from "../../../world/heroes/heroes";
import { disposeObjectTree } from "../../../world/scene/scene";
import { audioPlayer } from "../../../world/sound/audio";
import type { CharacterSlot } from "../../rules/characters/characters";
import { raceCode, raceRow } from "../../rules/characters/races";
import { shownFashion } from "../../rules/items/looks";
import type { StageScript } from "../stage/script";
import type { HeroParts, Needs } from "./parts";

// biome-ignore format: a list
type Parts = Needs<
  | "options" | "data" | "phase" | "line" | "effects" | "player" | "ride" | "gates" | "buffs" | "form" | "book"
  | "cooldowns" | "marks" | "action" | "controls" | "vitals" | "fall" | "charge" | "possession"
> & {
  readonly pet: { set(code: string): Promise<void> };
  readonly script: Pick<StageScript, "host">;
};

const { hero } = keys;
/** Seconds for which a character who was left can't come back: his level, within these bounds. */
const restBounds = [6, 120] as const;

function sendToRest({ options, form }: Parts): void {
  const { character, level } = form;
  const now = pageSeconds();
  // The list of slots is read anew after a lost line, and then has other records.
  const listed = options.altar.slots().filter(({ cid }) => cid === character.cid);
  for (const record of [character, ...listed])
    if ((record.altarUntil ?? 0) < now + level) record.altarUntil = now + clamp(level, ...restBounds);
}

/** The slot was read at the log-in; the server tells what has become of it since. */
function refresh(slot: CharacterSlot, told: WireParams): void {
  slot.level = numberIn(told, hero.level) ?? slot.level;
  slot.exp = numberIn(told, hero.exp) ?? slot.exp;
  if (told.has(hero.skills)) slot.skills = numbersOr(told.get(hero.skills)).filter(Boolean);
  if (told.has(hero.hotbar)) slot.hotbar = numbersOr(told.get(hero.hotbar));
  if (told.has(hero.god)) slot.god = Boolean(told.get(hero.god));
}

/** True when the server has put the character into play. */
async function askServer(
  parts: Parts,
  slot: CharacterSlot,
  takeActor: (actor: number) => void,
): Promise<boolean> {
  const { options, player } = parts;
  const { session } = options;
  const isAbout = (params: WireParams | null | undefined) =>
    !!params && numberIn(params, hero.cid) === slot.cid;
  let told: WireParams = new Map();
  const stopListening = session.on(events.hero, (event) => {
    const payload = payloadOf(event);
    if (payload && isAbout(payload)) told = payload;
  });
  const facing = { x: Math.sin(player.yaw), z: -Math.cos(player.yaw) };
  const ask = () => session.changePlayer(slot.cid, player.contentPos(), facing).catch(() => null);
  let reply = await ask();
  // After a silence he may be in play already; asked again, the server tells who is, and under which number.
  for (let more = 2; !reply && more > 0 && session.net.state === "ok" && !parts.phase.ended; more--)
    reply = await ask();
  stopListening();
  if (!reply) return false;
  takeActor(numberIn(reply, keys.frame.actor) ?? parts.line.myActor);
  if (!isAbout(reply)) return false;
  refresh(slot, told);
  slot.pet = textIn(reply, hero.pet) ?? slot.pet;
  return true;
}

function dropOldSelf(parts: Parts): void {
  const { options, possession, action, ride, buffs, marks, book, cooldowns, charge } = parts;
  sendToRest(parts);
  // Or the end of a mimicry would put the old character back over the new one.
  possession.endAll();
  action.cancel("switch");
  if (ride.spec) options.dismount();
  buffs.clearAll();
  buffs.leave();
  marks.clearGrand();
  marks.swallowUntil = 0;
  book.lending.restore();
  cooldowns.reset();
  charge.clearTimeouts();
}

function becomeNewSelf(parts: Parts, slot: CharacterSlot, model: HeroModel): void {
  const { options, data, player, ride, form, book, vitals, fall, controls, effects } = parts;
  const race = raceCode(slot.race);
  const skills = options.altar.skillsOf(race);
  model.root.visible = !parts.gates.is("sidelined");
  player.setAvatar(model);
  form.become({ race, skills, rows: data.formulasOf(race), baseStats: form.baseStats }, slot);
  book.relearn();
  vitals.setGuildBuff(null);
  vitals.restat();
  vitals.put({ mp: vitals.maxMp, sp: vitals.restSp });
  controls.weigh();
  slot.mount = "";
  ride.race = race;
  ride.skin = slot.skin || 100;
  void parts.pet.set(slot.pet);
  void effects.load(race);
  fall.reviveCore(vitals.maxHp);
}

async function takeGuildBonus({ options, phase, form, vitals, fall }: Parts): Promise<void> {
  const { character } = form;
  const bonus = await options.altar.guildBuff();
  if (!bonus?.on || phase.ended || form.character !== character || form.body) return;
  const { hp, maxHp, mp, maxMp } = vitals;
  vitals.setGuildBuff(bonus);
  vitals.restat();
  if (!fall.dead) vitals.put({ hp: hp + vitals.maxHp - maxHp, mp: mp + vitals.maxMp - maxMp });
}

/** The result's answer is true when the player is that character now. */
export function characterChanger(
  parts: Parts,
  takeActor: (actor: number) => void,
): HeroParts["changeCharacter"] {
  let changing = false;

  async function change(slot: CharacterSlot): Promise<boolean> {
    const { options, phase, script } = parts;
    const { race, equipment, skin, name } = slot;
    if (Settings.playerVoice)
      audioPlayer.play(`GameAssets/Characters/Heroes/${raceRow(race).name}/Voices/change`);
    const model = await buildHeroFromLook(options.assets, race, equipment, skin, shownFashion(slot));
    if (phase.ended || !(await askServer(parts, slot, takeActor)) || phase.hasLeft) {
      disposeObjectTree(model.root);
      return false;
    }
    dropOldSelf(parts);
    becomeNewSelf(parts, slot, model);
    void takeGuildBonus(parts);
    options.altar.onChanged(slot);
    options.onSlots();
    script.host?.mission.changedPlayer();
    options.chat.system(translate("เปลี่ยนเป็น {name} Lv.{lv}", { name, lv: slot.level }));
    return true;
  }

  return async (slot) => {
    if (changing || parts.phase.ended || slot.empty || slot.cid === parts.form.character.cid) return false;
    changing = true;
    try {
      return await change(slot);
    } catch (error) {
      console.warn("[change]", error);
      return false;
    } finally {
      changing = false;
    }
  };
}
