import type { EventsBasedObject } from '../events/extensions/EventsBasedObject';
import { PropertyChoice } from '../events/properties/PropertyChoice';

/** Gives a property of a child the value of one of the custom object's own. */
interface PropertyMapping {
  readonly child: string;
  readonly childProperty: string;
  readonly property: string;
}

/**
 * Passes what a custom object hands on to its children through a function, which gives what it does from then on;
 * nothing takes it away. The mappings are the choices of a property of their own: `Label.Text=Caption`.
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
