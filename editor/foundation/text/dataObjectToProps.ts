export const toKebabCase = (text: string): string =>
  text
    .replace(/([a-z])([A-Z])/g, '$1-$2')
    .replace(/[\s_]+/g, '-')
    .toLowerCase();

/** The data attributes of an element: {objectName: 'Player'} becomes {'data-object-name': 'Player'}. */
export function dataObjectToProps(
  record: Record<string, string | boolean | null | undefined> | null | undefined,
): Record<string, string | boolean> {
  const props: Record<string, string | boolean> = {};
  for (const [key, value] of Object.entries(record ?? {}))
    if (value) props[`data-${toKebabCase(key)}`] = value;
  return props;
}
