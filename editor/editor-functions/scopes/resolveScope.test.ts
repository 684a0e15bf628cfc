/*
 * Checks how scopes resolve against one shared project: the refusal messages, the search for the
 * scene of external events, and the read-only rule for store extensions. The project is built once
 * at load, and the tests only read it.
 */
import { expect, it } from 'vitest';
import type { EditorFunctionScope } from '../model/scopeArguments';
import { makeToolProject } from '../testing/callTool';
import { resolveScope, resolveWritableScope } from './resolveScope';
import { getEventsFunctionInScope } from './scopeOperations';

const project = makeToolProject();
// Its scene does not exist, which is the case that must be refused.
project.insertNewExternalLayout('Orphan', 0).setAssociatedLayout('Deleted');
for (const name of ['Linked', 'Unused']) project.insertNewExternalEvents(name, 0);
const second = project.insertNewLayout('Second', 1);
/**
 * The link sits below a standard event, so finding it requires the search to go into sub-events.
 */
const parent = second.getEvents().insertNewEvent(project, 'BuiltinCommonInstructions::Standard', 0);
vn.asLinkEvent(parent.getSubEvents().insertNewEvent(project, 'BuiltinCommonInstructions::Link', 0)).setTarget(
  'Linked',
);
const extension = project.insertNewEventsFunctionsExtension('Ui', 0);
// This origin is what makes the extension count as coming from the store.
extension.setOrigin('varnoth-extension-store', 'Ui');
extension.getEventsBasedObjects().insertNew('Button', 0);

const variant = (variant_name: string) =>
  ({
    type: 'custom_object_variant',
    extension_name: 'Ui',
    custom_object_name: 'Button',
    variant_name,
  }) as const;

it.each<[EditorFunctionScope, string]>([
  [{ type: 'scene', scene_name: 'X' }, 'Scene not found: "X". Scenes in this project: "Level", "Second".'],
  [{ type: 'external_layout', external_layout_name: 'Orphan' }, 'has no associated scene'],
  [
    { type: 'custom_behavior', extension_name: 'Ui', custom_behavior_name: 'X' },
    'Existing custom behaviors: none.',
  ],
  [variant('X'), 'Variant "X" not found on custom object "Ui::Button"'],
])('refuses %j', (scope, message) => expect(() => resolveScope(project, scope)).toThrow(message));

it('finds the scene of external events through the events that link to them', () => {
  const getScene = (name: string) =>
    resolveScope(project, { type: 'external_events', external_events_name: name }).layout;
  expect(getScene('Linked')).toBe(second);
  // External events that nothing links to still resolve, but without a scene.
  expect(getScene('Unused')).toBeNull();
});

it('lets tools read an extension from the store, but not change it', () => {
  // An empty variant name selects the default variant.
  const resolved = resolveScope(project, variant(''));
  expect(resolved.label).toBe('custom object "Ui::Button" (default variant)');
  expect(() => getEventsFunctionInScope(resolved, 'onCreated')).toThrow('has no functions');
  expect(() => resolveWritableScope(project, variant(''))).toThrow('it is read-only for the AI tools');
});
