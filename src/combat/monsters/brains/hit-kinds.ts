// The kind of each strike of some classes. Only strikes of a kind below 10 can miss when the monster is blind.
import { ownValue } from "../../../core/read";

export const firstSureKind = 10;

/** By attack class and move; a list goes by the strike's index. */
// biome-ignore format: one class a line
const moveHitKinds: Readonly<Record<string, Readonly<Record<string, number | readonly number[]>>>> = {
  Ammonite:       { rollingSmash: 41 },
  AncientBug:     {
    surface: 99, headSweep: 99, leftSweep: 99, rightSweep: 99, leftSmash: 99, rightSmash: 99,
    bodySmash: 99, headPoison: 99, thornStrike: 99,
  },
  Anubi:          { deathCast: 21 },
  Baboon:         { nAttack_fire: 343, cAttack: 11 },
  BanditBug:      { scythe2: 10, sword: 99, swordSpin: 99 },
  BisonCult:      { slam: 11 },
  Cactun:         { cacPunch: 99 },
  CamBot:         { laser: 11 },
  CaptainCrab:    { foodDrop_hit: 21, kitchenDrop_hit: 31 },
  CarrierBot:     { laser: 11 },
  CarryBot:       { earthShock: 11 },
  CoralBug:       { coralSlam: 10, coralRelease: 10 },
  CrystalBug:     { crystalDrop_fire: 10, crystalBreath: 40, crystalShard: 30 },
  DarkFalcon:     { cAttack: 11, thousandShot: 21, shadowRain: 61 },
  Deadbull:       { deadSlam: 11, deadwave: 21 },
  Deadcamel:      { stoneFall: 21, stoneFall_fire: 22 },
  DevilKaiser:    { devilBeam2: 21 },
  EarthAvatar:    { sweep1: 11, sweep2: 12, sweep3: 13 },
  Ewiniar:        { waterBlast: 11, lightning: 21, followLeft: 21 },
  Falcon:         { backDraw: 99, bulletRain: 10, thousandShot: 10 },
  FatBug:         { weedSwipe: [1, 99], bellyBump: 99 },
  Fay:            { magicLance_fire: 11 },
  FireGod_gm:     { phoenixStrike_fire: 11, fireStorm: 21 },
  FirstWhale:     { sweep: 11, stomp: 21, megalodon_fire: 61 },
  ForestBug:      { forestBlast_fire: 99 },
  Gadina:         { planetBreaker: [11, 12] },
  Gaos:           { rampage: 31 },
  Glamorina:      { shadowGaze: 11 },
  GiantSandBug:   { sandDive: 11 },
  GoatFarmer:     { nAttack: 99 },
  IceGod:         { frozenBlade: 11 },
  IceGuardian:    { blizzard_fire: 31 },
  KingKaiser:     { kaiserBeam2: 21 },
  LeafBug:        { leafBlast_fire: 99 },
  LeoBug:         { primalRoar: 10, leoBeam: 20 },
  Liger:          { leapingLion: 11 },
  LightPanther:   { javelin: 11 },
  LittleFatBug:   { shrubSpin: [1, 99] },
  MagmaBug:       { magmaLock: 11, magmaLock_hit: 12 },
  Matti:          { rollStrike: 21, meatGrinder: 31 },
  Mhaou:          { cAttack: 11, groundStomp: 21 },
  MiniCat:        { nAttack: 11 },
  Mouse:          { cAttack: 11 },
  NeedleBug:      { needleFlip: 99, needleSpray: 99 },
  NinjaBug:       { sword: 99, scythe: 99 },
  PandaCult:      { drunkenFist: 11, qiStrike2: 21 },
  PandoraBug:     { junkDrop_hit: 11 },
  Panther:        { javelin: 11 },
  PharaohCat:     { circlePillar: 30 },
  Phoenix:        { instantBlaze: 21, rebirth: 110 },
  PilotMole:      { bombardment_fire: 11 },
  RabbitCult:     { maimShot: 11 },
  RangerRobot:    { nAttack2: 11, drillPunch: 11, galaxyBlade: 31 },
  ReefBug:        { fallingComets_fire: 30, meteora_fire: 50, manaMissile: 10 },
  RockBug:        { groundLock: 99 },
  SandBug:        { screwDive: [1, 99] },
  SilverBug:      { cAttack: 11 },
  SilverQueenBug: { cAttack: 11 },
  SkyBug:         { skyBolt: 30, skyHigh: 30 },
  StingBug:       { sting: 99 },
  Turtle1:        { nAttack: 99, earthSmash: 99 },
  Turtle2:        { heavenPalm: 10 },
  Vizie1:         { nAttack: 99 },
  Vizie2:         { nAttack: 99 },
  Vizie3:         { nAttack: 99 },
  Vizie4:         { malstorm_fire: 11 },
  Walrus:         { randomCast: 14, frozenBlast_fire: 13 },
  WormBug:        { multipleBites: 99 },
  XunWu:          { flameSmite: 11, flashFire: 31 },
  Zerbiras:       { cAttack: 11, gaze: 31 },
};

export function hitKindOf(attackClass: string | null, move: string, index: number): number {
  const kinds = ownValue(moveHitKinds, attackClass ?? "") ?? {};
  const base = move.replace(/_(fire|hit)\d*$/, "");
  const name = [move, base, `${base}_fire`, `${base}_hit`].find((tried) => Object.hasOwn(kinds, tried));
  const kind = name === undefined ? 1 : kinds[name];
  return typeof kind === "number" ? kind : kind[Math.min(index, kind.length - 1)];
}
