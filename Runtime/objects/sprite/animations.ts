import type { AnimationData, FrameData } from '@core/tables/savedFormat';
import type { Polygon } from '../../collisions/polygons';

export interface Frame {
  readonly image: string;
  readonly originX: number;
  readonly originY: number;
  /** Without one the frame rotates around its middle. */
  readonly center: { x: number; y: number } | null;
  readonly points: ReadonlyMap<string, { x: number; y: number }>;
  /** Without one the whole image collides. */
  readonly collisionMask: readonly Polygon[] | null;
}

export interface Direction {
  readonly isLooping: boolean;
  readonly secondsPerFrame: number;
  readonly frames: readonly Frame[];
}

export interface Animation {
  readonly name: string;
  /** The angle of the object chooses the direction instead of rotating the image. */
  readonly hasDirections: boolean;
  readonly directions: readonly Direction[];
}

function readFrame(data: FrameData): Frame {
  const { originPoint, centerPoint } = data;
  const mask = data.customCollisionMask ?? [];
  const points = (data.points ?? []).map(({ name = '', x = 0, y = 0 }) => [name, { x, y }] as const);
  return {
    image: data.image,
    originX: originPoint?.x ?? 0,
    originY: originPoint?.y ?? 0,
    center:
      centerPoint && centerPoint.automatic === false
        ? { x: centerPoint.x ?? 0, y: centerPoint.y ?? 0 }
        : null,
    points: new Map(points),
    collisionMask:
      data.hasCustomCollisionMask && mask.length > 0
        ? mask.map((polygon) => polygon.flatMap(({ x, y }) => [x, y]))
        : null,
  };
}

const known = new WeakMap<readonly AnimationData[], readonly Animation[]>();

/** All instances of an object share what is read here. */
export function readAnimations(data: readonly AnimationData[]): readonly Animation[] {
  const read = known.get(data);
  if (read) return read;
  const animations = data.map(({ name = '', useMultipleDirections = false, directions = [] }) => ({
    name,
    hasDirections: useMultipleDirections,
    directions: directions.map(({ looping = false, timeBetweenFrames = 0.08, sprites = [] }) => ({
      isLooping: looping,
      secondsPerFrame: timeBetweenFrames,
      frames: sprites.map(readFrame),
    })),
  }));
  known.set(data, animations);
  return animations;
}
