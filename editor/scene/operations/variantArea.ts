import type { EventsBasedObjectVariant } from '@core/library';
import type { Rectangle } from '@editor/geometry/Rectangle';
import { edit } from '@editor/project/edits/edit';
import type { SceneTarget } from '../model/SceneTarget';

export type Axis = 'X' | 'Y' | 'Z';
export const axes: readonly Axis[] = ['X', 'Y', 'Z'];

export interface Bounds {
  min: number;
  max: number;
}

interface ObjectFlags {
  isRenderedIn3D: boolean;
  isInnerAreaFollowingParentSize: boolean;
}

/** The area of a variant, with the two flags of its custom object that go with it. */
export type VariantArea = Record<Axis, Bounds> & ObjectFlags;
export type VariantAreaChanges = Partial<Record<Axis, Partial<Bounds>> & ObjectFlags>;

function getVariant({ eventsFunctionsExtension, eventsBasedObject, eventsBasedObjectVariant }: SceneTarget) {
  if (!eventsFunctionsExtension || !eventsBasedObject || !eventsBasedObjectVariant)
    throw new Error('Only a variant of a custom object has an area.');
  return {
    extension: eventsFunctionsExtension,
    object: eventsBasedObject,
    variant: eventsBasedObjectVariant,
  };
}

/** Returns the area as it is with the changes. */
export function readVariantArea(
  target: SceneTarget,
  { X, Y, Z, ...flags }: VariantAreaChanges = {},
): VariantArea {
  const { object, variant } = getVariant(target);
  const read = (axis: Axis) => ({ min: variant[`getAreaMin${axis}`](), max: variant[`getAreaMax${axis}`]() });
  return {
    X: { ...read('X'), ...X },
    Y: { ...read('Y'), ...Y },
    Z: { ...read('Z'), ...Z },
    isRenderedIn3D: object.isRenderedIn3D(),
    isInnerAreaFollowingParentSize: object.isInnerAreaFollowingParentSize(),
    ...flags,
  };
}

/** An axis along which the content has no extent keeps its bounds. */
export function fitAreaToContent(content: Rectangle | null): VariantAreaChanges {
  if (!content) return {};
  const { left, right, top, bottom, zMin, zMax } = content;
  return {
    ...(left < right && { X: { min: left, max: right } }),
    ...(top < bottom && { Y: { min: top, max: bottom } }),
    ...(zMin < zMax && { Z: { min: zMin, max: zMax } }),
  };
}

type BoundName = `Area${'Min' | 'Max'}${Axis}`;

/** The bound that was last taken along by the opposite one, and where it was before. */
const displacedBounds = new WeakMap<EventsBasedObjectVariant, { name: BoundName; value: number }>();

/**
 * A bound that crosses the opposite one takes it along, until it no longer does: while "300" is typed, it is 3 for a
 * moment.
 */
export function setBound(
  variant: EventsBasedObjectVariant,
  axis: Axis,
  side: 'Min' | 'Max',
  value: number,
): void {
  const opposite: BoundName = `Area${side === 'Min' ? 'Max' : 'Min'}${axis}`;
  const current = variant[`get${opposite}`]();
  const displaced = displacedBounds.get(variant);
  const isTakenAlong = displaced?.name === opposite && current === variant[`getArea${side}${axis}`]();
  const wanted = isTakenAlong ? displaced.value : current;
  const allowed = side === 'Min' ? Math.max(value, wanted) : Math.min(value, wanted);
  if (allowed === wanted) displacedBounds.delete(variant);
  else displacedBounds.set(variant, { name: opposite, value: wanted });
  variant[`setArea${side}${axis}`](value);
  variant[`set${opposite}`](allowed);
}

/** Bounds that are equal or crossed are left out. */
export function writeVariantArea(target: SceneTarget, area: VariantArea): void {
  const { extension, object, variant } = getVariant(target);
  edit({ kind: 'properties', place: target }, () => {
    for (const axis of axes.filter((each) => area[each].min < area[each].max)) {
      variant[`setAreaMin${axis}`](area[axis].min);
      variant[`setAreaMax${axis}`](area[axis].max);
    }
  });
  const haveFlagsChanged =
    area.isRenderedIn3D !== object.isRenderedIn3D() ||
    area.isInnerAreaFollowingParentSize !== object.isInnerAreaFollowingParentSize();
  if (!haveFlagsChanged) return;
  edit(
    { kind: 'extensions', place: target, extensionNames: [extension.getName()], needsCodeRegeneration: true },
    () => {
      object.markAsRenderedIn3D(area.isRenderedIn3D);
      object.markAsInnerAreaFollowingParentSize(area.isInnerAreaFollowingParentSize);
    },
  );
}
