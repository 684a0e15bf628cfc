/** The boxes of instances. Points and sizes have two numbers in 2D, three in 3D. */
import { roundToDecimals } from '@foundation/numbers';
import type { ObjectSizeInfo } from './objectSizes';

export type Vector = readonly number[];

export interface Box {
  min: Vector;
  max: Vector;
}

export const add = (point: Vector, offset: Vector, factor = 1): Vector =>
  point.map((value, axis) => value + factor * (offset[axis] ?? 0));

export const round = (value: number): number => roundToDecimals(value, 2) || 0;

export const formatPoint = (point: Vector): string => point.map(round).join(', ');

/** Null unless all of its numbers are known. */
export const asVector = (values: readonly (number | null | undefined)[]): Vector | null =>
  values.every(Number.isFinite) ? (values as Vector) : null;

/** What to add to the point at these fractions of an instance's box to get its position. Null if it can't be known. */
export function getOriginOffsetFromBoxPoint(
  fractions: Vector,
  size: Vector,
  info: ObjectSizeInfo | null,
): Vector | null {
  if (!info) return null;
  const origins = [info.originX, info.originY, info.originZ];
  const defaultSize = [info.width, info.height, info.depth];
  return asVector(
    size.map((length, axis) => {
      const origin = origins[axis];
      if (origin == null) return 0;
      const originFraction = origin && origin / (defaultSize[axis] ?? 0);
      return (originFraction - (fractions[axis] ?? 0)) * length;
    }),
  );
}

/** Ignores rotations. */
export function getBox(position: Vector, size: Vector, info: ObjectSizeInfo | null): Box | null {
  const offset = getOriginOffsetFromBoxPoint([], size, info);
  const min = offset && add(position, offset, -1);
  return min && { min, max: add(min, size) };
}

export const formatBox = ({ min, max }: Box): string =>
  min.map((value, axis) => `${'XYZ'[axis]} ${round(value)} to ${round(max[axis]!)}`).join(', ');
