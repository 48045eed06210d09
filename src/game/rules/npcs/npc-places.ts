// Where somebody stands whom the server names by a key.
import { config } from "../../../core/config";
import { ownValue, textOr } from "../../../core/read";
import { translateAny } from "../../../core/text";
import type { StaticData } from "../static-data";
import { npcOwnName } from "./npc-lines";

/** The key is "scene:name" or a bare name. Among several of one name, a keeper counts first. */
export function npcNameWithTown(key: string, towns: StaticData["towns"]): string {
  const colon = key.indexOf(":");
  const [scene, name] = [key.slice(0, Math.max(0, colon)), key.slice(colon + 1)];
  const same = (a: string, b: string): boolean => a.toLowerCase() === b.toLowerCase();
  const matches = Object.entries(towns)
    .filter(([, town]) => !scene || same(scene, textOr(town["scene"])))
    .flatMap(([id, town]) =>
      town.interact.filter((npc) => same(npc.name, name)).map((npc) => ({ id, town, npc })),
    );
  const found = matches.find(({ npc }) => npc.gui) ?? matches.at(0);
  if (!found) return name;
  const { id, town, npc } = found;
  const place = translateAny(ownValue(config.townTable, id)?.name ?? textOr(town["scene"]));
  return `${npcOwnName(npc.gui, npc.type) ?? npc.name} (${place})`;
}
