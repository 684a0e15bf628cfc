/** The values that a call gives to all its instances, whatever the brush. */
import type { InitialInstance } from '@core/library';
import { refuse } from '../../model/results';
import type { Vector } from '../boxes';
import { countAxes, type PutRequest, readVector } from './PutRequest';

/**
 * Pairs the writing of a value with its test and its wording. The test runs before the edit to
 * count the instances that will differ, while setOn is then applied to every instance of the
 * placement, whether it differs or not.
 */
export interface RequestedValue {
  isSetOn(instance: InitialInstance): boolean;
  setOn(instance: InitialInstance): void;
  /** For new instances. */
  detail: string;
  /** For existing ones, given as `2 instances of "Coin"`. */
  describeChange(instances: string): string;
}

/**
 * Null means that no size was asked for. A text that cannot be read or has a negative length is
 * refused, while 0 is accepted. The planning also uses this to know the box that instances will
 * have.
 */
export function readRequestedSize({ mode, args: { instances_size: text } }: PutRequest): Vector | null {
  if (!text) return null;
  const size = readVector(text, countAxes(mode));
  return size?.every((length) => length >= 0)
    ? size
    : refuse(
        `Invalid \`instances_size\` "${text}": pass ${mode === '2d' ? '"width,height", such as "64,32"' : '"width,height,depth", such as "64,64,32"'}. Nothing was changed.`,
      );
}

/**
 * "64,32" gives no depth, and a custom depth that the instance may have is then neither compared
 * nor changed.
 */
function sizeValue(size: Vector): RequestedValue {
  const [width = 0, height = 0, depth] = size;
  return {
    // The custom flag must be on as well: an instance that merely has the same size by default
    // still counts as one to resize.
    isSetOn: (instance) =>
      instance.hasCustomSize() &&
      instance.getCustomWidth() === width &&
      instance.getCustomHeight() === height &&
      (depth === undefined || (instance.hasCustomDepth() && instance.getCustomDepth() === depth)),
    setOn(instance) {
      instance.setHasCustomSize(true);
      instance.setCustomWidth(width);
      instance.setCustomHeight(height);
      // Depth has its own flag, which must stay as it is when two lengths were given.
      if (depth === undefined) return;
      instance.setHasCustomDepth(true);
      instance.setCustomDepth(depth);
    },
    detail: `size ${size.join('x')}`,
    describeChange: (instances) => `Resized ${instances} to ${size.join('x')}.`,
  };
}

/**
 * The form for a rotation given as a number: it turns around one axis and leaves the X and Y
 * rotations alone.
 */
const angleValue = (angle: number): RequestedValue => ({
  isSetOn: (instance) => instance.getAngle() === angle,
  setOn: (instance) => instance.setAngle(angle),
  detail: `rotation ${angle}°`,
  describeChange: (instances) => `Rotated ${instances} to ${angle}°.`,
});

/**
 * The form for a rotation given as text. It sets three axes, with the plain angle of the instance
 * serving as Z, so "0,0,90" also resets the X and Y rotations to 0.
 */
function rotationValue(text: string): RequestedValue {
  const [x = 0, y = 0, z = 0] =
    readVector(text, 3) ??
    refuse(
      `Invalid \`instances_rotation\` "${text}": pass "X,Y,Z" in degrees, such as "0,0,90". Nothing was changed.`,
    );
  const angles = `(${x}°, ${y}°, ${z}°)`;
  return {
    // One differing axis is enough for the instance to count as rotated.
    isSetOn: (instance) =>
      instance.getRotationX() === x && instance.getRotationY() === y && instance.getAngle() === z,
    setOn(instance) {
      instance.setRotationX(x);
      instance.setRotationY(y);
      instance.setAngle(z);
    },
    detail: `rotation ${angles}`,
    describeChange: (instances) => `Rotated ${instances} to ${angles}.`,
  };
}

const opacityValue = (opacity: number): RequestedValue => ({
  isSetOn: (instance) => instance.getOpacity() === opacity,
  setOn: (instance) => instance.setOpacity(opacity),
  detail: `opacity ${opacity}/255`,
  describeChange: (instances) => `Changed opacity of ${instances} to ${opacity}/255.`,
});

/**
 * False is a request too: it makes hidden instances visible at start.
 */
const hiddenValue = (isHidden: boolean): RequestedValue => ({
  isSetOn: (instance) => instance.isHidden() === isHidden,
  setOn: (instance) => instance.setHidden(isHidden),
  detail: isHidden ? 'hidden at start' : 'visible at start',
  describeChange: (instances) =>
    isHidden
      ? `Marked ${instances} as hidden at start (they can be displayed with the "Show" action).`
      : `Marked ${instances} as visible at start.`,
});

const zOrderValue = (zOrder: number): RequestedValue => ({
  isSetOn: (instance) => instance.getZOrder() === zOrder,
  setOn: (instance) => instance.setZOrder(zOrder),
  detail: `z-order ${zOrder}`,
  describeChange: (instances) => `Changed Z-order of ${instances} to ${zOrder}.`,
});

/**
 * Called while planning, so an invalid size or rotation is refused before anything is edited. The
 * order of the list is the order in which values are applied and described.
 */
export function readRequestedValues(request: PutRequest): RequestedValue[] {
  const {
    instances_rotation: rotation,
    instances_opacity: opacity,
    instances_hidden: isHidden,
    instances_z_order: zOrder,
  } = request.args;
  const size = readRequestedSize(request);
  // Opacity, visibility and z-order are compared with undefined because 0 and false are real
  // requests: an opacity of 0 must not be dropped. For the same reason the filter removes exactly
  // false, the mark of a value that was not given.
  return [
    size !== null && sizeValue(size),
    typeof rotation === 'number' && angleValue(rotation),
    typeof rotation === 'string' && rotation !== '' && rotationValue(rotation),
    opacity !== undefined && opacityValue(opacity),
    isHidden !== undefined && hiddenValue(isHidden),
    zOrder !== undefined && zOrderValue(zOrder),
  ].filter((value) => value !== false);
}
