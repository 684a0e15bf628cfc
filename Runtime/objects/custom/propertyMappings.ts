import type { PropertyData } from '@core/tables/savedFormat';

/** Maps a property of the custom object to a property of a child. */
export interface PropertyMapping {
  childName: string;
  /** As it is called in the child's data. */
  childProperty: string;
  property: string;
}

/** Written as the choices of a property of its own, such as `Label.Text=ButtonLabel`. */
export function readPropertyMappings(descriptors: readonly PropertyData[] = []): PropertyMapping[] {
  const choices = descriptors.find(({ name }) => name === '_PropertyMapping')?.choices ?? [];
  return choices.flatMap(({ value }) => {
    const [target = '', property] = value.split('=');
    const [childName = '', childProperty = ''] = target.split('.');
    if (property === undefined) return [];
    const keyInData = childProperty.charAt(0).toLowerCase() + childProperty.slice(1);
    return [{ childName, childProperty: keyInData, property }];
  });
}
