import { once } from 'node:events';
import { copyFileSync, mkdtempSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { closeBrowser } from '@core/testing/openPage';
import { playFolder } from '@core/testing/playProject';
import { makeToolProject } from '@editor/editor-functions/testing/callTool';
import { expect, onTestFinished, test } from 'vitest';
import { type Agent, connectOverStdio, connectToWindow, writeProjectFile } from './testing/connectAgent';
import { openDesktopEditor } from './testing/openDesktopEditor';
import { runCommand } from './testing/runCommand';

const makeFolder = () => mkdtempSync(join(tmpdir(), 'kelvaro-mcp-'));
const scope = { type: 'project' };

const assets = { 'key.png': 'key_yellow.png', 'hero.png': 'ladybug_a.png' };

const buildLevel = `
const scope = { type: 'scene', scene_name: 'Level' };
await change_project_properties_resources({ added_resources: [{ file_path: 'hero.png' }, { file_path: 'key.png' }] });
for (const [object_name, image] of [['Hero', 'hero.png'], ['Key', 'key.png']]) {
  await create_or_replace_object({ scope, object_name, object_type: 'Sprite' });
  const { rawJson } = await inspect_object_properties_effects({ scope, object_name, include_raw_json: true });
  rawJson.animations.push({ name: 'Idle', directions: [{ looping: false, timeBetweenFrames: 1, sprites: [{ image }] }] });
  await change_object_properties_effects({ scope, object_name, raw_json: JSON.stringify(rawJson) });
}
await add_behavior({ scope, object_name: 'Hero', behavior_type: 'TopDownMovementBehavior::TopDownMovementBehavior' });
const row = { scope, layer_name: '', brush_position_anchor: 'center' };
await put_2d_instances({ ...row, object_name: 'Hero', brush_kind: 'point', brush_position: '100,300' });
await put_2d_instances({
  ...row, object_name: 'Key', brush_kind: 'line', brush_position: '300,300', brush_end_position: '500,300', new_instances_count: 3,
});`;

const rules = `
if Collision(Hero, Key):
  Delete(Key)
  SetNumberVariable(Keys, +, 1)
if NumberVariable(Keys, >=, 3):
  SetBooleanVariable(HasWon, True)`;

const playThrough = `
await harness.holdKey('Right', 3);
harness.log(harness.getObject('Hero').getX());
harness.assert(harness.getVariable('HasWon').getAsBoolean(), 'Walking over the three keys wins');`;

const writeEvents = (scene_name: string, batch: object) => ({
  scope: { type: 'scene', scene_name },
  extension_names_list: '',
  event_batches: [batch],
});

/** In the empty scene "Level". Its rules are wrong at first, and mended after its test has failed. */
async function buildGame(call: Agent['call']): Promise<void> {
  const { projectFolder } = await call('inspect_project_properties_resources');
  for (const [name, source] of Object.entries(assets))
    copyFileSync(join('app/www/templates/cloud-hopper/assets', source), join(projectFolder, name));
  await call('run_script', { js_code: buildLevel });
  const tooHard = writeEvents('Level', { event_script: rules.replace('3', '4') });
  await call('run_script', { js_code: `await generate_events(${JSON.stringify(tooHard)});` });
  const failed = await call('run_gameplay_test', { scope, test_name: 'Wins', source: playThrough });
  expect(failed).toMatchObject({
    status: 'failed',
    images: [{ mimeType: 'image/jpeg' }],
    finalState: { objects: [{ name: 'Hero' }] },
  });
  await call(
    'generate_events',
    writeEvents('Level', {
      placement_relation: 'replace_entire_event_and_sub_events',
      placement_target_event_id: 'event-1',
      edits: [{ old_string: '4', new_string: '3' }],
    }),
  );
  expect(await call('run_gameplay_test', { scope, test_name: 'Wins' })).toMatchObject({ status: 'passed' });
  await call('save_project');
}

test('over standard input and output, an agent builds a game, tests and saves it, and its export plays', async () => {
  const folder = makeFolder();
  const file = writeProjectFile(folder, makeToolProject());
  const { client, call, protocolErrors } = await connectOverStdio(folder, file);
  onTestFinished(() => client.close());
  expect(client.getInstructions()).toContain('# EventScript syntax');

  await buildGame(call);
  const { reference } = await call('read_javascript_reference', { names: 'RuntimeObject.setAngle' });
  expect(reference).toContain('setAngle(');
  await client.close();
  expect(protocolErrors).toEqual([]);

  const { status, output } = await runCommand(folder, file, 'EXPORT_HTML5_EXTERNAL', ['--json']);
  expect([status, JSON.parse(output)]).toEqual([0, { exportedTo: join(folder, 'game', 'build') }]);
  const game = await playFolder(join(folder, 'game', 'build'));
  onTestFinished(closeBrowser);
  expect((await game.look(['Key.x']))['Key.x']).toHaveLength(3);
  await game.page.keyboard.down('ArrowRight');
  await game.run(180);
  expect(await game.look(['Keys', 'HasWon', 'Key.x'])).toEqual({ Keys: 3, HasWon: true, 'Key.x': [] });
  expect(game.messages).toEqual([]);
  await game.close();
});

test('a script reaches neither the network nor the page, and an endless one is stopped', async () => {
  const requests: unknown[] = [];
  const server = createServer((request, response) => {
    requests.push(request.url);
    response.end();
  }).listen(0, '127.0.0.1');
  await once(server, 'listening');
  onTestFinished(() => void server.close());
  const folder = makeFolder();
  const { client, tryCall } = await connectOverStdio(
    folder,
    writeProjectFile(folder, makeToolProject()),
    '--read-only',
  );
  onTestFinished(() => client.close());
  const run = (js_code: string) => tryCall('run_script', { js_code });

  const escaped = await run(`
    const realGlobal = Function('return this')();
    const imported = await import('http://127.0.0.1:${(server.address() as AddressInfo).port}/x.js').catch(() => 'refused');
    return [imported, ['fetch', 'indexedDB', 'caches', 'desktopShell', 'vn', 'postMessage'].filter((name) => realGlobal[name])];`);
  expect([escaped.returnValue, requests]).toEqual([['refused', []], []]);
  expect((await run('const a = 1;\nconst b = ;\nreturn a;')).error).toMatchObject({ lineNumber: 2 });
  expect((await run('for (;;);')).error.message).toContain('it was stopped');
  expect((await run('return 1 + 1;')).returnValue).toBe(2);
});

test('over HTTP, an agent that the user has let in creates a project and builds a game, and the open editors follow', async () => {
  const { page, close } = await openDesktopEditor(makeFolder());
  onTestFinished(close);
  await page.locator('.main-frame').waitFor();
  const pageErrors: Error[] = [];
  page.on('pageerror', (error) => pageErrors.push(error));
  const { client, call } = await connectToWindow(page);

  expect(client.getInstructions()).toContain('No project is opened');
  await call('create_project', { project_name: 'Hopper' });
  await expect.poll(() => page.title()).toContain('Hopper');
  const scene = await call('inspect_scene_properties_layers_effects', { scene_name: 'Scene' });
  expect(scene).toMatchObject({ layers: [{ effects: [{}, { effectName: '3D Sun Light' }] }] });

  const changeScene = (scene_name: string, change: object) =>
    call('change_scene_properties_layers_effects_groups', {
      scope: { type: 'scene', scene_name },
      ...change,
    });
  await changeScene('Scene', { changed_properties: [{ property_name: 'name', new_value: 'Level' }] });
  await buildGame(call);
  await page.locator('[data-object-name=Hero]').waitFor();

  const eventsTab = page.getByRole('tab', { name: 'Level (Events)' });
  await eventsTab.click();
  await page.locator('#toolbar-add-event-button').waitFor();
  const comment = {
    placement_relation: 'insert_before_event',
    placement_target_event_id: 'event-0',
    event_script: 'comment "Written by an agent"',
  };
  await call('generate_events', writeEvents('Level', comment));
  const written = page.getByText('Written by an agent');
  await written.waitFor();
  // The change is a step of the sheet's history.
  await page.getByRole('button', { name: /^Undo/ }).click();
  await written.waitFor({ state: 'detached' });
  await page.getByRole('button', { name: /^Redo/ }).click();
  await written.waitFor();

  await changeScene('Level', { delete_this_scene: true });
  await eventsTab.waitFor({ state: 'detached' });
  expect(pageErrors).toEqual([]);
});
