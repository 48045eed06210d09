// The shader programs that a fight may want beyond those of a town, each as a mesh to link it by.
import { DoubleSide, Group, MeshBasicMaterial, MeshLambertMaterial, type Object3D } from "three";
import { splitGlass } from "../../world/fx/files";
import {
  anyPicture,
  bodyMaterial,
  bodySwatch,
  effectSwatch,
  litSwatch,
  modelSwatch,
  townSwatches,
} from "../../world/graphics/swatches";
import { petrifyMaterial } from "./petrify";

function flask(): Object3D {
  const mesh = modelSwatch(new MeshLambertMaterial({ map: anyPicture, vertexColors: true }));
  const both = new Group().add(mesh);
  splitGlass(mesh as Parameters<typeof splitGlass>[0]);
  return both;
}

export const fightSwatches = (): Object3D[] => [
  ...townSwatches(),
  // Statuses let bodies and their gear fade, or turn them to stone.
  bodySwatch(bodyMaterial({ map: anyPicture, transparent: true })),
  litSwatch({ vertexColors: true, transparent: true }),
  bodySwatch(petrifyMaterial(bodyMaterial({ map: anyPicture }), null)),
  // Summons that are effects.
  bodySwatch(bodyMaterial({ vertexColors: true })),
  bodySwatch(bodyMaterial({ vertexColors: true, transparent: true })),
  // Veils, scorch marks, thrown flasks, and the steam of a pipe.
  effectSwatch("Particle Add", "strip", false),
  effectSwatch("Particle Add", "model", false),
  effectSwatch("Particle MultiplyDouble", "strip", true),
  flask(),
  // Ghosts, and arms of light.
  modelSwatch(new MeshBasicMaterial({ vertexColors: true })),
  modelSwatch(new MeshBasicMaterial({ vertexColors: true, transparent: true, depthWrite: false })),
  bodySwatch(new MeshBasicMaterial({ vertexColors: true, transparent: true, depthWrite: false })),
  modelSwatch(new MeshBasicMaterial({ transparent: true, side: DoubleSide })),
  // The scenery of later stages, which have no loading screen.
  litSwatch({ vertexColors: true, side: DoubleSide }),
  litSwatch({ vertexColors: true, map: anyPicture }),
  effectSwatch("Particle AddSmooth", "model", true, false),
];
