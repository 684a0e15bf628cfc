/*
 * Checks the game templates on disk against what the editor, the guide for newcomers and the
 * generated games expect of them. The first test loads each template as a project, while the
 * others read its JSON directly and compare names. Most checks collect the offenders and compare
 * them with an empty list, so that a failure names them. The extensions are imported first, for
 * their side effects.
 */
import './loadExtensions';
import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { ProjectHelper } from '@core/project/ProjectHelper';
import { expect, test } from 'vitest';
import { templates } from './exportGame';
import { findMistakes } from './findMistakes';

/**
 * Each template is a folder with a JSON file of the same name in it.
 */
const readTemplate = (slug: string) =>
  JSON.parse(readFileSync(join(templates, slug, `${slug}.json`), 'utf8'));

// The folders are listed when the tests are collected, so a new template is checked without a
// change here.
test.each(readdirSync(templates))('the editor finds nothing wrong in the template %s', (slug) => {
  const project = ProjectHelper.createNewVNRTProject();
  project.load(readTemplate(slug));
  expect(findMistakes(project)).toEqual([]);
  const files = project.resources.resources.map(({ file }) => file);
  // Resource files are looked up relative to the template's own folder.
  expect(files.filter((file) => !existsSync(join(templates, slug, file)))).toEqual([]);
});

test('the blank game has what the guide for newcomers names', () => {
  const { objects, variables, layouts, resources } = readTemplate('blank-2d');
  const namesOf = (items: { name: string }[]) => items.map(({ name }) => name);
  // Exact, including the order: adding or moving an object in the template fails here.
  expect(namesOf(objects)).toEqual([
    ...['Starfield', 'PlayerShip', 'Laser', 'Meteor', 'EnemyUFO', 'EnemyRaider', 'Explosion'],
    ...['ScoreText', 'ShieldText'],
  ]);
  expect(namesOf(variables)).toEqual(['Score']);
  // Arrays must match in length, so there is one layout, without instances or events. Its other
  // properties are free.
  expect(layouts).toMatchObject([{ name: 'Level 1', instances: [], events: [] }]);
  expect(namesOf(layouts[0].layers)).toEqual(['Background', '', 'HUD']);
  expect(namesOf(resources.resources)).toContain('assets/music/space_theme.m4a');
});

/** Games that are made automatically take their files from the two templates, by name. */
const generatedGamesUse = [
  ...['ship_green', 'character_green_front', 'coin_gold', 'meteor_big', 'bee_a', 'nebula', 'laser_cyan'],
  ...['hills', 'desert', 'trees', 'mushrooms'].map((land) => `background_color_${land}_front`),
  ...['purple', 'sand', 'snow', 'grass', 'stone'].map((ground) => `platform_${ground}`),
];

test('generated games find their images and sounds in the 2D templates', () => {
  const filesOf = (slug: string): string[] =>
    readTemplate(slug).resources.resources.map(({ file }: { file: string }) => file);
  const blankFiles = filesOf('blank-2d');
  const files = [...blankFiles, ...filesOf('cloud-hopper')];
  // An image may be in either template, whereas the sounds below must be in the blank one.
  expect(generatedGamesUse.filter((name) => !files.includes(`assets/${name}.png`))).toEqual([]);
  const sounds = blankFiles.filter((file) => file.startsWith('assets/sfx/'));
  // The whole set of sound effects, sorted, so their order in the project does not matter but one
  // more of them fails.
  expect(sounds.sort()).toEqual(
    ['explosion', 'hit', 'laser', 'lose', 'powerup'].map((name) => `assets/sfx/${name}.ogg`),
  );
});

test('generated worlds find what they change in the 3D templates', () => {
  const namesOf = (items: { name: string }[]) => items.map(({ name }) => name);
  for (const slug of ['rooftop-robots', 'airfield-drift']) {
    const { layouts, resources } = readTemplate(slug);
    expect(layouts[0].layers).toContainEqual(expect.objectContaining({ renderingType: '3d' }));
    const files: string[] = resources.resources.map(({ file }: { file: string }) => file);
    expect(files.filter((file) => !file.startsWith('assets/'))).toEqual([]);
  }
  const { objects, variables, layouts } = readTemplate('airfield-drift');
  // The title has to be the only object, while the lists below may contain more than what is
  // named.
  expect(objects).toMatchObject([{ name: 'TitleText', content: { text: 'Airfield Drift' } }]);
  expect(namesOf(variables)).toEqual(expect.arrayContaining(['NutPoints', 'DriftRate']));
  expect(namesOf(layouts[0].variables)).toContain('Look');
  const placed = ['GroundRunway', 'GroundGrass', 'Hills', 'Cone'];
  expect(namesOf(layouts[0].instances)).toEqual(expect.arrayContaining(placed));
});
