// Writes all files of one race: rig with clips, suits, weapons, head pieces, textures.
import sharp from "sharp";
import { develop, toWebp } from "../kit/bake";
import { clayDistance } from "../kit/clay";
import { emptyBinding, emptyTriangle } from "../kit/empty-skin";
import { jointNodes } from "../kit/figure";
import { type GlbClip, type GlbNode, writeGlb } from "../kit/glb";
import type { Output, Recipe } from "../recipe";
import { dress, figureTop } from "./dress";
import { drawFace, faceCount } from "./face";
import { hat, hatsOf, type Skull } from "./hats";
import { sheetPixels } from "./model";
import { Camera } from "./motion";
import type { Race } from "./race";
import { type Joint, makeSkeleton } from "./skeleton";
import { raceClips } from "./strikes";
import { weaponsOf } from "./weapons";

export const heroRecipe = (race: Race): Recipe => ({
  name: `hero-${race.word}`,
  async make(out) {
    const skeleton = makeSkeleton(race.build.joints);
    const folder = `assets/heroes/${race.word}`;
    // Filled by the suits and by the faces, so the index may be written only after both loops.
    const textures: Record<string, string> = {};
    // Hats and weapons are made to the same measure.
    const scale = race.height / (race.rigScale ?? 1) / figureTop(race);
    for (let suit = 0; suit < race.suits.length; suit++) {
      const figure = dress(race, suit);
      // The mesh takes the same scale as the bones below, or the skin would no longer fit its
      // joints. The map makes a new list and leaves the figure as dress returned it.
      const mesh = { ...figure.mesh, positions: figure.mesh.positions.map((value) => value * scale) };
      const name = `suit${suit}`;
      const node: GlbNode = {
        name,
        mesh,
        binding: figure.binding,
        skin: { joints: skeleton.map(({ name }) => name) },
        children: bones(race, skeleton, scale),
      };
      const file = await writeGlb({ nodes: [node] });
      out.write(`${folder}/armors/${name}.glb`, file);
      // The figure is shaped once for each suit, and its sheet is developed again for every coat.
      // Suits count from 0 but tones from 1, so the first texture is suit0_t1.
      for (const [tone, coat] of race.coats.entries()) {
        const texture = `${name}_t${tone + 1}`;
        out.write(`${folder}/tex/${texture}.webp`, await toWebp(develop(figure.sheet, coat), sheetPixels));
        textures[texture] = "webp";
      }
    }
    for (let face = 0; face < faceCount; face++) {
      const name = `${race.word}_face${face}`;
      out.write(
        `${folder}/tex/${name}.webp`,
        await sharp(Buffer.from(drawFace(race.face, face)))
          .webp({ quality: 76, alphaQuality: 72, effort: 6 })
          .toBuffer(),
      );
      textures[name] = "webp";
    }
    out.json(`${folder}/tex/index.json`, textures);
    const rig = await writeRig(race, skeleton, scale);
    out.write(`${folder}/${race.word}.glb`, rig);
    await writeGear(out, folder, race, skeleton, scale);
  },
});

/** Both weapon nodes are turned half round, as the game's own tools expect. */
const bones = (race: Race, skeleton: readonly Joint[], scale: number): GlbNode[] => {
  // The turning has to come first: the second gun's node is a copy and takes the turn along. Under
  // its new name, mountHand_L, turnHands would no longer find it.
  const nodes = turnHands(jointNodes(skeleton, scale));
  return race.code === "rab" ? nodes.map(withSecondGun) : nodes;
};

/** Rabbits draw a second gun for one of their skills, which looks for a node of its own in the left hand. */
const withSecondGun = (node: GlbNode): GlbNode => {
  // Goes through the children first, so the hand is found at any depth. The copy is added beside
  // the original, which stays in place.
  const children = (node.children ?? []).map(withSecondGun);
  const hand = children.find(({ name }) => name === "mount_Hand_L");
  return { ...node, children: hand ? [...children, { ...hand, name: "mountHand_L" }] : children };
};

/**
 * Walks the whole tree and replaces any turn that a matching node had before. Nodes without a name
 * are passed over.
 */
const turnHands = (nodes: readonly GlbNode[]): GlbNode[] =>
  nodes.map((node) => ({
    ...node,
    ...(node.name?.startsWith("mount_Hand") && { turn: [180, 0, 0] as const }),
    children: turnHands(node.children ?? []),
  }));

function writeRig(race: Race, skeleton: readonly Joint[], scale: number): Promise<Uint8Array> {
  const camera = new Camera(skeleton, scale);
  const clips: GlbClip[] = Object.entries(raceClips(race.code, race.temper)).map(([name, movement]) =>
    camera.film(name, movement),
  );
  // The rig carries only emptyTriangle, since the bodies lie in the suit files. Here rigScale is
  // applied, and make has divided it out beforehand: height 1.8, rigScale 1.2 and a figure top of
  // 1 give a scale of 1.5, and 1.5 * 1.2 is 1.8 again.
  const skinned: GlbNode = {
    name: `${race.word}_tri`,
    scale: race.rigScale ?? 1,
    mesh: emptyTriangle,
    binding: emptyBinding,
    skin: { joints: skeleton.map(({ name }) => name) },
    children: bones(race, skeleton, scale),
  };
  return writeGlb({ nodes: [{ name: race.word, children: [skinned] }], clips });
}

async function writeGear(
  out: Output,
  folder: string,
  race: Race,
  skeleton: readonly Joint[],
  scale: number,
): Promise<void> {
  for (const part of weaponsOf(race.code, scale).flat()) {
    const children: GlbNode[] = [{ name: "blade", mesh: part.mesh }, ...(part.mark ? [part.mark] : [])];
    out.write(
      `${folder}/weapons/${part.file}.glb`,
      await writeGlb({ nodes: [{ name: part.file, children }] }),
    );
  }
  const skull = measureSkull(race, skeleton, scale);
  // A race without a list gets no hats of its own, but crown and party below are written for every
  // race.
  for (const name of hatsOf[race.code] ?? [])
    out.write(
      `${folder}/accessories/${name}.glb`,
      await writeGlb({
        nodes: [{ name, children: [{ name: "piece", mesh: hat(name, skull) }] }],
      }),
    );
  out.write(
    `${folder}/accessories/crown.glb`,
    await writeGlb({ nodes: [{ name: "crown", children: [{ name: "piece", mesh: hat("crown", skull) }] }] }),
  );
  out.write(
    `${folder}/accessories/party.glb`,
    await writeGlb({
      nodes: [{ name: "party", children: [{ name: "piece", mesh: hat("party", skull, true) }] }],
    }),
  );
}

/** Where a hat rests: horns and combs stick out of it. */
function measureSkull(race: Race, skeleton: readonly Joint[], scale: number): Skull {
  const joint = skeleton.find(({ name }) => name === "Head")?.at ?? [0, 0.6, 0];
  // Without this a hat would rest on the tip of a horn and not on the head.
  const head = race.lumps.filter(
    ({ bone, paint }) => bone === "Head" && !["crest", "horn", "spout"].includes(paint),
  );
  let top = race.crown ?? 1.4;
  // Steps down the middle line from above until the head's surface is met. The start must lie
  // above the head; if nothing is met, the search ends at the height of the joint.
  while (top > joint[1] && clayDistance(head, 0, top, 0) > 0) top -= 0.004;
  // However narrow a head is, what lies on it has to be seen.
  let wide = 0.12;
  // Feels outward from 0.12, at 0.1 below the top, until it leaves the head or reaches 0.3. With
  // the margin and the cap further down, a half width above 0.18 always comes out as 0.21.
  while (wide < 0.3 && clayDistance(head, wide, top - 0.1, 0) < 0) wide += 0.004;
  // All values are relative to the head joint and in the rig's scale. The top is lowered by 0.018,
  // so that a hat sinks in a little, and ahead leads from the joint back to depth 0, where the
  // head was measured.
  return {
    top: (top - 0.018 - joint[1]) * scale,
    ahead: -joint[2] * scale,
    wide: Math.min(0.21, wide + 0.03) * scale,
  };
}
