// What skills leave in the stage or send through it: the hero's own things, and other players' as their actions tell.
// All of them end with the stage.
import type { Vector3 } from "three";
import type { Mate } from "../../../combat/bodies";
import type { RemoteCaster } from "../../../combat/hero-api";
import type { ActionCommand } from "../../../combat/relay/action-text";
import type { ApiParts } from "../api/parts";
import { CarriedEffects } from "./carried";
import { Carts } from "./carts";
import { FieldEffects } from "./fields";
import { LentWeapons } from "./lent-weapon";
import { replayLob, replayShot } from "./missiles";
import { Nukes } from "./nukes";
import { PlacedEffects } from "./placed";
import { Potions } from "./potions";
import { Walls } from "./walls";

export class Things {
  readonly placed: PlacedEffects;
  readonly carts: Carts;
  readonly carried: CarriedEffects;
  readonly walls: Walls;
  readonly weapons: LentWeapons;
  readonly nukes: Nukes;
  readonly potions: Potions;

  constructor(private readonly parts: ApiParts) {
    this.placed = new PlacedEffects(parts);
    this.carts = new Carts(parts);
    this.carried = new CarriedEffects(parts);
    this.walls = new Walls(parts);
    this.weapons = new LentWeapons(parts);
    this.nukes = new Nukes(parts);
    this.potions = new Potions(parts);
    const fields = new FieldEffects(parts);
    const { effects, player } = parts;
    effects.subject = player.pos;
    effects.groundBelow = ({ x, y, z }) => parts.arena.nav?.surfaceAt(x, z, y + 0.5, 8) ?? null;
    effects.onPlaced = (race, name, effect, level, caster) => {
      if (race === "mol") this.nukes.placed(name, effect, caster);
      if (race === "rab") fields.placed(name, effect, level, caster);
    };
    effects.onHit = (race, name, points, type) => {
      if (race !== "rab" || name !== "potion") return false;
      for (const point of points.slice(0, 1)) this.potions.taken(point, type);
      return true;
    };
    effects.onSpawn = (race, name, effect, owner) => {
      if (race === "rab") this.potions.spawned(name, effect, owner);
    };
  }

  /** Shows another player's command; false when it is about no thing. */
  replay(
    mate: Mate,
    race: string,
    command: ActionCommand,
    points: readonly Vector3[],
    who: RemoteCaster,
  ): boolean {
    const { placed, carts, carried, walls, weapons } = this;
    const [from, to] = points;
    const way = from && to ? to.clone().sub(from) : null;
    switch (command.kind) {
      case "shot":
        if (from && way) replayShot(this.parts, mate, race, command, from, way);
        return true;
      case "lob":
        if (from && way) replayLob(this.parts, mate, race, command, from, way);
        return true;
      case "cart":
        if (from && way) carts.replay(mate, race, command, from, way);
        return true;
      case "carry":
        if (from) carried.replay(mate, race, command, from, way);
        return true;
      case "carryMove":
        carried.heard(mate, command.id, from);
        return true;
      case "carryEnd":
        carried.drop(mate, command.id);
        return true;
      case "weapon":
        weapons.replay(mate, race, command, from, who);
        return true;
      case "wall":
        for (const point of points) walls.replay(race, command, point, who);
        return true;
      case "place":
        // A foe's traps are not to be seen.
        if (this.parts.sides.isAlly(mate))
          for (const point of points) placed.replay(mate, race, command, point, who);
        return true;
      case "placeClip":
        for (const point of points) placed.remoteAt(command.fx, point)?.clip(command.clip);
        return true;
      case "unplace":
        for (const point of points) placed.remoteAt(command.fx, point)?.remove();
        return true;
      default:
        return false;
    }
  }
}
