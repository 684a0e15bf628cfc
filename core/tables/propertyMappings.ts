/** The properties that a custom object hands on to its children, in games and in the editor. */
export interface PropertyMapping {
  childName: string;
  childProperty: string;
  /** Of the custom object. */
  property: string;
}

/** They are written as the choices of the property of this name. */
export const propertyMappingsName = '_PropertyMapping';

/** Reads texts such as `Label.Text=ButtonLabel`. */
export const readPropertyMappings = (choices: readonly { value: string }[] = []): PropertyMapping[] =>
  choices.flatMap(({ value }) => {
    const [target = '', property] = value.split('=');
    const [childName = '', childProperty = ''] = target.split('.');
    return property === undefined ? [] : [{ childName, childProperty, property }];
  });
