import '../testing/loadCore';
import type { InstructionMetadata } from '@core/library';
import { expect, it } from 'vitest';
import { makeTestScope } from '../testing/makeTestScope';
import { type CatalogueEntry, getExtensionPrefix, getFullGroupName } from './CatalogueEntry';
import {
  enumerateAllInstructions,
  enumerateFreeInstructions,
  enumerateObjectInstructions,
  makeUsableCheck,
} from './enumerateInstructions';
import { isInstructionVisibleFromScope } from './filterInstructionsForScope';
import { buildInstructionsTree, findInstructionPathInTree } from './instructionsTree';
import { findMatchRanges, makeCatalogueSearch } from './searchCatalogue';
import { everydayInstructions } from './searchVocabulary';

const { project, accessor } = makeTestScope();
const getTypes = (entries: CatalogueEntry[]) => entries.map(({ type }) => type);
const makeEntry = (type: string, fullGroupName: string, description = '', sentence = '') => {
  const metadata = { getSentence: () => sentence } as InstructionMetadata;
  return { type, displayedName: type, fullGroupName, description, metadata } as CatalogueEntry;
};

it('lists what an object, a group or no object can do, each once', () => {
  const objects = accessor.get().getObjectsContainersList();
  const [hero, coin, things] = ['Hero', 'Coin', 'Things'].map((name) =>
    getTypes(enumerateObjectInstructions(false, objects, name, project)),
  );
  const lists = [hero!, coin!, things!, getTypes(enumerateFreeInstructions(false, project))];
  const where = (type: string) => lists.map((types) => Number(types.includes(type))).join('');
  expect(where('Delete')).toBe('1110');
  expect(where('PlatformBehavior::SimulateJumpKey')).toBe('1000');
  expect(where('Create')).toBe('1111');
  expect(where('CreateByName')).toBe('0011');
  expect(where('SetNumberVariable') + where('SetStringVariable')).toBe('00010000');
  expect(new Set(hero).size).toBe(hero!.length);
});

it('orders the categories, and finds the way to any variant of an instruction', () => {
  const tree = buildInstructionsTree([
    makeEntry('A', 'Zeta ❯ X'),
    makeEntry('B', 'Advanced ❯ Y'),
    makeEntry('SetNumberVariable', 'General ❯ Z'),
    makeEntry('D', ''),
  ]);
  expect(tree.map(({ groupName }) => groupName)).toEqual(['General', '', 'Zeta', 'Advanced']);
  expect(['SetBooleanVariable', 'D', 'E'].map((type) => findInstructionPathInTree(tree, type))).toEqual([
    ['General', 'Z'],
    [''],
    null,
  ]);
});

it('names the groups of an extension that has no category after the extension alone', () => {
  const extension = new vn.PlatformExtension();
  extension.setExtensionInformation('Kit', 'Kit', '', '', '');
  const prefix = getExtensionPrefix(extension);
  expect(['', 'Kit', 'Doors'].map((group) => getFullGroupName(prefix, group))).toEqual([
    'Kit',
    'Kit',
    'Kit ❯ Doors',
  ]);
});

const own = { name: 'Mine::Fly', isPrivate: false };
it.each([
  ['a private function, in a scene', { isPrivate: true }, null, false],
  ['a private function, in its extension', { isPrivate: true }, ['Mine', null], true],
  ['a private function, in another extension', { isPrivate: true }, ['Other', null], false],
  [
    'a private action of a behavior, in it',
    { isPrivate: true, behaviorMetadata: own },
    ['Mine', 'Fly'],
    true,
  ],
  [
    'a private action of a behavior, beside it',
    { isPrivate: true, behaviorMetadata: own },
    ['Mine', 'Swim'],
    false,
  ],
  [
    'an action of a private behavior, beside it',
    { isPrivate: false, behaviorMetadata: { ...own, isPrivate: true } },
    ['Mine', 'Swim'],
    true,
  ],
] as const)('decides on the visibility of %s', (_name, instruction, where, expected) => {
  const authoring = where && {
    extensionName: where[0],
    customBehaviorName: where[1],
    customObjectName: null,
  };
  expect(isInstructionVisibleFromScope({ extensionName: 'Mine', ...instruction }, authoring)).toBe(expected);
});

it('ranks search results, whatever the case, accents and order of the words', () => {
  const search = makeCatalogueSearch([
    makeEntry('Position', 'Old (deprecated)'),
    makeEntry('Composition', ''),
    makeEntry('Move', '', 'Changes the position'),
    makeEntry('Position of the caméra', ''),
    makeEntry('X position', ''),
    makeEntry('Exit', ''),
    makeEntry('Use', 'MyTools', '', 'Use the battery of _PARAM0_'),
  ]);
  expect(getTypes(search('POSITION'))).toEqual([
    'Position of the caméra',
    'X position',
    'Composition',
    'Move',
    'Position',
  ]);
  expect(search('camera position')[0]?.type).toBe('Position of the caméra');
  expect(getTypes(search('x'))).toEqual(['X position']);
  expect(getTypes(search('battery'))).toEqual(['Use']);
  expect(findMatchRanges('Position of the caméra', 'camera pos position')).toEqual([
    [0, 7],
    [16, 21],
  ]);
  expect(makeCatalogueSearch(enumerateAllInstructions(false, project))('delete')[0]?.type).toBe('Delete');
});

it('finds the everyday instructions first, also by words that are not in their names', () => {
  const [conditions, actions] = [
    enumerateAllInstructions(true, project),
    enumerateAllInstructions(false, project),
  ];
  expect(getTypes([...conditions, ...actions])).toEqual(
    expect.arrayContaining(Object.keys(everydayInstructions)),
  );
  const wanted: Record<string, [condition: string, action: string]> = {
    destroy: ['', 'Delete'],
    instantiate: ['', 'Create'],
    sound: ['', 'PlaySound'],
    'Change variable value': ['', 'SetNumberVariable'],
    lives: ['NumberVariable', 'SetNumberVariable'],
    counter: ['NumberVariable', 'SetNumberVariable'],
    hurt: ['Collision', 'SetNumberVariable'],
    dies: ['Collision', 'Delete'],
    'game over': ['NumberVariable', 'Scene'],
    'next level': ['', 'Scene'],
    'go to scene': ['', 'Scene'],
    collect: ['Collision', ''],
    disappear: ['', 'Delete'],
    hp: ['NumberVariable', 'SetNumberVariable'],
    space: ['KeyFromTextPressed', ''],
    buy: ['NumberVariable', 'SetNumberVariable'],
    sell: ['NumberVariable', 'SetNumberVariable'],
    money: ['NumberVariable', 'SetNumberVariable'],
    coins: ['NumberVariable', 'SetNumberVariable'],
    solid: ['', 'Separate'],
    wall: ['', 'Separate'],
    collision: ['Collision', 'Separate'],
    behind: ['', 'SetZOrder'],
    'in front': ['', 'SetZOrder'],
  };
  const searches = [makeCatalogueSearch(conditions), makeCatalogueSearch(actions)];
  const getFirst = (text: string) =>
    searches.map((search, index) => wanted[text]![index] && search(text)[0]?.type);
  expect(Object.fromEntries(Object.keys(wanted).map((text) => [text, getFirst(text)]))).toEqual(wanted);
});

it('prefers what the objects of the scene can do', () => {
  const { project: game, layout, accessor: containers } = makeTestScope();
  const hero = layout.getObjects().getObject('Hero');
  const findJump = () =>
    makeCatalogueSearch(enumerateAllInstructions(false, game), {
      isUsable: makeUsableCheck(containers.get().getObjectsContainersList()),
    })('jump')[0]?.type;
  expect(findJump()).toBe('PlatformBehavior::SimulateJumpKey');
  hero.removeBehavior('Jumper');
  hero.addNewBehavior(game, 'Physics3D::PhysicsCharacter3D', 'Walker');
  expect(findJump()).toBe('Physics3D::PhysicsCharacter3D::SimulateJumpKey');
});
