// The sheep's seals: three of them make a figure that blesses the party in it, and may become a sanctuary.
import { Vector3 } from "three";
import { pageSeconds } from "../../core/clock";
import type { Undo } from "../../core/scope";
import { passives } from "../races/sheep/passives";
import { makeStatus } from "../rules/status-record";
import { forward } from "../space/directions";
import { flatDist, inArea, playerRadius } from "../space/shapes";
import { sealEffectName, showSeal } from "../view/ground-effects";
import { type Fields, placeOf } from "./fields";
import type { SealColour, SealState } from "./payloads";
import { alliesOf, giveWhere, type Sender, sendMarks } from "./sending";
import type { BuffRuntimeOptions } from "./types";

export type SealOptions = Sender &
  Pick<BuffRuntimeOptions, "scene" | "effects" | "getNav" | "hasSkill"> & {
    readonly fields: Pick<Fields, "place">;
  };

interface Seal {
  readonly colour: SealColour;
  readonly pos: Vector3;
  readonly until: number;
  readonly hide: Undo;
}

interface Combo {
  /** Also the status that it gives. */
  readonly name: string;
  readonly centre: Vector3;
  readonly radius: number;
  readonly hide: Undo;
  next: number;
}

/** By the three colours in alphabetical order. */
// biome-ignore format: one combo a line
const sealCombos = new Map<string, { readonly name: string; readonly skill?: number }>([
  ["rrr", { name: "sealOfAttack" }],
  ["bbb", { name: "sealOfDefense" }],
  ["bbr", { name: "sealOfEarth",  skill: passives.sealOfEarth }],
  ["brr", { name: "sealOfHeaven", skill: passives.sealOfHeaven }],
]);

const mostSeals = 3;
const widestCombo = 30;
const comboHeight = 12;
const comboBeat = 5;
const sanctuaryRadius = 18;
const sanctuaryHeight = 6;

export class Seals {
  /** Grows when one comes or goes. */
  changes = 0;
  private seals: readonly Seal[] = [];
  private combo: Combo | null = null;

  constructor(private readonly options: SealOptions) {}

  get positions(): Vector3[] {
    return this.seals.map(({ pos }) => pos);
  }

  get centre(): Vector3 | null {
    return this.combo?.centre.clone() ?? null;
  }

  place(level: number, lifetime: number): void {
    const { player, getNav } = this.options;
    const pos = forward(player.yaw).add(player.pos);
    pos.y = getNav().surfaceAt(pos.x, pos.z, player.pos.y + 2, 4) ?? player.pos.y;
    const colour = level > 1 ? "b" : "r";
    if (this.seals.length === mostSeals) this.remove(this.seals[0]);
    const hide = showSeal(this.options, sealEffectName(colour), pos);
    this.seals = [...this.seals, { colour, pos, until: pageSeconds() + lifetime, hide }];
    this.changes += 1;
    this.combine();
  }

  private combine(): void {
    const { seals } = this;
    const kind = sealCombos.get(
      seals
        .map(({ colour }) => colour)
        .sort()
        .join(""),
    );
    if (!kind || (kind.skill && !this.options.hasSkill(kind.skill))) return;
    const centre = seals.reduce((sum, { pos }) => sum.add(pos), new Vector3()).divideScalar(seals.length);
    const radius = Math.min(
      widestCombo,
      Math.max(...seals.map(({ pos }) => Math.ceil(flatDist(pos, centre)))),
    );
    this.combo = {
      name: kind.name,
      centre,
      radius,
      next: 0,
      hide: showSeal(this.options, kind.name, centre),
    };
  }

  /** A combo is made of all seals, and goes with any of them. */
  private remove(seal: Seal): void {
    seal.hide();
    this.seals = this.seals.filter((other) => other !== seal);
    this.combo?.hide();
    this.combo = null;
    this.changes += 1;
  }

  clear(): void {
    for (const seal of this.seals) this.remove(seal);
  }

  shown(): Pick<SealState, "s" | "c"> {
    const { combo } = this;
    return {
      s: this.seals.map(({ colour, pos }) => [colour, ...placeOf(pos)]),
      c: combo && [combo.name, ...placeOf(combo.centre)],
    };
  }

  update(now: number): void {
    const { seals } = this;
    for (let i = 0; i < seals.length; i += 1) if (seals[i].until < now) this.remove(seals[i]);
    if (this.combo && now >= this.combo.next) this.bless(this.combo, now);
  }

  private bless(combo: Combo, now: number): void {
    combo.next = now + comboBeat;
    const isInside = (pos: Vector3): boolean =>
      inArea(pos, combo.centre, combo.radius, comboHeight, playerRadius);
    giveWhere(this.options, alliesOf(this.options), isInside, {
      buff: makeStatus(combo.name, 1, comboBeat + 1),
    });
  }

  /** Halves the damage of everybody in it, friend and foe. False without a combo. */
  sanctuary(): boolean {
    const { options, combo } = this;
    if (!combo) return false;
    options.fields.place({
      name: "sanctuary",
      at: combo.centre,
      radius: sanctuaryRadius,
      time: 12,
      first: 0.5,
      every: 2,
      noDisc: true,
      fx: { rc: "shp", name: "edenSanctuary" },
      tick({ pos: centre }, monsters) {
        const isInside = (pos: Vector3): boolean =>
          inArea(pos, centre, sanctuaryRadius, sanctuaryHeight, playerRadius);
        const inBand = monsters.filter(
          ({ extern, pos }) => !extern && pos.y <= centre.y + 6 && pos.y >= centre.y - 5,
        );
        sendMarks(options, inBand, { sanctuary: true, time: 3 });
        const standing = [...options.remotes.values()].filter(({ ko }) => !ko);
        giveWhere(options, standing, isInside, { buff: makeStatus("sanctuary", 5, 3) });
      },
    });
    return true;
  }
}
