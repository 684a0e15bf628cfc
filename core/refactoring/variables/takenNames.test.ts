import { expect, test } from 'vitest';
import { ProjectHelper } from '../../project/ProjectHelper';
import { SerializerElement } from '../../serialization/SerializerElement';
import { action, event } from '../../testing/writeEvents';
import { WholeProjectRefactorer } from '..';

const numbers = (...names: string[]) => names.map((name) => ({ name, type: 'number' as const, value: 0 }));
const add = (name: string, value = '1') => action('SetNumberVariable', name, '+', value);

/** The events of Level use the global Gold, its own Coins and, where they have a local Prize, Gems. Menu uses nothing. */
function build() {
  const project = ProjectHelper.createNewVNRTProject();
  const events = [
    event('standard', [], [add('Coins', 'Gold'), action('ModVarGlobal', 'Rank', '=', '1')]),
    event('standard', [], [add('Gems')], { variables: numbers('Prize') }),
  ];
  project.load({
    variables: numbers('Gold', 'Gems', 'Rank'),
    layouts: [
      { name: 'Level', variables: numbers('Coins', 'Unused'), events },
      { name: 'Menu', variables: numbers('Entry') },
    ],
  });
  const { variables, events: sheet } = project.getLayout('Level');
  const containers = { global: project.variables, scene: variables, local: sheet.events[1]!.variables! };
  return { project, containers };
}

test.each([
  ['hidden by one of the scene', 'global', 'Gold', 'Coins', true],
  ['hidden by a local one', 'global', 'Gems', 'Prize', true],
  ['hiding a global one', 'scene', 'Unused', 'Gold', true],
  ['hiding one from inside an event', 'local', 'Prize', 'Gems', true],
  ['not used where the other one is', 'global', 'Gold', 'Entry', false],
  ['hiding one that is used elsewhere', 'local', 'Prize', 'Gold', false],
  ['always named as a global one', 'global', 'Rank', 'Coins', false],
  ['free', 'global', 'Gold', 'Money', false],
] as const)('a new name is checked where events use it: %s', (_, place, name, newName, expected) => {
  const { project, containers } = build();
  expect(WholeProjectRefactorer.isVariableNameTaken(project, containers[place], name, newName)).toBe(
    expected,
  );
});

test('no variable and object of the events that know both get one name', () => {
  const { project, containers } = build();
  for (const name of ['Level', 'Menu'])
    project.getLayout(name).objects.insertNewObject(project, 'Sprite', `${name}Hero`, 0);
  const isTaken = (place: keyof typeof containers, name: string, newName: string) =>
    WholeProjectRefactorer.isVariableNameTaken(project, containers[place], name, newName);
  expect([isTaken('global', 'Gold', 'LevelHero'), isTaken('local', 'Prize', 'LevelHero')]).toEqual([
    true,
    true,
  ]);
  // Menu has no events.
  expect(isTaken('global', 'Gold', 'MenuHero')).toBe(false);
  const isVariable = (name: string, newName: string) =>
    WholeProjectRefactorer.isVariableWhereObjectIsKnown(project, name, newName);
  expect(['Prize', 'Gems', 'Entry'].map((name) => isVariable('LevelHero', name))).toEqual([
    true,
    true,
    false,
  ]);
  expect(isVariable('MenuHero', 'Prize')).toBe(false);
});

test('events are searched for the names that they know, while others follow later', () => {
  const { project, containers } = build();
  const { global, scene } = containers;
  const originals = new Map(
    [global, scene].map((container) => {
      const original = new SerializerElement();
      container.ensurePersistentUuids();
      container.serializeTo(original);
      return [container, original];
    }),
  );
  global.rename('Gold', 'Money');
  global.insertNew('New', 0).ensurePersistentUuids();
  scene.rename('Coins', 'Silver');
  scene.insertNew('Added', 2).ensurePersistentUuids();
  const isTaken = (container: typeof global, name: string, newName: string) =>
    WholeProjectRefactorer.isVariableNameTaken(project, container, name, newName, originals);
  const taken = ['Coins', 'Silver', 'Added', 'Gold', 'Free'].filter((name) => isTaken(global, 'Money', name));
  expect(taken).toEqual(['Coins', 'Silver', 'Added']);
  expect([isTaken(scene, 'Silver', 'Money'), isTaken(global, 'New', 'Coins')]).toEqual([true, false]);
  expect(global.variables.map(({ name }) => name)).toEqual(['New', 'Money', 'Gems', 'Rank']);
  expect(scene.variables.map(({ name }) => name)).toEqual(['Silver', 'Unused', 'Added']);
});
