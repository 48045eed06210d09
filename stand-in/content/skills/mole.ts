// The mole's skills: iron things with a red or yellow mark, and what they leave: fire, sparks and smoke.
import { type Effect, type Effects, type Part, ribbon, ring, sparks } from "../fx/parts";
import {
  allRound,
  arcTo,
  blast,
  block,
  carried,
  cloud,
  drops,
  drum,
  fireball,
  flame,
  flames,
  impact,
  laid,
  lightning,
  pops,
  soot,
  spins,
  stoodUp,
  travels,
  wheels,
  whileCasting,
} from "../fx/props";
import { around, ball, solid, spike, star } from "../fx/status-parts";
import {
  beam,
  debris,
  disc,
  dust,
  effect,
  following,
  groundCross,
  lane,
  motes,
  moved,
  pillar,
  sign,
  turned,
  turnsThrough,
  wave,
} from "../fx/strokes";
import { type Mesh, merge, place } from "../kit/mesh";
import { type Colour, mix, palette } from "../kit/palette";
import {
  beats,
  byLevel,
  dash,
  eachLevel,
  flurry,
  helping,
  motion,
  perLevel,
  play,
  playAtHit,
  type RaceContent,
  type Step,
} from "./race-content";

/**
 * Colour tells apart things that share a shape. The mine and the stun mine come from the same
 * builder and differ by red or Sky, and Sky comes back on the stun grenade and the coil, while
 * Moss marks the cluster grenades and the bazooka. Brick and Honey are renamed to red and yellow,
 * so a change to those palette entries shows in nearly all the tools below.
 */
const { Bark, Brick: red, Honey: yellow, Ink, Leaf, Moss, Sky, Snow, Stone, Water } = palette;
/**
 * One shared metal for the mines, the nuke's fins, the mallet, the coil and the roller, and also
 * for the mortar shell, the missile tube, the chopper's arm and the plunger. It is a const that
 * the effects read while the module loads, so it has to stay above them.
 */
const iron = mix(Stone, palette.Night, 0.4);

/**
 * Builds one effect for each level from 1 to 4 and puts the level at the end of the name:
 * four("mine", mineOf(red)) gives mine1 to mine4, with one to four studs. There is no effect under
 * the bare name. The play list for timeNuke caps its level with Math.min(4, level), so a level of
 * 5 still plays timeNuke4; a level below 1 would ask for a name that is not made here. To go
 * beyond four levels, change both this list and that cap.
 */
const four = (name: string, make: (level: number) => Effect): Effects =>
  Object.fromEntries([1, 2, 3, 4].map((level) => [`${name}${level}`, make(level)]));

// What flies ----------------------------------------------------------------------------------------------

const rocket = (of: Colour, size = 1): Mesh =>
  place(
    merge(
      drum(0.12, 0.5, of),
      place(drum(0.12, 0.22, red, 0), { at: [0, 0.5, 0] }),
      block([0.44, 0.16, 0.03], [0, 0, 0], red),
      block([0.03, 0.16, 0.44], [0, 0, 0], red),
    ),
    { scale: size },
  );
/**
 * Gives a flying thing its tail. The trail's width is the caller's way to show weight: 0.15 for a
 * cluster grenade, 0.2 for the plain shell, 0.45 for napalm and the bazooka's rocket. The mesh is
 * used as it stands, and rocket is built upright with its nose along y, which is why the mortar,
 * missile and bazooka effects pass it through laid first. Without that they would fly standing on
 * their tails. Nothing here sets a path, a speed or an end.
 */
const smoking = (mesh: Mesh, trail: Colour, wide = 0.3): Effect =>
  carried(solid(mesh), ribbon(trail, wide, 0.35));
/**
 * Stays a mesh because its two users wrap it differently. The cluster grenades go through smoking
 * and get a thin Stone trail, while the stun grenade is put in solid by hand so that it can have a
 * Sky ribbon and twinkling sparks as well.
 */
const grenade = (of: Colour): Mesh =>
  merge(ball([0.3, 0.36, 0.3], [0, 0, 0], of), block([0.1, 0.12, 0.1], [0, 0.15, 0], Stone));
/**
 * The sticks are lowered by half their length, 0.35 of 0.7, so that the spin in the tnt effects
 * turns the bundle about its middle and not about one end. That flight takes 0.35 and is played at
 * 0.15, so it ends at 0.5, just when tntBlast and its ring are played. Its distance is 8 times the
 * level, 24 at level 3, and the aheadLv of 8 in the play list has to agree with it. Change the
 * flight time or the distance in both places, or the blast parts from the dynamite.
 */
const dynamite = (): Part =>
  solid(
    around(3, 0.12, () => place(drum(0.11, 0.7, red), { at: [0, -0.35, 0] })),
    drum(0.25, 0.08, Ink),
  );

/**
 * Built with its nose to -z and its tail fins at z 1.25, because the paths in planes run from
 * positive to negative z; turned round, it would fly backwards. The whole mesh is scaled after
 * merging: the 3 long body becomes 2.4 for the fighter at 0.8 and 3.9 for the bomber at 1.3. The
 * bomber passes at a height of 6.5, and bombardment_fire drops its bombs from 6.5 too, so these
 * two numbers belong together.
 */
const plane = (of: Colour, size: number): Part =>
  solid(
    place(
      merge(
        ball([0.7, 0.7, 3], [0, 0, 0], of),
        block([4, 0.1, 0.8], [0, 0, -0.3], of),
        block([1.5, 0.08, 0.45], [0, 0.1, 1.25], Snow),
        block([0.08, 0.6, 0.5], [0, 0.1, 1.25], Snow),
        ball([0.4, 0.4, 0.7], [0, 0.35, -0.3], Sky),
      ),
      { scale: size },
    ),
  );

/**
 * The letters become the ends of effect names: five letters with two effects each make ten, from
 * fireBarrage_r to bombardment_w. Those names are spread into the effects of mole, so a changed
 * letter changes what has to be asked for. The table is read while the module loads, as planes is
 * built at once, so both it and plane must be declared above planes; a const used before its line
 * throws.
 */
const planeColours = { r: red, g: Moss, b: Water, k: Ink, w: Snow };

/** The fighter dives on the spot, and is lowest when its bullets land. The bomber passes over it level. */
const planes: Effects = Object.fromEntries(
  Object.entries(planeColours).flatMap(([letter, of]) => [
    [
      `fireBarrage_${letter}`,
      effect(2.8, [
        pops(
          2.8,
          travels(
            2.8,
            [
              [0, 12, 36],
              [0, 7, 20],
              [0, 3.6, 4],
              [0, 5, -12],
              [0, 11, -28],
            ],
            plane(of, 0.8),
            ribbon(Snow, 0.4, 0.5),
          ),
        ),
      ]),
    ],
    [
      `bombardment_${letter}`,
      effect(2.8, [
        pops(
          2.8,
          travels(
            2.8,
            [
              [0, 6.5, 38],
              [0, 6.5, -38],
            ],
            plane(of, 1.3),
            ribbon(Snow, 0.6, 0.5),
          ),
        ),
      ]),
    ],
  ]),
);

// What lies in wait ---------------------------------------------------------------------------------------

const blinking = (of: Colour, radius: number): Part =>
  ring(of, { from: 0.3, to: radius, wide: 0.14, life: 1, number: 1, repeat: true });

/** As many studs as its level. */
const mineOf =
  (of: Colour) =>
  (level: number): Effect =>
    carried(
      stoodUp(
        solid(
          drum(0.42, 0.13, iron, 0.32),
          ball(0.2, [0, 0.15, 0], of),
          around(level, 0.24, () => ball(0.1, [0, 0.13, 0], Snow, 0)),
        ),
        blinking(of, 0.9),
      ),
    );

/**
 * The clock hand is kept out of the scaled mesh because it spins by itself, so its height has to
 * follow the body by a formula of its own. The body's top is at 1.25 times the scale. At level 1
 * that is 1.25 with the hand at 1.37, and at level 4 it is 1.625 with the hand at 1.73, so a gap
 * of about 0.1 remains. Change one formula and the other must follow, or the hand sinks into the
 * bomb. The blinking ring of 3 is a mark and not the blast, which is drawn with a radius of 20.
 */
const nuke = (level: number): Effect =>
  carried(
    solid(
      place(
        merge(
          ball([1, 1.2, 1], [0, 0.65, 0], yellow, 2),
          place(drum(0.52, 0.2, Ink), { at: [0, 0.55, 0] }),
          around(4, 0.4, () => block([0.06, 0.4, 0.35], [0, 0, 0], iron)),
        ),
        { scale: 0.9 + 0.1 * level },
      ),
    ),
    moved(
      [0, 1.25 + 0.12 * level, 0],
      spins(1, [0, -1, 0], solid(block([0.08, 0.08, 0.5], [0, 0, -0.2], red))),
    ),
    blinking(red, 3),
  );

/**
 * Marks the spot for the planes: yellow with a radius of 3 for the fighter, red with a radius of 4
 * for the bomber. The radius changes the disc and nothing else, so the cross of 1.4 and the smoke
 * look the same for both. The smoke comes from a height of 0.5, where the stick ends, and rises at
 * 3. The zeros for the disc, the cross and the smoke set no time of their own, in keeping with a
 * carried effect, which is given no length either.
 */
const signal = (of: Colour, radius: number): Effect =>
  carried(
    solid(drum(0.08, 0.5, of)),
    disc(of, radius, 0),
    groundCross(of, 1.4, 0),
    sparks(of, {
      tex: "smoke",
      covers: true,
      rate: [12, 14],
      size: [0.5, 0.9],
      box: [0.1, 0.1, 0.1],
      speed: [0, 3, 0],
      life: 0,
      at: [0, 0.5, 0],
    }),
  );

/** A ring as wide as his passives make a blast. */
const reach = (t = 0, more: Partial<Step> = { at: "hit" }): Step[] =>
  [undefined, 261, 262, 263].flatMap((skill, tier) =>
    play(`reach${4 + tier}`, t, { skill, noskill: tier < 3 ? 261 + tier : undefined, ...more }),
  );
/**
 * Joins the blast's own effect with the ring that shows its width. The four steps of reach shut
 * each other out: without 261 it plays reach4, with 261 but not 262 reach5, with 262 but not 263
 * reach6, and with 263 reach7. This needs a player with 262 to count as having 261 as well, or two
 * rings would show. The name given must be a key of effects. Dynamite does not use this function,
 * since its ring comes at 0.5 and ahead of him: what it passes to reach replaces the default
 * "hit".
 */
const blastList = (fx: string): Step[] => [...playAtHit(fx), ...reach()];

// What he holds -------------------------------------------------------------------------------------------

const blade = (radius: number): Part =>
  spins(
    0.2,
    [0, 1, 0],
    solid(
      drum(radius, 0.06, Stone, radius, 12),
      around(12, radius, () => spike(Snow, 0.3 * radius, 0.1 * radius, 90)),
      drum(0.2 * radius, 0.14, red),
    ),
  );
/**
 * Ahead is -z, so the fist goes from -0.4 to -2.6 and back. The far point stands twice in the
 * list, which keeps the glove out for a moment; with it once, the punch would turn back at once.
 * The grey ribbon drawn behind it stands for the spring. The run takes 0.5, and the megaPunch
 * effect around it lasts 0.55, so the glove is home before it goes. A longer run needs a longer
 * effect, or the return is cut off.
 */
const gloveOnSpring = (): Part =>
  travels(
    0.5,
    [
      [0, 0.9, -0.4],
      [0, 0.9, -2.6],
      [0, 0.9, -2.6],
      [0, 0.9, -1.4],
      [0, 0.9, -0.4],
    ],
    solid(
      ball([1, 0.9, 1.1], [0, 0, 0], red),
      ball(0.45, [-0.45, 0.1, 0.1], red),
      laid(drum(0.32, 0.3, Snow), [0, 0, 0.75]),
    ),
    ribbon(Stone, 0.3, 0.25),
  );
/**
 * A negative turn about x tips the mallet forwards. It leans back from 10 to 35 degrees, then
 * swings through 123 degrees to -88 between 0.22 and 0.38. The pivot is 0.6 up and the handle 1.9
 * long, so the head comes down 1.9 ahead with its centre about 0.67 high, and half its length of
 * 1.4 takes its face to the ground. The hammerLands effect relies on this: it is played at 0.38
 * and puts its wave and dust at -1.9. Change the last key time or the handle there too.
 */
const mallet = (): Part => ({
  name: "swings",
  keys: [
    turnsThrough(
      [0, 0.22, 0.38],
      [
        [10, 0, 0],
        [35, 0, 0],
        [-88, 0, 0],
      ],
    ),
  ],
  at: [0, 0.6, 0],
  k: [
    solid(
      block([0.14, 1.9, 0.14], [0, 0, 0], Bark),
      laid(drum(0.62, 1.4, iron), [0, 1.9, 0.7]),
      laid(drum(0.65, 0.25, yellow), [0, 1.9, 0.12]),
    ),
  ],
});
/**
 * Built upright, laid down as one mesh, then spun about z, which is the drill's own axis only
 * after the laying. The blade rings stand at heights 0, 0.65 and 1.3 with radius 0.62, 0.42 and
 * 0.22, where the cone measures 0.7, 0.51 and 0.32, so they stay rooted in its side. The step of
 * 0.2 comes from that taper and has to change with the cone. The 40 degree turn from ring to ring
 * makes them look like a thread. The cone starts 0.5 ahead and is 2.4 long, so its tip is at 2.9,
 * within the lane of 3.
 */
const drill = (): Part =>
  moved(
    [0, 0.9, -0.5],
    spins(
      0.15,
      [0, 0, 1],
      solid(
        laid(
          merge(
            drum(0.7, 2.4, Stone, 0),
            ...[0, 1, 2].map((i) =>
              place(
                around(3, 0.62 - 0.2 * i, () => block([0.1, 0.5, 0.18], [0, 0, 0], yellow, [0, 0, 35])),
                { at: [0, 0.65 * i, 0], turn: [0, 40 * i, 0] },
              ),
            ),
          ),
        ),
      ),
    ),
  );
/**
 * The ball sits at 2.4, and teslaArcs sends its lightning out from 2.3, so a taller coil needs
 * higher arcs as well. Those arcs are 5.4 long and tilted down by 24 degrees: they fall about 2.2,
 * nearly to the ground, and reach about 4.9 outwards, which fits the Sky disc of 5. The rings
 * narrow with height, from 0.55 at 1 to 0.35 at 1.8, and the formula would reach zero at 3.2.
 */
const coil = (): Part =>
  solid(
    drum(0.3, 2.2, iron, 0.12),
    ...[1, 1.4, 1.8].map((up) => place(drum(0.8 - 0.25 * up, 0.1, palette.Apricot), { at: [0, up, 0] })),
    ball(0.6, [0, 2.4, 0], Sky),
  );
/**
 * The drum is made upright from its base, so the turn of -90 lays it along x and the shift of -1.5
 * brings its middle before him. The yellow bars make the rolling visible and reach 0.74 from the
 * axle; at a height of 0.75 they pass just above the ground, so a thicker bar needs a higher axle.
 * The axis is -x, which carries the underside back towards him, as a wheel rolling forwards does.
 * In the rollerMachine effect the sand dust is placed at the same -1.3, so move both together.
 */
const roller = (): Part =>
  moved(
    [0, 0.75, -1.3],
    spins(
      0.6,
      [-1, 0, 0],
      solid(
        place(
          merge(
            drum(0.7, 3, iron, 0.7, 10),
            around(5, 0.68, () => block([0.2, 3, 0.12], [0, 0, 0], yellow)),
          ),
          { turn: [0, 0, -90], at: [-1.5, 0, 0] },
        ),
      ),
    ),
  );
/**
 * The caller says where the sparks start: at 1.35 for the cart, just above the top of its black
 * ball at about 1.28, and at 0.6 high and 0.9 ahead for tinkering. They leave upwards at 3 and are
 * pulled back at 9, so they turn after a third of a second, about 0.5 up, and fall in a small arc.
 * The life of 0 sets no end here, which suits both users: one is a carried effect and the other
 * lasts while he casts.
 */
const sparksFly = (at: readonly [number, number, number]): Part =>
  sparks(yellow, {
    tex: "spark",
    rate: [30, 36],
    energy: [0.3, 0.5],
    size: [0.2, 0.35],
    box: [0.3, 0.2, 0.3],
    speed: [0, 3, 0],
    force: [0, -9, 0],
    life: 0,
    at,
  });

// biome-ignore format: one skill a line
export const mole: RaceContent = {
  texts: {
    mine:           ["วางทุ่นระเบิดที่ทำงานเมื่อศัตรูเข้าใกล้ 4 เมตร", "Lays a mine that goes off when a foe comes within 4 m."],
    stunMine:       ["ทุ่นที่ทำให้ทุกคนในรัศมีล้ม รวมทั้งเพื่อนและตัวเอง", "A mine that knocks down all in its blast: friends and you too."],
    mortarShot:     ["ยิงกระสุนวิถีโค้งหลายลูก แรงสองเท่าต่อสิ่งก่อสร้าง", "Shells in a high arc. They count twice on structures."],
    tnt:            ["ขว้างระเบิดไกล 8, 16, 24 หรือ 32 เมตร ตามหมายเลข", "Throws dynamite 8, 16, 24 or 32 m ahead, by its number."],
    stunGrenade:    ["ระเบิดแสงทำให้ทุกคนในระยะ 6 เมตรล้ม รวมทั้งเพื่อน", "A flash that knocks down all within 6 m, friends too."],
    megaPunch:      ["หมัดสปริงผลักศัตรูออกไป", "A glove on a spring sends foes flying."],
    megaHammer:     ["ค้อนยักษ์ ทำให้ล้มง่าย", "A huge hammer that is good at knocking down."],
    megaDrill:      ["สว่านเจาะสี่ครั้ง", "A drill that bites four times."],
    missile:        ["ยิงจรวดติดตามหนึ่งลูกต่อระดับ", "One homing missile for each level."],
    napalm:         ["ระเบิดเพลิงห้าลูกรอบเป้าหมาย ไม่มีผลต่อเครื่องจักร", "Five fire bombs around the target. Machines do not burn."],
    fireBarrage:    ["ชี้จุดให้เครื่องบินยิงกราดในสองวินาที ใช้ซ้ำเพื่อย้ายจุดได้ฟรี", "Marks a spot for a fighter, which comes in two seconds. Cast again to move the mark for free."],
    bombardment:    ["ชี้จุดให้เครื่องบินทิ้งระเบิดเป็นแนวในสี่วินาที ใช้ซ้ำเพื่อย้ายจุดได้ฟรี", "Marks a spot for a row of bombs in four seconds. Cast again to move the mark for free."],
    chopper:        ["วิ่งไปข้างหน้าพร้อมใบพัดที่สับทุกอย่าง", "Drive ahead behind a whirling blade."],
    grenadeCluster: ["โปรยระเบิดแปดลูกรอบตัว", "Scatters eight grenades around you."],
    flameCarnival:  ["กับดักพ่นไฟหกวินาที เผาเพื่อนด้วย", "A trap that spews fire for six seconds. It burns friends too."],
    sawMachine:     ["เลื่อยยักษ์กวาดข้างหลังแล้วข้างหน้า", "A great saw sweeps behind you, then ahead."],
    bazooka:        ["ยิงจรวดตรงไปสามลูก", "Three rockets straight ahead."],
    teslaCoil:      ["ช็อตรอบตัว 5 เมตร ศัตรูที่อยู่เฉยจะเป็นอัมพาต", "Shocks all within 5 m, and paralyses those who are idle."],
    rollerMachine:  ["รถบดทับทุกอย่างด้านหน้า", "A roller flattens all before you."],
    cartBomb:       ["บังคับรถระเบิดสามวินาทีด้วยปุ่มเดิน", "Steer a cart of powder for three seconds with the keys that move you."],
    warFactory:     ["สร้างเครื่องจักรถัดไป: เลื่อย บาซูก้า ขดลวด รถบด รถระเบิด", "Builds the next machine in turn: saw, bazooka, coil, roller, cart."],
    advanceRepair:  ["ซ่อมเครื่องจักรของคุณที่อยู่ชิดตัว วินาทีละ 150 HP", "Mends a machine of yours within arm's reach by 150 HP a second."],
    timeNuke:       ["ระเบิดเวลาหนึ่งนาที รัศมี 20 เมตร ไม่เว้นใคร", "A bomb that goes off in a minute, 20 m all round. It spares nobody."],
    detonate:       ["จุด Time Nuke ก่อนเวลา ยิ่งเร็วยิ่งเบา", "Sets your Time Nuke off early: the earlier, the weaker."],
    reload:         ["เครื่องมือพร้อมใช้ทันที และได้ SP", "Your tools are ready again, and you gain SP."],
    bunker:         ["รับดาเมจน้อยลง 40% จนกว่าจะขยับ", "Takes 40% less damage inside."],
    flameTurret:    ["ตั้งป้อมพ่นไฟ", "You become a turret that throws flames."],
    synchroMole:    ["เครื่องจักรของคุณแรงขึ้นชั่วระยะหนึ่ง", "For a while your machines hit harder."],
    kingKaiser:     ["ขึ้นขับหุ่นยักษ์ ใช้ King's Bolt หนึ่งก้อน", "Climb into a giant robot. Uses a King's Bolt."],
    barrelBot:      ["ประกอบหุ่นถังที่สู้เคียงข้างคุณ", "Builds a barrel robot that fights beside you."],
    autoGyroGun:    ["ประกอบป้อมปืนที่ยิงเอง", "Builds a gun that fires by itself."],
    warCapital:     ["สร้างป้อมที่ยิงจรวดไกล 36 เมตร", "Builds a fort whose missiles reach 36 m."],
    barrelCannon:   ["หุ่นถังกลายเป็นปืนใหญ่", "Your barrel robot turns into a cannon."],
  },

  passives: [
    ["121-124", "workshop",     "ประดิษฐ์ของที่โต๊ะช่างได้มากขึ้น", "You can make more at the workbench."],
    ["131-132", "speedDrill",   "มุดดินเร็วขึ้นและเคลื่อนที่ใต้ดินเร็วขึ้น", "You dig in sooner, and tunnel faster."],
    ["133-134", "skyDrill",     "พุ่งขึ้นจากดินพร้อมโจมตี", "You come out of the ground with a blow."],
    ["222-224", "dynamite",     "TNT แรงขึ้น", "TNT hits harder."],
    ["261-263", "extraPowder",  "ระเบิดกว้างขึ้น 1 เมตร", "Your blasts are 1 m wider."],
    ["264",     "smartShell",   "ระเบิดทำร้ายเพื่อนน้อยลง และศัตรูมากขึ้น", "Your traps hurt friends less, and foes more."],
    ["331-332", "botPunch",     "หุ่นถังใช้ Mega Punch ได้", "Your barrel robot learns Mega Punch."],
    ["333-334", "botHammer",    "หุ่นถังใช้ Mega Hammer ได้", "Your barrel robot learns Mega Hammer."],
    ["341-343", "botChopper",   "หุ่นถังใช้ Chopper ได้", "Your barrel robot learns Chopper."],
    ["351-354", "botMissile",   "หุ่นถังยิงจรวดได้", "Your barrel robot learns Missile."],
    ["361-362", "heavyHull",    "เครื่องจักรของคุณมี HP มากขึ้น", "Your machines have more HP."],
    ["371-373", "kaiserArms",   "King Kaiser มีอาวุธมากขึ้น", "King Kaiser gets more arms."],
    ["401",     "heavyShells",  "การโจมตีปกติแรงขึ้นจนถึงขอบระเบิด", "Your shells hit harder, out to their rim."],
    ["402",     "heavyMines",   "ทุ่นแรงขึ้นและวางซ้ำได้เร็วขึ้น", "Mines are stronger and ready sooner."],
    ["403",     "hiddenGun",    "Auto Gyro Gun เก่งตามเลเวล และมอนสเตอร์มองไม่เห็น", "Your gun grows with you, and monsters overlook it."],
    ["411",     "superDig",     "มุดดินได้ไวและฟื้น HP ใต้ดิน", "You dig in at once, and heal below."],
    ["413",     "skyShaker",    "Sky Drill เขย่าพื้นรอบตัว", "Sky Drill shakes the ground around you."],
    ["421",     "masterSmith",  "ประดิษฐ์ได้ทุกอย่าง และใช้ระเบิดซ้ำได้เร็วขึ้น", "You can make everything, and throw bombs more often."],
    ["422",     "superTnt",     "TNT แรงขึ้นตามเลเวลและระยะ", "TNT grows with your level and its distance."],
    ["423",     "twinBots",     "มีหุ่นถังที่เก่งขึ้นได้สองตัว", "You can have two barrel robots, and stronger ones."],
    ["431",     "fullReload",   "Reload ใช้กับเครื่องจักรขั้นสูงด้วย", "Reload readies your greatest machines too."],
    ["432",     "heavyStun",    "Stun Mine และ Stun Grenade สูงขึ้นหนึ่งระดับ", "Stun Mine and Stun Grenade are one level higher."],
    ["433",     "heavyArms",    "Mega Punch และ Mega Hammer แรงขึ้นครึ่งหนึ่ง", "Mega Punch and Mega Hammer are half as strong again."],
    ["443",     "downwash",     "Chopper โจมตีรอบตัว 5 เมตรด้วย", "Chopper also strikes 5 m all round."],
  ],

  motions: {
    mine:           motion([[0.3, "crouch"]]),
    stunMine:       motion([[0.32, "crouch"]], { dur: 0.75 }),
    mortarShot:     byLevel((level) => motion(flurry(beats(0.3, 0.2, 2 * level + 1), "raise"))),
    tnt:            motion([[0.18, "throw"]], { dur: 0.8 }),
    stunGrenade:    motion([[0.6, "throw"]]),
    fireBarrage:    motion([[0.3, "throw"]], { dur: 0.5 }),
    bombardment:    motion([[0.3, "raise"]], { dur: 0.5 }),
    megaPunch:      motion([[0.3, "thrust"]]),
    megaHammer:     motion([[0.4, "leap"]]),
    megaDrill:      motion([[0.4, "thrust"], [0.7, "thrust"]]),
    chopper:        { dur: 5.4, clips: [[0, "crouch", 0.1, 1, 1], [0.7, "run", 0.2, 2, 1]] },
    missile:        motion([[0.2, "crouch"], [0.6, "raise"]]),
    napalm:         motion([[0.3, "raise"]]),
    grenadeCluster: motion([[0.5, "spin"]]),
    flameCarnival:  motion([[0.3, "crouch"]], { dur: 0.8 }),
    sawMachine:     motion([[0.4, "spin"], [0.6, "swing"], [0.8, "thrust"], [1, "swingBack"]]),
    bazooka:        motion([[0.4, "crouch"], ...flurry([0.9, 1.2, 1.5], "thrust")]),
    teslaCoil:      { dur: 2.5, clips: [[0, "crouch", 0.1, 1, 1], [0.8, "channel", 0.2, 2, 1]] },
    rollerMachine:  { dur: 3, clips: [[0, "leap", 0.1, 1, 1], [1, "run", 0.2, 2, 0.7]], move: dash(2.5, 1, 2.8) },
    cartBomb:       { dur: 3.6, clips: [[0, "crouch", 0.1, 1, 1.2], [0.6, "standby", 0.2, 2, 1]] },
    advanceRepair:  { dur: 1, clips: [[0, "swing", 0.1, 2, 1.3]] },
    assemble1:      { dur: 0.6, clips: [[0, "crouch", 0.1, 1, 1], [0.55, "swing", 0.1, 2, 1.5]] },
    timeNuke:       motion([[0.35, "crouch"]]),
    detonate:       motion([[0.25, "raise"], [0.6, "crouch"]]),
    reload:         helping([0.2, "swingBack"], [0.45, "thrust"]),
    bunker:         helping([0.35, "crouch"]),
    synchroMole:    helping([0.45, "raise"]),
    barrelCannon:   helping([0.4, "throw"]),
  },

  effects: {
    ...planes,
    ...Object.fromEntries([4, 5, 6, 7].map((radius) => [`reach${radius}`, effect(0.5, [wave(flame, radius, { life: 0.45, height: 0.45 })])])),
    nAttack_fire:   smoking(ball(0.28, [0, 0, 0], Ink), Stone, 0.2),
    nAttack_hit:    effect(0.8, fireball(1.4)),
    muzzle:         effect(0.4, [cloud(Stone, 0.7, 0.5, 4, 0), sign(yellow, "spark", 1, 0, 0.2)]),
    digIn:          effect(0.5, [dust(0.8, 5), debris(Bark, "confetti", 6, 3)]),
    ...four("mine", mineOf(red)),
    ...four("stunMine", mineOf(Sky)),
    mine_hit:       effect(0.9, [...fireball(2.4), pillar(flame, 4, 1.4, 0.4), debris(Bark, "confetti", 16, 8, 0.3)]),
    stunMine_hit:   effect(0.8, [sign(Snow, "twinkle", 5, 0.8, 0.35), moved([0, 0.4, 0], ...allRound(6, lightning(Sky, 4, 0.4, 0.45)))]),
    smartShell_hit: effect(0.6, [moved([0, 0.6, 0], ...allRound(10, beam(Leaf, 4, 0.25, 0.45, 0)))]),
    mortarShot_fire: smoking(laid(rocket(iron, 0.8)), soot),
    mortarShot_hit: effect(0.9, [...fireball(2), dust(2.4, 6)]),
    ...perLevel("tnt", (level) => effect(0.4, [pops(0.42, travels(0.35, arcTo(8 * level, level), spins(0.25, [1, 0, 0], dynamite()), ribbon(yellow, 0.2, 0.2)))])),
    tntBlast:       effect(0.9, [...fireball(3.4), debris(red, "confetti", 14, 9, 0.3)]),
    stunGrenade:    carried(solid(grenade(Sky)), ribbon(Sky, 0.3, 0.35), sparks(yellow, { tex: "twinkle", size: [0.4, 0.6], box: [0.2, 0.2, 0.2], life: 0 })),
    missileBase:    effect(0.9, [stoodUp(pops(0.8, solid(place(drum(0.2, 0.9, iron), { turn: [-70, 0, 0], at: [0, 0.15, -0.4] }))))]),
    missile_fire:   smoking(laid(rocket(Snow, 1.2)), Snow, 0.4),
    missile_hit:    effect(0.8, fireball(1.2)),
    napalm:         smoking(ball([0.36, 0.36, 0.55], [0, 0, 0], red), flame, 0.45),
    napalm_ring:    effect(0.5, [cloud(flame, 1.1, 0.4, 5, 0)]),
    napalm_hit:     effect(2.8, [disc(flame, 4, 2.8), cloud(flame, 2.4), flames(flame, 3, 2.5, 30), flames(yellow, 2.4, 2.5, 8)]),
    grenadeCluster_fire: smoking(grenade(Moss), Stone, 0.15),
    grenadeCluster_hit:  blast(1.7, 4),
    flameCarnival_fire:  effect(6, [disc(flame, 5, 6), flames(flame, 4.2, 5.8, 70), pops(6, moved([0, 1, 0], spins(0.9, [0, 1, 0], ...allRound(3, moved([0, 0, -3], ribbon(yellow, 1.1, 0.3))))))]),
    fireBarrage_signal: signal(yellow, 3),
    bombardment_signal: signal(red, 4),
    fireBarrage_hit1: effect(0.7, [disc(yellow, 3), ...beats(-2.4, 1.2, 5).map((x, i) => moved([x, 0, i % 2 ? 1 : -1], pillar(yellow, 4, 0.35, 0.5), dust(1, 3)))]),
    fireBarrage_hit2: effect(0.7, [disc(yellow, 5), ...allRound(5, moved([0, 0, 0], ...[2, 4].map((z) => moved([0, 0, z], pillar(yellow, 4, 0.35, 0.5), dust(1, 3)))))]),
    bombardment_fire: effect(0.6, [drops(6.5, 0.6, solid(place(rocket(Ink, 2), { turn: [180, 0, 0], at: [0, 1.4, 0] })))], { afterLife: 0 }),
    bombardment_hit:  blast(3, 4),

    megaPunch:      effect(0.55, [lane(red, 0, 1, 1, 3, 0.55), pops(0.55, gloveOnSpring())], following),
    megaHammer:     effect(0.75, [pops(0.75, mallet())], following),
    hammerLands:    effect(0.6, [lane(yellow, 0, 1.5, 1.5, 3), moved([0, 0, -1.9], wave(yellow, 2), dust(1.8))]),
    megaDrill:      effect(0.75, [lane(yellow, 0, 1, 1, 3), pops(0.75, drill())], following),
    chopper:        whileCasting([lane(Stone, 0, 1, 1, 3, 0), moved([0, 0.8, -1.7], spins(0.22, [0, 1, 0], solid(around(3, 0, () => block([0.3, 0.05, 1.3], [0, 0, 0.65], Snow)), drum(0.2, 0.2, red)), moved([1.2, 0, 0], ribbon(Snow, 0.3, 0.15)))), solid(block([0.12, 0.12, 1.4], [0, 0.65, -1], iron))]),
    chopperField:   whileCasting([disc(Sky, 5, 0), ring(Snow, { from: 1, to: 5, life: 0.4, repeat: true })]),
    sawMachine:     effect(1, [pops(1, travels(0.9, [[-3, 0.8, 1.5], [3, 0.8, 1.5], [3, 0.8, -1], [-3, 0.8, -1], [0, 0.8, -2], [-3, 0.8, -1], [3, 0.8, -1]], blade(1), ribbon(Snow, 0.8, 0.15)))], following),
    sawBehind:      effect(0.4, [lane(Stone, 3, 4, 4, 3, 0.4)]),
    sawAhead:       effect(0.7, [lane(Stone, 0, 4, 4, 2), lane(Stone, 0, 2, 2, 3)]),
    bazooka:        whileCasting([solid(laid(drum(0.22, 1.8, Moss), [-0.3, 1, 0.7]), laid(drum(0.28, 0.2, yellow), [-0.3, 1, -0.95]))]),
    bazooka_fire:   smoking(laid(rocket(Moss, 1.3)), flame, 0.45),
    bazooka_hit:    blast(1.6, 1),
    teslaCoil:      whileCasting([moved([0, 0, -0.9], coil()), disc(Sky, 5, 0)]),
    teslaArcs:      effect(0.25, [moved([0, 2.3, 0], ...allRound(4, turned([-24, 0, 0], lightning(Sky, 5.4, 0.35, 0.22))))]),
    rollerMachine:  whileCasting([roller(), lane(yellow, 0, 1.5, 1.5, 2, 0), sparks(palette.Sand, { tex: "smoke", covers: true, rate: [10, 12], size: [0.6, 1], box: [1.5, 0.1, 0.4], life: 0, at: [0, 0.2, -1.3] })]),
    cartBomb_fire:  carried(solid(wheels(0.22, 0.4, -0.35, 0.35), block([0.75, 0.3, 1.1], [0, 0.2, 0], Bark), ball(0.85, [0, 0.85, 0], Ink), block([0.3, 0.2, 0.06], [0, 0.25, -0.57], red)), sparksFly([0, 1.35, 0])),
    cartBomb_hit:   effect(1, [...fireball(5), disc(flame, 6), wave(flame, 6, { height: 1.6 }), debris(Bark, "confetti", 16, 11, 0.4)]),
    tinkering:      whileCasting([sparksFly([0, 0.6, -0.9]), moved([0, 1.7, -0.9], spins(1.5, [0, 0, 1], solid(laid(merge(drum(0.22, 0.08, yellow), around(8, 0.25, () => block([0.1, 0.08, 0.12], [0, 0, 0], yellow)))))))]),
    ...four("timeNuke", nuke),
    detonate_ring:  effect(0.6, [wave(red, 6, { height: 0.2 })]),
    plunger:        effect(0.8, [pops(0.8, solid(block([0.45, 0.4, 0.3], [0, 0, -0.7], red)), moved([0, 0.3, -0.7], drops(0.35, 0.6, solid(block([0.05, 0.3, 0.05], [0, 0, 0], iron), block([0.4, 0.06, 0.06], [0, 0.3, 0], iron)))))]),
    detonate:       effect(0.5, [wave(red, 0.5, { from: 5 }), sign(red, "twinkle", 3, 1, 0.5)]),
    timeNuke_explosion: effect(1.8, [disc(flame, 20, 1.5), wave(yellow, 20, { life: 0.6, height: 3, even: true }), pillar(flame, 13, 5, 1.5), ...fireball(7), moved([0, 8, 0], cloud(flame, 8, 1.6, 12, 0))]),

    reload:         effect(0.9, [debris(yellow, "confetti", 10, 4, 0.25), pops(0.9, moved([0, 0.6, 0], spins(0.9, [0, 1, 0], solid(around(6, 0.8, () => rocket(yellow, 0.6))))))], following),
    bunker:         effect(0.7, [dust(1.8), debris(Bark)]),
    synchroMole:    effect(1.2, [...[0, 0.5, 1].map((up) => moved([0, 1.6 + up, 0], wave(Leaf, 1.5 + 2 * up, { life: 1, height: 0.12 }))), motes(Leaf, "bolt")], following),
    barrelCannon:   effect(0.7, [moved([0, 1.2, 0], pillar(red, 5, 0.3)), sign(yellow, "spark", 1.4, 2.6)], following),
    finished:       effect(0.9, [cloud(Snow, 1.5), pops(0.9, moved([0, 2, 0], spins(0.9, [0, 1, 0], solid(star(yellow, 0.35)))))]),

    megaPunch_hit:     impact(red, sign(yellow, "twinkle", 2, 0, 0.3)),
    megaDrill_hit:     impact(yellow, debris(yellow, "spark", 8, 5, 0.3)),
    sawMachine_hit:    impact(Snow, debris(yellow, "spark", 8, 6, 0.3)),
    rollerMachine_hit: impact(Stone, debris(Stone, "confetti", 5, 3)),
  },

  lists: {
    nAttack_hit:    blastList("nAttack_hit"),
    mine:           play("digIn", 0.25, { off: [0, 0, 0.5] }),
    mine_hit:       blastList("mine_hit"),
    stunMine:       play("digIn", 0.25, { off: [0, 0, 0.5] }),
    stunMine_hit:   blastList("stunMine_hit"),
    mortarShot:     eachLevel((level) => play("muzzle", beats(0.3, 0.2, 2 * level + 1), { at: "bone", bone: "mount_Hand_R", boneRot: true })),
    mortarShot_hit: blastList("mortarShot_hit"),
    tnt:            [...eachLevel((level) => play(`tnt${level}`, 0.15)), ...play("tntBlast", 0.5, { aheadLv: 8 }), ...reach(0.5, { aheadLv: 8 })],
    stunGrenade:    [],
    missile:        play("digIn", 0.6),
    napalm:         [],
    grenadeCluster: play("muzzle", 0.5, { off: [0, 1, 0.5] }),
    flameCarnival:  play("digIn", 0.25, { off: [0, 0, 1] }),
    fireBarrage:    [],
    bombardment:    [],
    megaPunch:      play("megaPunch", 0.17),
    megaHammer:     [...play("megaHammer", 0), ...play("hammerLands", 0.38)],
    megaDrill:      play("megaDrill", 0.2),
    chopper:        [...play("chopper", 0.6), ...play("chopperField", 1.2, { skill: 443 })],
    sawMachine:     [...play("sawMachine", 0.25), ...play("sawBehind", 0.3), ...play("sawAhead", 0.55)],
    bazooka:        [...play("bazooka", 0.3), ...play("muzzle", [0.9, 1.2, 1.5], { off: [-0.25, 1, -0.9] })],
    teslaCoil:      [...play("teslaCoil", 0.4), ...play("teslaArcs", beats(0.97, 0.2, 7), { off: [0, 0, 0.9], ryaw: true })],
    rollerMachine:  play("rollerMachine", 0.55),
    cartBomb:       play("digIn", 0.25, { off: [0, 0, 0.5] }),
    warFactory:     [],
    advanceRepair:  play("tinkering", 0),
    advanceRepair0: [],
    assemble1:      play("tinkering", 0),
    timeNuke:       eachLevel((level) => play(`timeNuke${Math.min(4, level)}`, 0.3, { off: [0, 0, 1] })),
    detonate:       play("plunger", 0),
    barrelBot:      play("finished", 0, { off: [0, 0, 0.7] }),
    autoGyroGun:    play("finished", 0, { off: [0, 0, 0.7] }),
    warCapital:     play("finished", 0, { off: [0, 0, 2] }),
  },
};
