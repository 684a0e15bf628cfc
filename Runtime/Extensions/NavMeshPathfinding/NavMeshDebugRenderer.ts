/*
 * Shows the navigation meshes of a scene as translucent triangles while the debug flag is on, with
 * one graphics object per scene that joins a layer just before drawing and leaves it right after.
 */
import { perScene, registerExtensionCallbacks } from '@runtime/engine';
import type { PixiContainerRenderer } from '@runtime/pixi';
import { Graphics } from 'pixi.js';
import { NavMeshObstaclesManager } from './NavMeshObstacleRuntimeBehavior';

const blue = 0x2a7fff;

const getDrawing = perScene(() => ({
  graphics: new Graphics({ zIndex: Number.MAX_SAFE_INTEGER }),
  drawn: [] as (readonly number[])[],
}));

registerExtensionCallbacks('NavMeshPathfinding debug view', {
  onBeforeDraw(scene) {
    const manager = NavMeshObstaclesManager.of(scene);
    if (!manager.isDebugDrawn) return;
    const drawing = getDrawing(scene);
    const { graphics } = drawing;
    const areas = [...manager.areas.values()];
    const [character] = areas[0]?.characters ?? [];
    (scene.renderer as PixiContainerRenderer)
      .getLayerContainer(character?.owner.layer ?? '')
      .addChild(graphics);
    // Arrays are compared by identity, so an unchanged mesh costs no redraw. A new area finds
    // undefined at its index and counts as a change.
    if (areas.every(({ world }, index) => world.getTriangles() === drawing.drawn[index])) return;

    drawing.drawn = areas.map(({ world }) => world.getTriangles());
    graphics.clear();
    for (const { world, scaleY } of areas) {
      const at = world.getTriangles();
      // Nine numbers make a triangle: x, y and z for each corner. z is left out, and with a scaleY
      // of 0.5 a mesh y of 200 is drawn at 100.
      for (let first = 0; first < at.length; first += 9)
        graphics
          .poly([first, first + 3, first + 6].flatMap((corner) => [at[corner]!, at[corner + 1]! * scaleY]))
          .fill({ color: blue, alpha: 0.35 })
          .stroke({ color: blue, pixelLine: true });
    }
  },
  onAfterDraw: (scene) => getDrawing(scene).graphics.removeFromParent(),
  onSceneUnloading: (scene) => getDrawing(scene).graphics.destroy(),
});
