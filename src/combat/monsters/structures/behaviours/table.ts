// The behaviour of every class of structure.
import type { Structure } from "../structure";
import { LightGate, WarGate } from "./gates";
import {
  FrostCrystal,
  KingColumn,
  LifeTower,
  ManaCore,
  ShadowCrystal,
  SnowFortGate,
  TargetPractice,
} from "./monuments";
import { GenesisSeed, StingDune, StingNest } from "./nests";
import { FrostTower, GuardTower, VictoryCore, VictoryTower } from "./towers";
import { AutoGallonGun, HammerStone } from "./traps";

// biome-ignore format: a line for each file
export const StructureBehaviours: ReadonlyMap<string, typeof Structure> = new Map(Object.entries<typeof Structure>({
  GuardTower, FrostTower, VictoryTower, VictoryCore,
  LightGate, WarGate,
  StingNest, StingDune, GenesisSeed,
  AutoGallonGun, HammerStone,
  ManaCore, LifeTower, SnowFortGate, TargetPractice, ShadowCrystal, FrostCrystal, KingColumn,
}));
