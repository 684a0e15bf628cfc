/*
 * Shows the starting animation of an instance as an editable number property and writes an edited
 * value back to the same raw property.
 */
import { translate } from '../../binding/translation';
import { MapStringPropertyDescriptor } from '../../properties/MapStringPropertyDescriptor';
import type { InitialInstance } from '../instances/InitialInstance';

/* Instances of objects with animations keep the index of the one that they start with. */
const property = 'animation';

export function describeAnimation(instance: InitialInstance): MapStringPropertyDescriptor {
  const properties = new MapStringPropertyDescriptor();
  properties
    .getOrCreate(property)
    .setType('number')
    .setLabel(translate('Animation'))
    .setValue(String(instance.getRawDoubleProperty(property)));
  return properties;
}

export function updateAnimation(instance: InitialInstance, name: string, value: string): boolean {
  // Keeps only the leading whole number: '2.7' gives 2. Text such as 'abc' gives NaN, which is
  // refused below without touching the instance.
  const index = Number.parseInt(value, 10);
  if (name !== property || Number.isNaN(index)) return false;
  instance.setRawDoubleProperty(property, index);
  return true;
}
