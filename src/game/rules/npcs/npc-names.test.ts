import { describe, expect, it } from "vitest";
import { interactPrompt, npcPrompt, npcTitle } from "./npc-names";

const gui = (name: string, window?: string, type = 0) => ({
  kind: "gui",
  name,
  type,
  ...(window && { gui: window }),
});

describe("a town's prompt", () => {
  it.each([
    ["a keeper", gui("Owl2", "ShopGui", 1), "คุยกับ Linlin · ร้านค้า"],
    ["a keeper without a name of his own", gui("Raccoon1_NPC", "GuildGui"), "คุยกับ Raccoon · กิลด์"],
    ["a thing that opens a keeper's window", gui("AlchemistLab", "CompoundGui", 2), "ใช้ห้องแล็บนักเล่นแร่แปรธาตุ"],
    ["somebody without a window", { kind: "npc", name: "OldHermit12" }, "คุยกับ Old Hermit"],
  ])("names %s", (_what, npc, prompt) => {
    expect(npcPrompt(npc)).toBe(prompt);
  });

  it("isn't fooled by a name that every object has", () => {
    expect(npcTitle({ kind: "npc", name: "constructor" })).toBe("constructor");
  });
});

describe("a mission's prompt", () => {
  it.each([
    [{ kind: "switch", name: "WarSwitch3" }, "ใช้สวิตช์"],
    [{ kind: "npc", name: "Mailbox1" }, "คุยกับ Mailbox"],
    [{ kind: "object", name: "Rock", label: "Old_stoneDoor" }, "ใช้ Old stone Door"],
    [{ kind: "object", name: "Coffin2", label: "none" }, "ใช้โลง"],
    [{ kind: "object", name: "Tower", command: "UseShadowTower" }, "ใช้หอคอยเงา"],
    [{ kind: "object", name: "IceMixer" }, "ใช้เครื่องผสมน้ำแข็ง"],
    [{ kind: "object", name: "old_barrelTop7" }, "ใช้ old barrel Top"],
  ])("of %o is %s", (target, prompt) => {
    expect(interactPrompt(target)).toBe(prompt);
  });
});
