// For the tests of monsters: model files from memory, and nothing drawn on the page. Import it before everything else.
import { vi } from "vitest";

const files = vi.hoisted(() => new Map<string, () => unknown>());
vi.mock("../../world/scene/gltf", () => ({
  loadGltf: async (url: string) => files.get(url.split("/").at(-1) ?? "")?.(),
}));
vi.mock("../../world/labels/tag-picture", () => ({ drawTag() {} }));
vi.mock("../../world/labels/overlay", () => ({ addOverlayLayer: () => () => {} }));
vi.mock("../view/damage-numbers", () => ({ showDamage() {} }));

export const modelFiles = files;
