/*
 * Draws a light as a textured mesh, added onto what lies below it, that covers just the area the
 * obstacles leave lit. Texture and tint are set in updateView, while the outline is worked out on
 * render: findLightObstacles gives polygons relative to the light, getLitArea turns them into
 * corners, and these become the positions, UVs and indices of the mesh. The last inputs are kept,
 * so the geometry is rebuilt only when one of them changes.
 */
import { drawPixels, makePixelSource } from '@runtime/drawing/pixels';
import { readColor, toRadians } from '@runtime/engine';
import { PixiObjectRenderer, registerObjectRenderer, type Surroundings } from '@runtime/pixi';
import { Container, Graphics, Mesh, MeshGeometry, Sprite, Texture } from 'pixi.js';
import { getLitArea } from './internal/litArea';
import { findLightObstacles } from './lightobstacleruntimebehavior';
import type { LightRuntimeObject } from './lightruntimeobject';

/**
 * Made by the first light whose view is updated and then shared, so destroying one light must
 * leave it alone.
 */
let falloff: Texture | undefined;

/** White in the middle, fading out toward the edge. */
function makeFalloffTexture(): Texture {
  const radius = 256;
  const pixels = drawPixels(radius * 2, radius * 2, (context) => {
    const gradient = context.createRadialGradient(radius, radius, 0, radius, radius, radius);
    // Halfway out, at step 8, the alpha is (1 - 0.5 ** 1.5) ** 2, about 0.42. At step 16 it is 0,
    // so the light has no visible rim.
    for (let step = 0; step <= 16; step++)
      gradient.addColorStop(step / 16, `rgba(255,255,255,${(1 - (step / 16) ** 1.5) ** 2})`);
    context.fillStyle = gradient;
    context.fillRect(0, 0, radius * 2, radius * 2);
  });
  return new Texture({ source: makePixelSource(pixels) });
}

/** Draws a light as a fan of triangles that ends at the obstacles. */
class LightRenderer extends PixiObjectRenderer<LightRuntimeObject, Container> {
  private readonly geometry = new MeshGeometry({});
  private readonly mesh = this.view.addChild(new Mesh({ geometry: this.geometry, blendMode: 'add' }));
  private debugLines: Graphics | null = null;
  /** What the fan was made from. */
  private shape: number[] = [];

  constructor(object: LightRuntimeObject, surroundings: Surroundings) {
    super(object, surroundings, new Container());
    // Batches are sized once, and the fan changes its number of corners.
    this.geometry.batchMode = 'no-batch';
    // Obstacles move without telling the light.
    this.view.onRender = () => this.updateShape();
    const { game, images } = surroundings.gameRenderer;
    if (game.options.isInGameEdition && game.resources.find('InGameEditor-LightIcon'))
      this.view.addChild(
        new Sprite({ texture: images.get('InGameEditor-LightIcon'), anchor: 0.5, width: 32, height: 32 }),
      );
  }

  protected updateView(): void {
    const { texture, color } = this.object.content;
    falloff ??= makeFalloffTexture();
    this.mesh.texture = texture ? this.surroundings.gameRenderer.images.get(texture) : falloff;
    this.mesh.tint = readColor(color);
  }

  private updateShape(): void {
    const { object, geometry } = this;
    if (!this.view.visible) return;
    const radius = object.getRadius();
    const obstacles = findLightObstacles(object, radius);
    // What the geometry and the debug lines depend on goes into one flat list; an input left out
    // of it would not cause a redraw.
    const shape = [radius, object.angle, Number(object.content.debugMode), ...obstacles.flat()];
    if (shape.length === this.shape.length && shape.every((value, i) => value === this.shape[i])) return;
    this.shape = shape;

    const outline = getLitArea(radius, obstacles);
    const count = outline.length / 2;
    // The light itself is the last vertex, at index count, and the triangles all share it.
    const positions = new Float32Array([...outline, 0, 0]);
    // The texture turns with the object, as the beam of a flashlight does.
    const [cos, sin] = [Math.cos(toRadians(object.angle)), Math.sin(toRadians(object.angle))];
    // Turns each corner back by the object's angle, then maps -radius..radius to 0..1. With a
    // radius of 100, the corner (100, -100) gets (1, 0) at 0 degrees and (0, 0) at 90.
    geometry.uvs = positions.map(
      (at, i) => 0.5 + (at * cos + (i % 2 ? -positions[i - 1]! : positions[i + 1]!) * sin) / radius / 2,
    );
    geometry.positions = positions;
    // Two neighboring corners and the center make a triangle, and the modulo closes the fan: 4
    // corners give 0 1 4, 1 2 4, 2 3 4 and 3 0 4.
    geometry.indices = Uint32Array.from({ length: count * 3 }, (_, i) =>
      i % 3 === 2 ? count : (Math.floor(i / 3) + (i % 3)) % count,
    );
    this.drawDebugLines(outline);
  }

  private drawDebugLines(outline: number[]): void {
    // Clearing comes before the check, so that old lines vanish when debug mode is turned off.
    this.debugLines?.clear();
    if (!this.object.content.debugMode) return;
    this.debugLines ??= this.view.addChild(new Graphics());
    this.debugLines.poly(outline);
    for (let i = 0; i < outline.length; i += 2)
      this.debugLines.moveTo(0, 0).lineTo(outline[i]!, outline[i + 1]!);
    this.debugLines.stroke({ color: 0xff0000, pixelLine: true });
  }

  override destroy(): void {
    super.destroy();
    this.geometry.destroy(true);
  }
}

registerObjectRenderer<LightRuntimeObject>('Lighting::LightObject', (...made) => new LightRenderer(...made));
