// Links shader programs before they are drawn with: a frame that has to link one stands still for it.
import { Group, type Object3D } from "three";
import { Scope } from "../../core/scope";
import type { RenderEngine } from "../engine/engine";
import { asLinearFog } from "./fog-shader";
import type { GraphicsSetup } from "./setup";

interface Drawing {
  readonly engine: Pick<RenderEngine, "renderer" | "scene" | "camera" | "render">;
  readonly graphics: Pick<GraphicsSetup, "target" | "lookOver">;
}

/** For what is in the scene or is about to be. Most browsers do it beside the page, which goes on drawing. */
export function linkPrograms({ engine, graphics }: Drawing, root: Object3D): Promise<unknown> {
  const { renderer, scene, camera } = engine;
  const { fog } = scene;
  scene.fog = asLinearFog(fog);
  // A program that draws into the effects' chain is another than one that draws onto the screen.
  renderer.setRenderTarget(graphics.target);
  try {
    return renderer.compileAsync(root, camera, scene);
  } finally {
    renderer.setRenderTarget(null);
    scene.fog = fog;
  }
}

/** Behind a loading screen: links all that the scene needs, and what the samples stand for. */
export async function linkScene(drawing: Drawing, samples: readonly Object3D[]): Promise<void> {
  const { renderer, scene } = drawing.engine;
  const shelf = new Group().add(...samples);
  drawing.graphics.lookOver();
  await Promise.all([linkPrograms(drawing, scene), linkPrograms(drawing, shelf)]);
  // Where programs can't be linked beside the page, the wait comes with the first question to each.
  for (const program of renderer.info.programs ?? []) program.getUniforms();

  // The programs of shadows and of the effects' chain are only linked by drawing.
  const changes = new Scope();
  if (renderer.shadowMap.enabled) {
    scene.add(shelf);
    changes.add(() => shelf.removeFromParent());
    scene.traverse((node) => {
      if (!node.castShadow || !node.frustumCulled) return;
      node.frustumCulled = false;
      changes.add(() => Object.assign(node, { frustumCulled: true }));
    });
  }
  try {
    drawing.engine.render();
  } finally {
    changes.dispose();
  }
}
