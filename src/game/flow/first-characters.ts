// A plain list of the characters, until the character screen is there.

import { config } from "../../core/config";
import type { CharacterFlow, Client } from "./client";
import { pageBox, pageButton } from "./page-elements";
import { showScreens } from "./screens";

export function makeCharacters(client: Client): CharacterFlow {
  const { state, session, flow } = client;
  function drawSlots(): void {
    const box = pageBox("slots");
    box.replaceChildren(
      ...state.slots.map((slot, i) => {
        const button = document.createElement("button");
        button.className = `slot${i === state.selected ? " sel" : ""}`;
        button.textContent = slot.empty ? "+" : `${slot.name} ${slot.level}`;
        button.onclick = () => {
          state.selected = i;
          drawSlots();
        };
        return button;
      }),
    );
  }
  pageButton("play").onclick = () => {
    const slot = state.slots[state.selected];
    if (slot && !slot.empty) void flow.enterTown(slot, config.defaultTownId);
  };
  pageButton("logout").onclick = () => void flow.logOut();
  return {
    async showCharacterList(slots) {
      state.slots = slots ?? (await session.characters());
      state.selected = Math.max(
        0,
        state.slots.findIndex(({ empty }) => !empty),
      );
      drawSlots();
      showScreens("chars");
    },
    drawSlots,
    onCreationRulesChanged() {},
    showDisplayName() {},
    disposeLobby() {},
  };
}
