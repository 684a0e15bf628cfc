import { newShapePainter } from '@core/tables/objectContents';
import type { InstanceData, ObjectData } from '@core/tables/savedFormat';
import { readColor, writeColor } from '../colors';
import type { InstanceContainer } from '../scene/InstanceContainer';
import { getChangedValues } from './custom/properties';
import { RuntimeObject } from './RuntimeObject';

interface ShapePainterData extends ObjectData {
  content?: Partial<typeof newShapePainter>;
}

/** What shapes are painted with. Colours are 0xRRGGBB, opacities go from 0 to 255. */
export interface Brush {
  fillColor: number;
  fillOpacity: number;
  outlineColor: number;
  outlineOpacity: number;
  outlineSize: number;
}

/** Angles are in degrees. */
export type Shape =
  | { kind: 'rectangle'; x1: number; y1: number; x2: number; y2: number }
  | { kind: 'ellipse'; x: number; y: number; radiusX: number; radiusY: number }
  | { kind: 'line'; x1: number; y1: number; x2: number; y2: number; thickness: number }
  | { kind: 'arc'; x: number; y: number; radius: number; start: number; end: number; isClosed: boolean }
  | { kind: 'path'; points: number[] };

function readBrush({ content }: ShapePainterData): Brush {
  const { fillColor, fillOpacity, outlineColor, outlineOpacity, outlineSize } = {
    ...newShapePainter,
    ...content,
  };
  return {
    fillColor: readColor(fillColor),
    fillOpacity,
    outlineColor: readColor(outlineColor),
    outlineOpacity,
    outlineSize,
  };
}

function readSettings({ content }: ShapePainterData) {
  const { clearBetweenFrames, absoluteCoordinates, antialiasing } = { ...newShapePainter, ...content };
  return {
    clearsBetweenFrames: clearBetweenFrames,
    areCoordinatesAbsolute: absoluteCoordinates,
    antialiasing,
  };
}

/** Shapes that events draw, each with the brush that was current then. */
export class ShapePainterRuntimeObject extends RuntimeObject {
  private brush: Brush;
  private clearsBetweenFrames = true;
  /** The shapes stay where they are painted, wherever the object is. */
  areCoordinatesAbsolute = false;
  antialiasing = 'none';
  shapes: { shape: Shape; brush: Brush }[] = [];
  private path: number[] = [];

  constructor(container: InstanceContainer, data: ShapePainterData, instance?: InstanceData) {
    super(container, data, instance);
    this.brush = readBrush(data);
    Object.assign(this, readSettings(data));
  }
  override updateFrom(data: ShapePainterData): void {
    Object.assign(this.brush, getChangedValues(readBrush(this.data), readBrush(data)));
    Object.assign(this, getChangedValues(readSettings(this.data), readSettings(data)));
    super.updateFrom(data);
  }

  protected override update(): void {
    if (this.clearsBetweenFrames) this.clearShapes();
  }
  clearShapes(): void {
    if (this.shapes.length === 0) return;
    this.shapes = [];
    this.markChanged();
  }
  private paint(shape: Shape): void {
    this.shapes.push({ shape, brush: { ...this.brush } });
    this.markChanged();
  }

  drawRectangle(x1: number, y1: number, x2: number, y2: number): void {
    this.paint({ kind: 'rectangle', x1, y1, x2, y2 });
  }
  drawCircle(x: number, y: number, radius: number): void {
    this.paint({ kind: 'ellipse', x, y, radiusX: radius, radiusY: radius });
  }
  drawEllipse(x: number, y: number, width: number, height: number): void {
    this.paint({ kind: 'ellipse', x, y, radiusX: width / 2, radiusY: height / 2 });
  }
  drawLine(x1: number, y1: number, x2: number, y2: number, thickness: number): void {
    this.paint({ kind: 'line', x1, y1, x2, y2, thickness });
  }
  drawArc(x: number, y: number, radius: number, start: number, end: number, isClosed: boolean): void {
    this.paint({ kind: 'arc', x, y, radius, start, end, isClosed });
  }
  beginPath(x: number, y: number): void {
    this.path = [x, y];
  }
  addPathLine(x: number, y: number): void {
    this.path.push(x, y);
  }
  endPath(): void {
    if (this.path.length > 2) this.paint({ kind: 'path', points: this.path });
    this.path = [];
  }

  getFillColor(): string {
    return writeColor(this.brush.fillColor);
  }
  setFillColor(color: string): void {
    this.brush.fillColor = readColor(color);
  }
  getFillOpacity(): number {
    return this.brush.fillOpacity;
  }
  setFillOpacity(opacity: number): void {
    this.brush.fillOpacity = opacity;
  }
  getOutlineColor(): string {
    return writeColor(this.brush.outlineColor);
  }
  setOutlineColor(color: string): void {
    this.brush.outlineColor = readColor(color);
  }
  getOutlineOpacity(): number {
    return this.brush.outlineOpacity;
  }
  setOutlineOpacity(opacity: number): void {
    this.brush.outlineOpacity = opacity;
  }
  getOutlineSize(): number {
    return this.brush.outlineSize;
  }
  setOutlineSize(size: number): void {
    this.brush.outlineSize = Math.max(0, size);
  }
}
