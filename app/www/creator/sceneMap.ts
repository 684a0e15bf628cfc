/** The geometry of the scene's map, and how it is drawn. */
import type { DesignDraft, SceneLayout } from '../../creatorPanel/games/Games';

export type MapItem = SceneLayout['items'][number];

export interface Point {
  x: number;
  y: number;
}

/** Where the layout's origin is on the canvas, and how large its unit. */
export interface MapTransform {
  left: number;
  top: number;
  scale: number;
}

/** In canvas pixels. */
export const mapSize = { width: 720, height: 286 };
const margin = 11;
const smallestDrawn = 4;
const smallestGrabbed = 6;
/** Wider items are backgrounds. */
const widestGrabbed = 320;

export function fitLayout({ items, width, height }: SceneLayout): MapTransform {
  const [start, end] = [
    { x: 0, y: 0 },
    { x: width, y: height },
  ];
  for (const { x, y, w, h } of items) {
    start.x = Math.min(start.x, x);
    start.y = Math.min(start.y, y);
    end.x = Math.max(end.x, x + w);
    end.y = Math.max(end.y, y + h);
  }
  const extent = { width: end.x - start.x, height: end.y - start.y };
  const scale = Math.min(
    (mapSize.width - 2 * margin) / extent.width,
    (mapSize.height - 2 * margin) / extent.height,
  );
  return {
    left: (mapSize.width - extent.width * scale) / 2 - start.x * scale,
    top: (mapSize.height - extent.height * scale) / 2 - start.y * scale,
    scale,
  };
}

/** The topmost item at a point of the layout that users can drag. */
export const findItem = (
  { items }: SceneLayout,
  { scale }: MapTransform,
  point: Point,
): MapItem | undefined =>
  items.findLast(
    ({ x, y, w, h }) =>
      w * scale < widestGrabbed &&
      point.x >= x &&
      point.x <= x + Math.max(w, smallestGrabbed / scale) &&
      point.y >= y &&
      point.y <= y + Math.max(h, smallestGrabbed / scale),
  );

function getColor(name: string, width: number): string {
  if (/Hero|Player|Car|Prize|Coin/.test(name)) return '#8cc084';
  if (/Hazard|Enemy|Cone|Barrel/.test(name)) return '#e07040';
  return width > 50 ? '#8f897e65' : '#ece8df';
}

export function drawLayout(
  context: CanvasRenderingContext2D,
  { items, world, sky }: SceneLayout,
  { left, top, scale }: MapTransform,
  dragged: MapItem | null,
): void {
  context.fillStyle = world ? 'rgb(25, 26, 29)' : `rgb(${(sky ?? [22, 25, 30]).join(', ')})`;
  context.fillRect(0, 0, mapSize.width, mapSize.height);
  for (const item of items) {
    const width = item.w * scale;
    context.fillStyle = item === dragged ? '#ffffff' : getColor(item.name, width);
    context.fillRect(
      left + item.x * scale,
      top + item.y * scale,
      Math.max(smallestDrawn, width),
      Math.max(smallestDrawn, item.h * scale),
    );
  }
}

const isPoint = (point: unknown): point is [number, number] =>
  Array.isArray(point) && point.length === 2 && point.every(Number.isFinite);

/** The layout of a game that a model is still designing. There is none of 3D games: those are made of templates. */
export function sketchDraft({ mode, sky, items, foes }: DesignDraft): SceneLayout | null {
  if (String(mode).endsWith('3d')) return null;
  const place = (name: string, points: unknown): MapItem[] =>
    (Array.isArray(points) ? points : [])
      .filter(isPoint)
      .slice(0, 12)
      .map(([x, y], index) => ({ name, x, y, w: 46, h: 46, index }));
  const [, red, green, blue] =
    /^#(..)(..)(..)$/.exec(/^#[\da-f]{6}$/i.test(String(sky)) ? String(sky) : '') ?? [];
  return {
    world: false,
    items: [
      { name: 'Hero', x: 612, y: 350, w: 56, h: 56, index: 0 },
      ...place('Prize', items),
      ...place('Hazard', foes),
    ],
    sky: red && green && blue ? [parseInt(red, 16), parseInt(green, 16), parseInt(blue, 16)] : null,
    width: 1280,
    height: 720,
  };
}
