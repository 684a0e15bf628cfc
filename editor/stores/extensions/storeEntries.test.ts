/*
 * Runs the merge of project and store entries and then the ordering of object types, and compares
 * the final list as lines of text. One object is in both sources, one is in the project alone and
 * two are in the store alone.
 */
import { orderObjectTypes } from '@editor/objects/listObjectTypes';
import type { ObjectShortHeader } from '@editor/services/extensionRegistry';
import { expect, it } from 'vitest';
import { mergeStoreEntries } from './storeEntries';
import type { CatalogueEntry } from './TypeCatalogue';

/**
 * The cast hides that some fields are absent, such as the name and the icon.
 */
const installed = (type: string, category: string, fullName = type) =>
  ({ type, category, fullName, shortDescription: '', tags: [], chips: [] }) as unknown as CatalogueEntry;
const header = (type: string, category: string, more: Partial<ObjectShortHeader> = {}) =>
  ({
    ...{ type, category, fullName: type, description: '', tier: 'reviewed', tags: [], extensionName: 'Kit' },
    ...more,
  }) as ObjectShortHeader;

it('adds what the store has to what the project has, in the order of both', () => {
  const merged = mergeStoreEntries(
    [installed('Kit::Lamp', 'Visual effect', 'My lamp'), installed('Sprite', 'General')],
    [
      header('Kit::Lamp', 'Visual effect'),
      header('Kit::Other', 'General'),
      header('Kit::Button', 'User interface', { varnothVersion: '>=999' }),
    ],
  );
  // Empty values are dropped from the lines, so the "Kit" of Kit::Button is the needed extension,
  // while Kit::Other has the group "Explore" before it. "My lamp" stays because it differs from
  // the store's name.
  const entries = orderObjectTypes(merged.installed, merged.others, ['Kit::Button']);
  expect(
    entries.map(({ type, fullName, group, neededExtension, isDisabled }) =>
      [type, fullName, group, neededExtension, isDisabled && 'disabled'].filter(Boolean).join(', '),
    ),
  ).toEqual([
    'Sprite, Sprite',
    'Kit::Button, Kit::Button, Kit, disabled',
    'Kit::Lamp, My lamp',
    'Kit::Other, Kit::Other, Explore, Kit',
  ]);
});
