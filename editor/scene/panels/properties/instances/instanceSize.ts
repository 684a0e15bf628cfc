/*
 * Reads and writes the size of a placed instance, where custom lengths override the default size
 * that the caller passes in. Setting and resetting a dimension both work out the effective size
 * first, then store all three lengths through one function. They share a weak map that holds the
 * last proportions while every length is zero.
 */
import type { InitialInstance } from '@core/library';

export type Size = [width: number, height: number, depth: number];
export type Dimension = 0 | 1 | 2;

/** The size before it became zero, which keeps the proportions while the user types a number that starts with 0. */
const instanceSizeMemory = new WeakMap<InitialInstance, Size>();

const isZero = (size: Size) => size.every((length) => length === 0);

export const getInstanceSize = (instance: InitialInstance, [width, height, depth]: Size): Size => [
  instance.hasCustomSize() ? instance.getCustomWidth() : width,
  instance.hasCustomSize() ? instance.getCustomHeight() : height,
  instance.hasCustomDepth() ? instance.getCustomDepth() : depth,
];

/**
 * Null only clears the two flags; the custom lengths already stored stay as they are.
 */
function setCustomSize(instance: InitialInstance, size: Size | null): void {
  if (size) {
    instance.setCustomWidth(size[0]);
    instance.setCustomHeight(size[1]);
    instance.setCustomDepth(size[2]);
  }
  instance.setHasCustomSize(!!size);
  instance.setHasCustomDepth(!!size);
}

export function setInstanceSizeDimension(
  instance: InitialInstance,
  defaultSize: Size,
  dimension: Dimension,
  value: number,
): void {
  const current = getInstanceSize(instance, defaultSize);
  // With the ratio kept, typing 0.5 as the width of [100, 50, 0] passes through 0: the size
  // becomes [0, 0, 0], [100, 50, 0] is remembered, and the next key gives [0.5, 0.25, 0].
  const reference = isZero(current) ? (instanceSizeMemory.get(instance) ?? defaultSize) : current;
  const target = Math.max(value, 0);
  const old = reference[dimension];
  const size =
    instance.shouldKeepRatio() && old !== 0
      ? (reference.map((length) => Number(((target * length) / old).toPrecision(12))) as Size)
      : ([...current] as Size);
  size[dimension] = target;
  if (!isZero(size)) instanceSizeMemory.delete(instance);
  else if (!isZero(current)) instanceSizeMemory.set(instance, current);
  setCustomSize(instance, size);
}

export function resetInstanceSizeDimension(
  instance: InitialInstance,
  defaultSize: Size,
  dimension: Dimension,
): void {
  instanceSizeMemory.delete(instance);
  const size = getInstanceSize(instance, defaultSize);
  size[dimension] = defaultSize[dimension];
  // With a kept ratio, resetting one dimension drops the whole custom size, as a single default
  // length would break the proportions.
  const isDefault =
    instance.shouldKeepRatio() || size.every((length, index) => length === defaultSize[index]);
  setCustomSize(instance, isDefault ? null : size);
}
