/*
 * Plays the template for new games with the objects and events that a newcomer would add, and
 * checks that the result works as a game. The events are laid over the first scene of the
 * template, the project is opened in a browser page, and keys are pressed while frames are run by
 * hand. Each step builds on the state that the previous one left, so their order matters.
 */
import '../../loadExtensions';
import { readFileSync } from 'node:fs';
import { resolve } from 'node:path';
import { ProjectHelper } from '@core/project/ProjectHelper';
import type { JsonRecord } from '@core/serialization/json';
import { closeBrowser } from '@core/testing/openPage';
import { playProject } from '@core/testing/playProject';
import { action, condition, once, when } from '@core/testing/writeEvents';
import { afterAll, expect, test } from 'vitest';
import { create, createAt, key, play, remove, set, start, write } from '../../instructions';
import { instance, musicFile } from '../../records';

afterAll(closeBrowser);

/** What the guide for newcomers asks them to add. */
const instances: JsonRecord[] = [
  instance('Starfield', 0, 0, { layer: 'Background' }),
  instance('PlayerShip', 600, 600),
  instance('ScoreText', 20, 20, { layer: 'HUD' }),
];
/**
 * The "Spawn" timer is reset at the start and again with each meteor, which makes one meteor every
 * 0.8 seconds. Without the second reset the condition would stay true and each frame would add
 * another.
 */
const events: JsonRecord[] = [
  when(
    [start()],
    [action('ResetTimer', '"Spawn"'), action('PlayMusic', musicFile('space_theme'), 'yes', '45', '1')],
  ),
  when([key('Space'), once()], [create('Laser', 'PlayerShip.X()', 'PlayerShip.Y() - 40'), play('laser')]),
  when(
    [condition('CompareTimer', '"Spawn"', '>', '0.8')],
    [action('ResetTimer', '"Spawn"'), create('Meteor', 'RandomInRange(560, 640)', '-60')],
  ),
  when(
    [condition('Collision', 'Laser', 'Meteor')],
    [
      createAt('Explosion', 'Meteor'),
      remove('Meteor'),
      remove('Laser'),
      set('Score', '+', '10'),
      write('ScoreText', '"SCORE: " + ToString(Score)'),
    ],
  ),
];

test('the first steps of a newcomer make a game that plays', async () => {
  const file = resolve('app/www/templates/blank-2d/blank-2d.json');
  const project = ProjectHelper.createNewVNRTProject();
  const data = JSON.parse(readFileSync(file, 'utf8'));
  // Only instances and events are replaced, so the scene keeps the layers "Background" and "HUD"
  // that the instances name.
  Object.assign(data.layouts[0], { instances, events });
  project.load(data);
  project.setProjectFile(file);
  const game = await playProject(project);
  await game.resize(1280, 720);
  // The page returns one x for each instance, so the length of the list is the number of
  // instances.
  const count = async (name: string) => ((await game.look([`${name}.x`]))[`${name}.x`] as number[]).length;

  await game.page.keyboard.down('ArrowRight');
  await game.run(200);
  await game.page.keyboard.up('ArrowRight');
  // The ship stops at the edge of the screen.
  expect((await game.look(['PlayerShip.x']))['PlayerShip.x']).toEqual([1280 - 76]);
  expect(await count('Meteor')).toBeGreaterThan(2);

  await game.page.keyboard.down('ArrowLeft');
  // The ship travels back from x = 1204 towards the column from 560 to 640 where meteors appear,
  // so that the shots go up there.
  await game.run(84);
  await game.page.keyboard.up('ArrowLeft');
  for (let shot = 0; shot < 10; shot++) {
    await game.page.keyboard.press('Space');
    await game.run(20);
  }
  // A hit gives 10 points, so one hit among the ten shots is enough.
  expect(await game.page.evaluate(`gamePage.game.getVariables().get('Score').toObject()`)).toBeGreaterThan(0);
  // Lasers that hit nothing are gone, and so are explosions.
  await game.run(120);
  expect(await count('Laser')).toBe(0);
  expect(await count('Explosion')).toBe(0);
  expect(game.messages).toEqual([]);
  if (process.env['SHOT']) await game.page.screenshot({ path: process.env['SHOT'] });
  await game.close();
});
