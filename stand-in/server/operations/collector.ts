// The collector's and the pet shop's trades of materials, and a pet's training. Here 0 means that it is done.
import { tradeMaterials, trainingOf } from "../../../src/game/rules/economy/materials";
import { keys } from "../../../src/net/codes";
import { addItem } from "../game/bag";
import { changeBag, takeMaterials } from "../game/materials";
import type { Player } from "../game/places";
import { pushBag } from "../game/pushes";
import { inPlay } from "../operation";
import type { Tables } from "../tables";

const trade = (make: (tables: Tables, player: Player, code: string) => boolean) =>
  inPlay((realm, session, params, player) => {
    const code = params.text(21);
    const refusal = changeBag(player.account, () => (make(realm.tables, player, code) ? null : -1));
    if (refusal === null) {
      realm.store.moved();
      pushBag(session);
    }
    return { [keys.reply.ret]: refusal ?? 0 };
  });

export const collect = trade(({ npcLists, recipes }, { account }, code) => {
  const isCollected = Object.values(npcLists.collector).some((products) => products.includes(code));
  if (!isCollected && !npcLists.petTrade.includes(code)) return false;
  const materials = tradeMaterials(recipes[isCollected ? "collector" : "petTrade"], code);
  return (
    materials.length > 0 && typeof takeMaterials(account, materials) !== "string" && addItem(account, code, 1)
  );
});

export const petUpgrade = trade(({ recipes }, { account }, code) => {
  const training = trainingOf(recipes["petUpgrade"], code);
  const pets = account.bag.filter((entry) => entry.code === code);
  // A pet that is called has no mark of its own: one piece of its code stays for it.
  const called = account.characters.some(({ pet }) => pet === code) ? pets.slice(0, 1) : [];
  const pet = pets.find((entry) => !called.includes(entry) && !entry.meta?.locked && !entry.meta?.worn);
  if (!training || !pet || typeof takeMaterials(account, training.materials, [pet, ...called]) === "string")
    return false;
  pet.qty--;
  account.bag = account.bag.filter(({ qty }) => qty > 0);
  return addItem(account, training.next, 1, pet.meta);
});
