/** Makes the area of a custom object, which is its default size, just hold its child instances. */
import type { EventsBasedObjectVariant, InitialInstance } from '@core/library';
import type { ExtensionScope } from '@editor/extensions/edits/ExtensionScope';
import { edit } from '@editor/project/edits/edit';
import { untilAborted } from '@foundation/async/untilAborted';
import { roundToDecimals } from '@foundation/numbers';
import { add, type Box, formatBox, round, type Vector } from '../instances/boxes';
import { getObjectSizeInfo, isObjectSizeMeasurable, type ObjectSizeInfo } from '../instances/objectSizes';
import { editAsTool } from '../model/editorChanges';
import { quoteNames } from '../model/results';

/**
 * A box 100 wide ends up from 0 to 100 in the first mode and from -50 to 50 in the second.
 */
export const fittingModes = ['min_at_origin', 'centered_on_origin'] as const;
type FittingMode = (typeof fittingModes)[number];

/** By the name of the child: "unknown" for a 3D model that can't be read. */
type Sizes = ReadonlyMap<string, ObjectSizeInfo | null | 'unknown'>;

/**
 * The position in this list is the index into each vector, and the letter completes accessor names
 * such as `getAreaMinX`.
 */
const axes = ['X', 'Y', 'Z'] as const;
/**
 * Shortens the report only; the fit itself uses every measured child.
 */
const maxListedChildren = 10;

/** Returns the sentences for the AI. */
export async function fitCustomObjectArea(
  scope: ExtensionScope,
  mode: FittingMode,
  signal: AbortSignal | undefined,
): Promise<string[]> {
  // The scope must be that of a custom object.
  const customObject = scope.eventsBasedObject!;
  const sentences: string[] = [];
  for (const variant of [customObject.defaultVariant, ...customObject.variants.variants]) {
    if (!variant.isAlive) continue;
    // Measures each child object once, however many instances it has, and all of them at the same
    // time.
    const measuring = variant.objects.objects.map(async (child) => {
      const isMeasurable = await isObjectSizeMeasurable(child, scope.project);
      return [child.name, isMeasurable ? await getObjectSizeInfo(child, scope.project) : 'unknown'] as const;
    });
    const sizes = await untilAborted(Promise.all(measuring), signal);
    // Checked again because the variant may have been deleted during the wait. `fitVariant`
    // doesn't wait for anything, so the variant can't vanish halfway through it.
    if (variant.isAlive) sentences.push(...fitVariant(scope, variant, new Map(sizes), mode));
  }
  return sentences.length > 0
    ? sentences
    : [
        'No area was fitted: no variant of this custom object has a child instance placed yet (place them with `put_3d_instances`/`put_2d_instances` on a `custom_object_variant` scope).',
      ];
}

/**
 * Without points the result is infinite, which `fitVariant` tests for before it uses a box.
 */
const enclose = (points: readonly Vector[]): Box => ({
  min: axes.map((_, axis) => points.reduce((min, point) => Math.min(min, point[axis]!), Infinity)),
  max: axes.map((_, axis) => points.reduce((max, point) => Math.max(max, point[axis]!), -Infinity)),
});

/** Around X, then Y, then Z. */
const rotate = (point: Vector, degrees: Vector): Vector =>
  degrees.reduce((turned, angle, axis) => {
    // The two axes that the turn changes: Y and Z around X, Z and X around Y, X and Y around Z.
    const [a, b] = [(axis + 1) % 3, (axis + 2) % 3];
    const [cos, sin] = [Math.cos((angle * Math.PI) / 180), Math.sin((angle * Math.PI) / 180)];
    // Both values are read from `turned`, which `with` leaves unchanged. At 90 degrees around Z,
    // the point 1;0;0 becomes 0;1;0.
    return turned.with(a, turned[a]! * cos - turned[b]! * sin).with(b, turned[a]! * sin + turned[b]! * cos);
  }, point);

/** As it is drawn: flipped and rotated. Null if its size is unknown. */
function getCorners(instance: InitialInstance, info: ObjectSizeInfo | null): Vector[] | null {
  const defaultSize = [info?.width, info?.height, info?.depth];
  const [width, height] = instance.hasCustomSize()
    ? [instance.getCustomWidth(), instance.getCustomHeight()]
    : defaultSize;
  // Width and height are required, from the instance or the object. A missing depth counts as 0,
  // so a flat child still has corners.
  if (width == null || height == null) return null;
  const size = [width, height, instance.hasCustomDepth() ? instance.getCustomDepth() : (info?.depth ?? 0)];
  // Offsets are given for the default size and grow with the instance: at a default width of 100
  // and a custom one of 200, an origin at 20 moves to 40. A default size of zero or none leaves
  // the offset as it is, which avoids a division by zero.
  const scale = (offset: number, axis: number) =>
    offset * (defaultSize[axis] ? size[axis]! / defaultSize[axis] : 1);
  const origin = axes.map((name, axis) => scale(info?.[`origin${name}`] ?? 0, axis));
  const center = axes.map((name, axis) => {
    const offset = info?.[`center${name}`];
    return offset == null ? size[axis]! / 2 : scale(offset, axis);
  });
  // The point the instance turns around, in the variant's coordinates. With X at 50, a scaled
  // origin of 40 and a center of 100, it is at 110.
  const pivot = add(add([instance.getX(), instance.getY(), instance.getZ()], origin, -1), center);
  const angles = [instance.getRotationX(), instance.getRotationY(), instance.getAngle()];
  // Each bit of the corner's number picks the near or far side on one axis: corner 5, binary 101,
  // is far on X, near on Y and far on Z.
  return Array.from({ length: 8 }, (_, corner) => {
    // Flipping mirrors the offset around the center, and must come before the rotation, since it
    // follows the instance's own axes.
    const fromCenter = axes.map(
      (name, axis) =>
        (((corner >> axis) & 1) * size[axis]! - center[axis]!) * (instance[`isFlipped${name}`]() ? -1 : 1),
    );
    return add(pivot, rotate(fromCenter, angles));
  });
}

const readArea = (variant: EventsBasedObjectVariant): Box => ({
  min: axes.map((name) => variant[`getAreaMin${name}`]()),
  max: axes.map((name) => variant[`getAreaMax${name}`]()),
});

function writeArea(variant: EventsBasedObjectVariant, { min, max }: Box): void {
  for (const [axis, name] of axes.entries()) {
    // A 2D area has no third value, so its Z bounds are written as 0.
    variant[`setAreaMin${name}`](min[axis] ?? 0);
    variant[`setAreaMax${name}`](max[axis] ?? 0);
  }
}

const getMiddle = ({ min, max }: Box): Vector => add(min, max).map((sum) => sum / 2);

/**
 * Either fits the whole variant or changes nothing, and returns the sentences that say which. An
 * empty list means that it has no child to fit.
 */
function fitVariant(
  scope: ExtensionScope,
  variant: EventsBasedObjectVariant,
  sizes: Sizes,
  mode: FittingMode,
): string[] {
  const label =
    variant === scope.eventsBasedObject?.defaultVariant
      ? 'the default variant'
      : `the variant "${variant.name}"`;
  const { instances } = variant.instances;
  const cornersByChild = new Map<string, Vector[]>();
  const unmeasurable = new Set<string>();
  for (const instance of instances.filter(({ objectName }) => sizes.has(objectName))) {
    const { objectName: name } = instance;
    const size = sizes.get(name) ?? null;
    // A measured object without a size of its own can still have corners, if the instance has a
    // custom size.
    const corners = size === 'unknown' ? null : getCorners(instance, size);
    if (!corners) unmeasurable.add(name);
    else if (cornersByChild.has(name)) cornersByChild.get(name)?.push(...corners);
    else cornersByChild.set(name, corners);
  }
  // One child of unknown size stops the fit, since a box around the others could leave it outside.
  if (unmeasurable.size > 0)
    return [
      `The area of ${label} was NOT fitted: the size of ${quoteNames([...unmeasurable])} is unknown (an object with no size of its own, or a 3D model that could not be read). Give their instances a size (\`instances_size\`), or set the area by hand with \`changed_settings\`.`,
    ];
  if (cornersByChild.size === 0) return [];
  const box = enclose([...cornersByChild.values()].flat());
  if (![...box.min, ...box.max].every(Number.isFinite))
    return [
      `The area of ${label} was NOT fitted: the box of its children could not be computed from their sizes.`,
    ];

  const dimensions = scope.eventsBasedObject?.isRenderedIn3D() ? 3 : 2;
  const isCentered = mode === 'centered_on_origin';
  // Drops Z for a 2D object and removes floating-point noise; otherwise a length of 100.00000001
  // would be rounded up to 101 below.
  const snap = (point: Vector) => point.slice(0, dimensions).map((value) => roundToDecimals(value, 6));
  const [min, max] = [snap(box.min), snap(box.max)];
  // Whole units, rounded up so that the children still fit, and at least 1 for a flat box. When
  // centered this is the half: a length of 101 gives 51, so the area runs from -51 to 51.
  const areaMax = snap(add(max, min, -1)).map((length) =>
    Math.max(1, Math.ceil(isCentered ? length / 2 : length)),
  );
  const area = { min: areaMax.map((half) => (isCentered ? -half : 0)), max: areaMax };
  // Brings the chosen point of the box to the origin. For children from 20 to 120, that is a move
  // of -70 when centered and -20 otherwise.
  const shift = (isCentered ? getMiddle({ min, max }) : min).map((value) => -value);
  const place = { ...scope, eventsBasedObjectVariant: variant };
  // Holds whichever area is not in effect: the old one after the fit, the fitted one after an
  // undo. It must be read before the edit below.
  let otherArea = readArea(variant);
  const isSame = (['min', 'max'] as const).every((end) =>
    area[end].every((value, axis) => value === otherArea[end][axis]),
  );
  // Exchanges the two areas, so the same function serves for undo and for redo.
  const swapAreas = () => {
    const current = readArea(variant);
    edit({ kind: 'properties', place }, () => writeArea(variant, otherArea));
    otherArea = current;
  };
  editAsTool(
    { kind: 'instances', place, instances: variant.instances },
    () => {
      // Every instance moves by the same amount, which keeps the layout between them. In 2D the
      // shift has no Z, and Z stays as it is.
      for (const [axis, name] of axes.entries())
        for (const instance of instances)
          instance[`set${name}`](instance[`get${name}`]() + (shift[axis] ?? 0));
      editAsTool({ kind: 'properties', place }, () => writeArea(variant, area));
    },
    // The history of the instances doesn't hold the area.
    { companions: isSame ? [] : [{ undo: swapAreas, redo: swapAreas }] },
  );

  const format = (point: Vector) => point.map(round).join(';');
  const zero = format(shift.map(() => 0));
  const children = [...cornersByChild].slice(0, maxListedChildren).map(([name, corners]) => {
    const bounds = enclose(corners);
    // The corners were taken before the move, so the shift is added to report where the children
    // are now.
    const moved = { min: add(shift, bounds.min), max: add(shift, bounds.max) };
    // Each instance contributed eight corners, so 24 corners mean three instances.
    const count = corners.length / 8;
    return `"${name}"${count > 1 ? ` (${count} instances)` : ''} ${formatBox(moved)}, middle ${format(getMiddle(moved))}`;
  });
  const more = cornersByChild.size - children.length;
  const center = isCentered
    ? `now its own position (${zero})`
    : `at ${format(getMiddle(area))} from its own position (\`centered_on_origin\` puts the two together)`;
  return [
    `Fitted the area of ${label} to its children: ${format(area.min)} to ${format(area.max)} (children moved so (${zero}) is their ${isCentered ? 'center' : 'minimum corner'}).`,
    `Its center of rotation, the center of that area unless its events set another one, is ${center}.`,
    `Children: ${children.join('; ')}${more > 0 ? ` and ${more} more` : ''}.`,
  ];
}
