/*
 * Builds one project whose seven events depend on a scene variable, object variables, a layer, a
 * behavior, an object and a second scene, then deletes these through the same tool calls an agent
 * would make. Each call's warning must name the events it broke. The project is shared and changes
 * with every call, so the order of the deletions is part of what is tested. A last reading of the
 * events source must list all the broken events together.
 */
import { expect, it } from 'vitest';
import { callTool, levelScope, makeToolProject } from '../testing/callTool';

const scope = levelScope;

it('a deletion tells which events still use what is gone, and so do later readings', async () => {
  const project = makeToolProject();
  const scene = project.getLayout('Level');
  const hero = scene.getObjects().insertNewObject(project, 'Sprite', 'Hero', 0);
  hero.addNewBehavior(project, 'PlatformBehavior::PlatformerObjectBehavior', 'Platformer');
  hero.getVariables().insertNew('Life', 0).setValue(1);
  const bag = hero.getVariables().insertNew('Bag', 1);
  bag.castTo('array');
  bag.pushNew().setString('Sword');
  bag.pushNew().setValue(5);
  scene.getVariables().insertNew('Score', 0).setValue(1);
  scene.getLayers().insertNewLayer('UI', 0);
  project.insertNewLayout('Menu', 1);
  // A row's position becomes its event's id: the first row is event-0 and the last event-6. The
  // ids expected below depend on this order.
  for (const [type, ...parameters] of [
    ['SetNumberVariable', 'Score', '=', '1'],
    ['SetNumberObjectVariable', 'Hero', 'Life', '=', '1'],
    ['ShowLayer', '', '"UI"'],
    ['PlatformBehavior::SimulateJumpKey', 'Hero', 'Platformer'],
    ['Delete', 'Hero'],
    ['Scene', '', '"Menu"', 'yes'],
    ['SetStringObjectVariable', 'Hero', 'Bag[0]', '=', '"Axe"'],
  ] as const) {
    const events = scene.getEvents();
    const standard = 'BuiltinCommonInstructions::Standard';
    const event = vn.asStandardEvent(events.insertNewEvent(project, standard, events.getEventsCount()));
    const action = new vn.Instruction();
    action.setType(type);
    for (const [index, parameter] of parameters.entries()) action.setParameter(index, parameter);
    event.getActions().insert(action, 0);
  }

  const deleteVariable = (name: string, more: object) =>
    callTool(project, 'add_or_edit_variable', {
      scope,
      variables: [{ variable_name_or_path: name, delete_this_variable: true }],
      ...more,
    });
  const changeScene = (changes: object) =>
    callTool(project, 'change_scene_properties_layers_effects_groups', { scope, ...changes });
  const changeObject = (changes: object) =>
    callTool(project, 'change_object_properties_effects', { scope, object_name: 'Hero', ...changes });
  // Shows that the events are valid to begin with, so that what is reported later comes from the
  // deletions.
  expect((await callTool(project, 'read_events_source', { scope })).notes).toBeUndefined();
  const ofHero = { variable_scope: 'object', object_name: 'Hero' };
  // event-6 writes to Bag[0], yet removing that item must not warn.
  expect((await deleteVariable('Bag[0]', ofHero)).warnings).toBeUndefined();
  // The calls run one after another. The behavior has to go before its object, or there would be
  // nothing left to remove.
  const warnings = [
    await deleteVariable('Score', { variable_scope: 'scene' }),
    await deleteVariable('Life', ofHero),
    await changeScene({ changed_layers: [{ layer_name: 'UI', delete_this_layer: true }] }),
    await callTool(project, 'remove_behavior', { scope, object_name: 'Hero', behavior_name: 'Platformer' }),
    await changeObject({ delete_this_object: true }),
    await changeScene({ scope: { type: 'scene', scene_name: 'Menu' }, delete_this_scene: true }),
  ].map((result) => result.warnings.match(/scene "Level": (.*)\. Change/)[1]);
  // event-1 and event-3 appear a second time with the object: errors are told apart by parameter,
  // too.
  expect(warnings).toEqual([
    'event-0',
    'event-1',
    'event-2',
    'event-3',
    'event-1, event-3, event-4, event-6',
    'event-5',
  ]);
  expect((await callTool(project, 'read_events_source', { scope })).notes).toEqual([
    expect.stringContaining('scene "Level": event-0, event-1, event-2, event-3, event-4, event-5, event-6'),
  ]);
});
