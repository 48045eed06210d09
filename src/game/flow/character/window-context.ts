// What the character window and the hotbar's items are given of the client.

import { translate } from "../../../core/text";
import type { CharacterContext } from "../../../ui/windows/character/context";
import { itemCommand } from "../../rules/characters/commands";
import type { Client } from "../client";
import { refreshNameTag } from "../own-name-tag";
import { loadPrizeOdds } from "./bag-state";
import { refreshCharacterViews } from "./character-views";
import { playEmote } from "./emotes";
import { clearHotbarWhere, fillTouchHotbar, pickCommand, saveHotbar } from "./hotbar";
import { loadGuildFor } from "./own-guild";
import { openRabbitStall } from "./rabbit-stall";
import { showRefusal } from "./refusals";
import { sortBag } from "./sort-bag";
import { whyUnusable } from "./town-items";
import { useBagItem } from "./use-bag-item";
import { setLook, wear, wearLook } from "./wearing";

export function characterContext(client: Client): CharacterContext {
  const { game, session, hud, state, flow } = client;
  const inTown = (): boolean => state.town !== null && !state.mission;
  return {
    game,
    session,
    hud,
    get chat() {
      return client.chat;
    },
    inTown,
    mission: () => client.state.missionInfo,
    mana: () => state.mission?.mana ?? 0,
    slots: () => state.slots,
    mount: () => (state.mission ?? state.town)?.ride.code ?? "",

    onEquip: (code, slot) => void wear(client, code, slot),
    onFashion: (code) => void wearLook(client, code),
    onFashionShow: (show) => void setLook(client, null, show),
    onUse: (entry, count) => useBagItem(client, entry, count),
    whyUnusable: (code) => whyUnusable(client, code),
    onSortBag: () => void sortBag(client),
    onTrash: (slot) => clearHotbarWhere(client, (command) => command === itemCommand(slot)),
    loadPrizeOdds: () => void loadPrizeOdds(client),
    async loadGuild() {
      if (game.ch) await loadGuildFor(client, game.ch);
      refreshNameTag(client);
    },
    onBook: (code) => void flow.openWindow("itemBook", code),
    onMarket: ({ slot }) => void flow.openWindow("shopMarket", "market", { sell: slot }),
    onOpenMall: (focus) => void flow.openWindow("shopMarket", "mall", { focus }),
    onMail({ slot }) {
      if (inTown()) void flow.openWindow("mailWriter", slot);
      else showRefusal(client, translate("ส่งจดหมายได้ในเมือง"));
    },

    onStatUp: (stat) => void flow.openWindow("statPoints", stat),
    onSkills() {
      if (game.ch) fillTouchHotbar(client, game.ch, false);
      saveHotbar(client);
      // Passive skills add to the stats.
      state.mission?.relearn();
      refreshCharacterViews(client);
    },
    onPick: (command) => pickCommand(client, command),
    onEmote: (emote) => playEmote(client, emote),
    onCast(command, support) {
      const { mission } = state;
      if (!mission) return !support && command !== null && openRabbitStall(client, command);
      if (support) mission.useSupport(support);
      else if (command !== null) mission.useSkill(null, command);
      return true;
    },

    onLeaveMission: () => flow.quitMission(),
    onWhisper: ({ name, cid }) => client.chat?.whisperTo(name, Math.floor(cid / 10)),
  };
}
