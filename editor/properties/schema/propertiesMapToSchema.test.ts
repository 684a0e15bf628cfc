/*
 * Checks how declared properties end up ordered, paired into rows and nested into groups. Each
 * case goes from short declaration strings through `makeSchema`, which fills a real descriptor
 * map, to `outline`, which flattens the schema into one comparable line. The core library must be
 * assigned to the global `vn` before a case runs, because `makeSchema` builds its map and vector
 * from it.
 */
import { createCoreLibrary } from '@core/initialize';
import { expect, test } from 'vitest';
import type { Schema } from './PropertiesEditorField';
import { propertiesMapToSchema } from './propertiesMapToSchema';

globalThis.vn = createCoreLibrary();

/** Each property is written "name/type/group"; a leading "!" hides it. */
function makeSchema(declarations: string[], groups: string[] = []) {
  const properties = new vn.MapStringPropertyDescriptor();
  for (const declaration of declarations) {
    // "Left//A" yields an empty type, which `||` turns into Number just like a missing one.
    const [name = '', type, group = ''] = declaration.split('/');
    properties
      .getOrCreate(name.replace('!', ''))
      .setType(type || 'Number')
      .setGroup(group)
      .setHidden(name.startsWith('!'));
  }
  return propertiesMapToSchema<Record<string, string>>({
    properties,
    propertyGroups: new vn.VectorString(groups),
    getPropertyValue: (values, name) => values[name] ?? '',
    onUpdateProperty: (values, name, text) => Object.assign(values, { [name]: text }),
  });
}

/**
 * Only columns show their children in brackets; a row shows just its name, such as "X-Y-Z".
 */
const outline = (schema: Schema<Record<string, string>>): string =>
  schema
    .map((entry) =>
      'children' in entry && entry.type === 'column'
        ? `${entry.name}[${outline(entry.children)}]`
        : entry.name,
    )
    .join(' ');

test.each([
  [['marginBottom', 'marginTop'], 'marginTop-marginBottom'],
  [['X', 'Y', 'Z'], 'X-Y-Z'],
  [['gravity', 'maxFallingSpeed'], 'gravity-maxFallingSpeed'],
  [['Color1', 'Color2', 'Opacity1'], 'Color1-Opacity1 Color2'],
  [['!Left', 'Right'], 'Right'],
  [['Back/resource', 'Front/resource'], 'Front Back'],
  [['Left//A', 'Right//B'], 'A[Left] B[Right]'],
  [['Speed//Movement > Jump', 'Size'], '[Size] Movement[Jump[Speed]]'],
  [['A//Appearance', 'B//Zeta', 'C//Physics', 'D//Beta'], 'Physics[C] Appearance[A] Beta[D] Zeta[B]'],
])('%j are arranged as %s', (declarations, expected) =>
  expect(outline(makeSchema(declarations, ['Physics', 'Appearance']))).toBe(expected),
);
