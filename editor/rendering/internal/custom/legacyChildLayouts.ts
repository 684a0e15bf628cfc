/** Older custom objects have no instances: properties with telling names place one child for each child object. */
import type { CustomObjectConfiguration, EventsBasedObject } from '@core/library';

export interface AxisLayout {
  minSideAbsoluteMargin?: number;
  maxSideAbsoluteMargin?: number;
  /** The point of the child, from 0 to 1, that is put on the target. Without it, the child fills its margins. */
  anchorOrigin?: number;
  anchorTarget?: number;
  /** Empty for the reference child. */
  anchorTargetObject?: string;
  anchorDelta?: number;
  isScaledProportionally?: boolean;
}

export interface ChildLayout {
  isShown: boolean;
  horizontalLayout: AxisLayout;
  verticalLayout: AxisLayout;
}

export const makeChildLayout = (): ChildLayout => ({
  isShown: true,
  horizontalLayout: {},
  verticalLayout: {},
});

/** A property is of the first kind that its name contains. */
const legacyLayoutPropertyKinds = [
  'Show',
  'LeftPadding',
  'TopPadding',
  'RightPadding',
  'BottomPadding',
  'HorizontalAnchorOrigin',
  'HorizontalAnchorTarget',
  'VerticalAnchorOrigin',
  'VerticalAnchorTarget',
  'AnchorOrigin',
  'AnchorTarget',
  'AnchorDeltaX',
  'AnchorDeltaY',
  'IsScaledProportionallyOnX',
  'IsScaledProportionallyOnY',
  'IsScaledProportionallyOnZ',
  'IsScaledProportionally',
] as const;

/** Points are written like "top-left" or "top-left-Zmin": where each axis has its word, and the words for 0 and 1. */
const axes = {
  X: { position: 1, sides: ['left', 'center', 'right'] },
  Y: { position: 0, sides: ['top', 'center', 'bottom'] },
  Z: { position: 2, sides: ['zmin', 'center', 'zmax'] },
};
export type Axis = keyof typeof axes;

const getWord = (axis: Axis, text: string): string =>
  (text.includes('-') ? (text.split('-')[axes[axis].position] ?? '') : text).toLowerCase();

function getProportion(axis: Axis, text = ''): number | undefined {
  const index = axes[axis].sides.indexOf(getWord(axis, text));
  return index < 0 ? undefined : index / 2;
}

const getValues = (configuration: CustomObjectConfiguration): Map<string, string> =>
  new Map(Array.from(configuration.getProperties().items, ([name, property]) => [name, property.getValue()]));

const toNumber = (text = ''): number => Number.parseFloat(text) || 0;

/** The origin of the custom object as a proportion of its size, on the axes for which it says so. */
export function getParentOrigin(configuration: CustomObjectConfiguration): Record<Axis, number | undefined> {
  const values = getValues(configuration);
  const read = (axis: Axis) =>
    getProportion(axis, values.get('ParentOrigin')) ?? getProportion(axis, values.get(`ParentOrigin${axis}`));
  return { X: read('X'), Y: read('Y'), Z: read('Z') };
}

/** By the name of the child object. */
export function getLegacyChildLayouts(
  definition: EventsBasedObject,
  configuration: CustomObjectConfiguration,
): Map<string, ChildLayout> {
  const values = getValues(configuration);
  const descriptors = definition.getPropertyDescriptors();
  /** A text can also be the name of the property that has the point. */
  const resolve = (axis: Axis, text: string) =>
    getProportion(axis, text) ?? getProportion(axis, values.get(text));

  function readAnchor(axis: Axis, name: string): AxisLayout {
    const targetName = name.replace('AnchorOrigin', 'AnchorTarget');
    const targetValue = values.get(targetName) ?? '';
    const target = descriptors.has(targetName) ? descriptors.get(targetName) : null;
    const anchorTarget = target ? resolve(axis, targetValue) || toNumber(targetValue) : undefined;
    const value = values.get(name) ?? '';
    const word = getWord(axis, value);
    const opposite = anchorTarget === undefined ? undefined : 1 - anchorTarget;
    const origin = word === 'same' ? anchorTarget : word === 'opposite' ? opposite : resolve(axis, word);
    return {
      anchorOrigin: origin || toNumber(value),
      anchorTargetObject: target?.getExtraInfo().toJSArray()[0] ?? '',
      ...(target && { anchorTarget }),
    };
  }

  /** What a property says of the horizontal and the vertical layout. */
  function readProperty(
    kind: (typeof legacyLayoutPropertyKinds)[number],
    name: string,
  ): [AxisLayout?, AxisLayout?] {
    const number = toNumber(values.get(name));
    const scaling = { isScaledProportionally: values.get(name) === 'true' };
    switch (kind) {
      case 'LeftPadding':
        return [{ minSideAbsoluteMargin: number }];
      case 'RightPadding':
        return [{ maxSideAbsoluteMargin: number }];
      case 'TopPadding':
        return [{}, { minSideAbsoluteMargin: number }];
      case 'BottomPadding':
        return [{}, { maxSideAbsoluteMargin: number }];
      case 'AnchorDeltaX':
        return [{ anchorDelta: number }];
      case 'AnchorDeltaY':
        return [{}, { anchorDelta: number }];
      case 'IsScaledProportionallyOnX':
        return [scaling];
      case 'IsScaledProportionallyOnY':
        return [{}, scaling];
      case 'IsScaledProportionally':
        return [scaling, scaling];
      case 'HorizontalAnchorOrigin':
        return [readAnchor('X', name)];
      case 'VerticalAnchorOrigin':
        return [{}, readAnchor('Y', name)];
      case 'AnchorOrigin':
        return [readAnchor('X', name), readAnchor('Y', name)];
      default:
        return [];
    }
  }

  const layouts = new Map<string, ChildLayout>();
  for (let index = 0; index < descriptors.getCount(); index++) {
    const descriptor = descriptors.getAt(index);
    const name = descriptor.getName();
    const kind = legacyLayoutPropertyKinds.find((candidate) => name.includes(candidate));
    if (!kind) continue;
    const [horizontal, vertical] = readProperty(kind, name);
    for (const childName of descriptor.getExtraInfo().toJSArray()) {
      const layout = layouts.get(childName) ?? makeChildLayout();
      layouts.set(childName, layout);
      if (kind === 'Show' && values.get(name) !== 'true') layout.isShown = false;
      Object.assign(layout.horizontalLayout, horizontal);
      Object.assign(layout.verticalLayout, vertical);
    }
  }
  return layouts;
}
