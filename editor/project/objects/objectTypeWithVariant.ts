/** A variant of a custom object; without a name, the default one. */
export interface ObjectTypeWithVariant {
  extensionName: string;
  objectName: string;
  variantName: string;
}

/** Reads the name of a "custom object" tab, `Extension::Object` or `Extension::Object::Variant`. */
export function parseObjectTypeWithVariant(type: string): ObjectTypeWithVariant {
  const [extensionName = '', objectName = '', variantName = ''] = type.split('::');
  return { extensionName, objectName, variantName };
}

export const makeObjectTypeWithVariant = ({
  extensionName,
  objectName,
  variantName,
}: ObjectTypeWithVariant): string =>
  [extensionName, objectName, ...(variantName ? [variantName] : [])].join('::');
