/*
 * Draws a light in the scene editor as an icon of fixed size inside a circle that shows its
 * radius. On each update the view follows the instance, but the circle is only drawn again when
 * the radius or the color changes.
 */
import { Container, Graphics, Sprite } from 'pixi.js';
import { makeContentRenderer } from '../../editor/makeContentRenderer';
import type { ObjectsRenderingService } from '../../JsExtension';
import { initialContent } from '../internal/content';

export const icon = 'CppPlatform/Extensions/lightIcon32.png';
/**
 * Also taken off the radius, so that the stroke stays inside the light: for a radius of 50, the
 * circle is drawn at 48 and its outer edge is at 49.
 */
const lineWidth = 2;
/** In pixels. The points of a far larger circle would fill the memory. */
const largestRadius = 1_000_000;

export function makeRenderer(service: ObjectsRenderingService) {
  /** An icon inside a circle as large as the light. */
  return class RenderedLightObjectInstance extends makeContentRenderer(service, icon, initialContent) {
    /**
     * Fields are set in order, and the next two add their children to this one.
     */
    private readonly view = this.setCanvasObject(new Container());
    private readonly icon = this.view.addChild(new Sprite({ anchor: 0.5 }));
    private readonly circle = this.view.addChild(new Graphics());
    /**
     * update never computes a 0, so its first call always draws the circle.
     */
    private radius = 0;
    private color = 0;

    override update(): void {
      this.view.position.set(this._instance.getX(), this._instance.getY());
      this.icon.texture = this._canvasResourcesLoader.getIconTexture(icon);
      this.icon.setSize(32);
      const content = this.getContent();
      // Zero, negative and NaN radii become 1.
      const radius = content.radius > 0 ? content.radius : 1;
      const color = service.rgbOrHexToHexNumber(content.color);
      if (radius === this.radius && color === this.color) return;
      this.radius = radius;
      this.color = color;
      this.circle
        .clear()
        .circle(0, 0, Math.min(Math.max(1, radius - lineWidth), largestRadius))
        .stroke({ width: lineWidth, color, alpha: 0.8 });
    }

    override getDefaultWidth(): number {
      return this.radius * 2;
    }
    override getDefaultHeight(): number {
      return this.radius * 2;
    }
    override getOriginX(): number {
      // The position of a light is its center, so the origin is half the size.
      return this.getWidth() / 2;
    }
    override getOriginY(): number {
      return this.getHeight() / 2;
    }
  };
}
