import { AlphaFilter, Graphics } from 'pixi.js';
import { type Brush, type Shape, type ShapePainterRuntimeObject, toRadians } from '../../engine';
import type { Surroundings } from '../objectRenderers';
import { PixiObjectRenderer } from './PixiObjectRenderer';

/** In pixels. It takes more points the larger it is: an explosion that grows without end would stop the game. */
const limitRadius = (radius: number): number => Math.min(Math.abs(radius), 1e6);

const addShape = (graphics: Graphics, shape: Shape): Graphics => {
  switch (shape.kind) {
    case 'rectangle': {
      const { x1, y1, x2, y2 } = shape;
      return graphics.rect(Math.min(x1, x2), Math.min(y1, y2), Math.abs(x2 - x1), Math.abs(y2 - y1));
    }
    case 'ellipse':
      return graphics.ellipse(shape.x, shape.y, limitRadius(shape.radiusX), limitRadius(shape.radiusY));
    case 'arc': {
      const start = toRadians(shape.start);
      graphics.moveTo(shape.x + Math.cos(start) * shape.radius, shape.y + Math.sin(start) * shape.radius);
      graphics.arc(shape.x, shape.y, shape.radius, start, toRadians(shape.end));
      return shape.isClosed ? graphics.closePath() : graphics;
    }
    case 'path':
      return graphics.poly(shape.points, true);
    case 'line':
      return graphics.moveTo(shape.x1, shape.y1).lineTo(shape.x2, shape.y2);
  }
};

function paint(graphics: Graphics, shape: Shape, brush: Brush): void {
  addShape(graphics, shape);
  const fill = { color: brush.fillColor, alpha: brush.fillOpacity / 255 };
  // A line has no outline: it is painted as the long shape that it is.
  if (shape.kind === 'line') {
    graphics.stroke({ ...fill, width: shape.thickness });
    return;
  }
  if (shape.kind !== 'arc' || shape.isClosed) graphics.fill(fill);
  const { outlineSize, outlineColor, outlineOpacity } = brush;
  if (outlineSize > 0)
    graphics.stroke({ color: outlineColor, alpha: outlineOpacity / 255, width: outlineSize });
}

/** Antialiasing costs more: a higher resolution, or multisampling on the GPU. */
const qualities: Record<string, { resolution: number; antialias: 'on' | 'off' }> = {
  low: { resolution: 1, antialias: 'on' },
  medium: { resolution: 2, antialias: 'off' },
  high: { resolution: 2, antialias: 'on' },
};

export class ShapePainterRenderer extends PixiObjectRenderer<ShapePainterRuntimeObject, Graphics> {
  private paintedShapes: ShapePainterRuntimeObject['shapes'] = [];
  private paintedCount = 0;

  constructor(object: ShapePainterRuntimeObject, surroundings: Surroundings) {
    super(object, surroundings, new Graphics());
    const quality = qualities[object.antialiasing];
    if (quality) this.view.filters = [new AlphaFilter({ alpha: 1, ...quality })];
  }

  protected updateView(): void {
    const { object, view } = this;
    // A new list means that the painter was cleared; otherwise only the new shapes are added.
    if (object.shapes !== this.paintedShapes) {
      view.clear();
      this.paintedShapes = object.shapes;
      this.paintedCount = 0;
    }
    for (const { shape, brush } of object.shapes.slice(this.paintedCount)) paint(view, shape, brush);
    this.paintedCount = object.shapes.length;
    view.scale.set(object.isXFlipped ? -1 : 1, object.isYFlipped ? -1 : 1);
  }
  override place(): void {
    const { object, view } = this;
    if (object.areCoordinatesAbsolute) return;
    view.position.set(object.getX(), object.getY());
    view.rotation = toRadians(object.getAngle());
  }
}
