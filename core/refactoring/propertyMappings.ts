import type { EventsBasedObject } from '../events/extensions/EventsBasedObject';
import { PropertyChoice } from '../properties/PropertyChoice';

/** Maps a property of the custom object to a property of a child. */
interface PropertyMapping {
  readonly child: string;
  readonly childProperty: string;
  readonly property: string;
}

/**
 * Maps the property mappings of a custom object through a function; returning nothing removes one. They are stored as
 * the choices of a dedicated property: `Label.Text=Caption`.
 */
export function rewriteMappings(
  { properties }: EventsBasedObject,
  rewrite: (mapping: PropertyMapping) => PropertyMapping | undefined,
): void {
  const choices = properties.properties.find(({ name }) => name === '_PropertyMapping')?.choices.items;
  const rewritten = choices?.flatMap((choice) => {
    const [, child, childProperty, property] = /^([^.=]*)\.([^.=]*)=([^=]*)$/.exec(choice.value) ?? [];
    if (child === undefined || childProperty === undefined || property === undefined) return choice;
    const mapping = rewrite({ child, childProperty, property });
    return mapping
      ? new PropertyChoice(`${mapping.child}.${mapping.childProperty}=${mapping.property}`, choice.label)
      : [];
  });
  if (rewritten) choices?.splice(0, choices.length, ...rewritten);
}
