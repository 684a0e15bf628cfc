/*
 * Works on a project in a running desktop editor through an agent's connection: it makes an
 * extension with a behavior, uses it in a scene, plays the result, then deletes the behavior and
 * its object while the user has them on screen. The calls build on each other, so their order
 * matters. Errors thrown in the page are collected from before the first call, and there must be
 * none at the end.
 */
import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { makeToolProject, levelScope as scope } from '@editor/editor-functions/testing/callTool';
import { expect, onTestFinished, test } from 'vitest';
import { connectToWindow, writeProjectFile } from './testing/connectAgent';
import { openDesktopEditor } from './testing/openDesktopEditor';

/**
 * Each of the next constants spreads or nests the one before where it needs it, so the calls agree
 * on the names.
 */
const combat = { extension_name: 'Combat' };
const health = { ...combat, custom_behavior_name: 'Health' };
const hit = { scope: { type: 'custom_behavior', ...health }, function_name: 'Hit' };
const hero = { scope, object_name: 'Hero' };
const script = (event_script: string) => ({ extension_names_list: '', event_batches: [{ event_script }] });

test('an agent makes a behavior that runs in the game, then deletes what the user has open', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'kelvaro-agent-'));
  const { page, close } = await openDesktopEditor(folder, writeProjectFile(folder, makeToolProject()));
  onTestFinished(close);
  const errors: Error[] = [];
  page.on('pageerror', (error) => errors.push(error));
  await page.locator('#add-new-object-button').waitFor();
  const { client, call } = await connectToWindow(page);
  onTestFinished(() => client.close());

  await call('create_extension', combat);
  await call('create_custom_behavior', health);
  await call('change_custom_behavior', {
    ...health,
    changed_properties: [{ property_name: 'Points', generate_getter_and_setter: true }],
  });
  await call('create_custom_function', { ...hit, parameters: [{ name: 'Damage', type: 'number' }] });
  // Lowers the behavior's Points by the Damage parameter.
  await call('generate_events', { ...hit, ...script('always:\n  SetNumberVariable(Points, -, Damage)') });
  await call('create_or_replace_object', { ...hero, object_type: 'TextObject::Text' });
  await call('add_behavior', { ...hero, behavior_type: 'Combat::Health' });
  // Sets the starting Points of Hero, from which the scene's events subtract below.
  await call('change_behavior_property', {
    ...hero,
    behavior_name: 'Health',
    changed_properties: [{ property_name: 'Points', new_value: '100' }],
  });
  await call('put_2d_instances', {
    ...hero,
    layer_name: '',
    brush_kind: 'point',
    brush_position: '0,0',
    new_instances_count: 1,
  });
  // Hits once with 30 and copies what is left to a scene variable: 100 - 30 = 70, which the
  // gameplay test expects. Without `if once` each frame would hit again.
  await call('generate_events', {
    scope,
    ...script(
      'if once:\n  Combat::Health::Hit(Hero, Health, 30)\n  SetNumberVariable(Left, =, Hero.Health::Points())',
    ),
  });
  const source = `await harness.playFrames(2); harness.assert(harness.getVariable('Left').getAsNumber() === 70, 'Hit once');`;
  expect(
    await call('run_gameplay_test', { scope: { type: 'project' }, test_name: 'Hit', source }),
  ).toMatchObject({ status: 'passed' });

  const row = page.locator('[data-object-name=Hero]');
  // Opens the object, so that its behaviors are on display when the next call deletes one.
  await row.click();
  // Hero still has the behavior, hence `delete_even_if_used`.
  await call('change_custom_behavior', {
    ...health,
    delete_this_custom_behavior: true,
    delete_even_if_used: true,
  });
  await page.getByText('There are no behaviors on this object.').waitFor();
  await call('change_object_properties_effects', { ...hero, delete_this_object: true });
  await row.waitFor({ state: 'detached' });
  await call('save_project');
  // A failed call isn't the only way to break: a panel that still renders something deleted would
  // throw in the page.
  expect(errors).toEqual([]);
});
