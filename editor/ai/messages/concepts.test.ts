import '@editor/editor-functions/testing/callTool';
import type { ExtensionRegistry } from '@editor/extensions/install/ExtensionStoreContext';
import type { ExtensionContent, ExtensionShortHeader } from '@editor/services/extensionRegistry';
import { expect, it } from 'vitest';
import { type ConceptMetadata, getConceptMetadataFromHref } from './concepts';

const listed = (name: string, eventsFunctions?: ExtensionContent[]): ExtensionContent => ({
  name,
  fullName: `The ${name}`,
  description: '',
  eventsFunctions,
});
const header = (fields: Partial<ExtensionShortHeader>) =>
  ({ fullName: fields.name, shortDescription: '', previewIconUrl: '', ...fields }) as ExtensionShortHeader;
const store: ExtensionRegistry = {
  Dice: header({ name: 'Dice', eventsFunctions: [listed('Roll')] }),
  Clock: header({
    name: 'Clock',
    eventsBasedObjects: [listed('Alarm', [listed('Ring')])],
    eventsBasedBehaviors: [listed('Ticking', [listed('Tick')])],
  }),
};

const show = (concept: ConceptMetadata | null | undefined): string | null => {
  if (!concept) return null;
  const { kind, name, parentObject, parentBehavior, parentExtension } = concept;
  const parents = [parentObject, parentBehavior, parentExtension].flatMap((parent) => parent?.name ?? []);
  return [`${kind} ${name}`, ...parents].join(' < ');
};

it.each([
  ['action:Delete', 'Action Delete the object'],
  ['behavior_type:PlatformBehavior::PlatformerObjectBehavior', 'Behavior Platformer character < Platformer'],
  ['extension:Dice', 'Extension Dice'],
  ['action:Dice::Roll', 'Action The Roll < Dice'],
  ['object_type:Clock::Alarm', 'Object The Alarm < Clock'],
  ['action:Clock::Alarm::Ring', 'Action The Ring < The Alarm < Clock'],
  ['condition:Clock::Ticking::Tick', 'Condition The Tick < The Ticking < Clock'],
  ['action:Clock::Ticking::Ring', null],
  ['extension:constructor', null],
  ['https://example.org', null],
])('finds what %s names', (href, shown) => {
  expect(show(getConceptMetadataFromHref(href, store))).toBe(shown);
});
