/*
 * Checks the node ids of a tree of variables from end to end: finding the variable behind an id,
 * turning ids into expression names and back, and following a rename. It then checks the two
 * features built on those ids, searching the flattened rows and dropping one node beside another.
 * The tests make their containers from plain objects, and a move is judged by reading its
 * container back into a plain object.
 */
import { createCoreLibrary } from '@core/initialize';
import { expect, test } from 'vitest';
import { makeVariables, readVariables } from '../testing/plainVariables';
import { getFlattenedVariables, searchVariables } from './flattenVariables';
import { planMove } from './moveVariable';
import {
  getNodeIdFromVariableName,
  getVariableContextFromNodeId,
  getVariableNameFromNodeId,
  updateNodeIdsAfterRename,
} from './nodeIds';

// Runs once the imports have been evaluated and before the body of any test.
globalThis.vn = createCoreLibrary();

/**
 * `Score` exists both at the top and in `Hero`, so that moving one to the other's level meets a
 * name that is taken.
 */
const values = {
  Score: 123,
  Café: 'open',
  Hero: { Score: 1, Bag: { Keys: 2 } },
  Items: ['a', 'b', 'c'],
  Spare: ['z'],
};
/** Ids are written with slashes here. */
const id = (path: string) => path.replaceAll('/', '$.$');

// `Items` has three elements, so index 3 finds nothing. A path whose first name is unknown stops
// there: `Missing/x` gives `Missing` at depth 0, not `x` at depth 1.
test.each([
  ['Hero/Bag/Keys', { name: 'Keys', depth: 2, variable: { value: 2 } }],
  ['$!Items/1', { name: '1', depth: 1, variable: { value: 'b' } }],
  ['Items/3', { name: null, variable: null }],
  ['Missing/x', { name: 'Missing', depth: 0, variable: null }],
])('resolves %s', (path, context) =>
  expect(getVariableContextFromNodeId(id(path), makeVariables(values))).toMatchObject(context),
);

// The second name holds quotes, a dot and brackets, so it must be written as a quoted key with its
// quotes escaped.
test.each([
  ['Hero.Bag.Keys', 'Hero/Bag/Keys'],
  ['Hero["The \\"best\\" [1.5]"].Keys', 'Hero/The "best" [1.5]/Keys'],
])('expressions call a variable %s', (name, path) => {
  const container = makeVariables({ Hero: { Bag: { Keys: 2 }, 'The "best" [1.5]': { Keys: 3 } } });
  expect(getVariableNameFromNodeId(id(path), container)).toBe(name);
  expect(getNodeIdFromVariableName(name)).toBe(id(path));
  // An index that is itself an expression names no fixed child: the id ends before it, and
  // `.Price` is dropped too.
  expect(getNodeIdFromVariableName(`${name}[Index].Price`)).toBe(id(path));
});

// `A/AB` begins with the same text as `A/A` but is its sibling, so comparing plain prefixes would
// wrongly rename it.
test('a rename changes the ids of the node and of its descendants only', () =>
  expect(updateNodeIdsAfterRename(['A', 'A/A', 'A/A/x', 'A/AB'].map(id), id('A/A'), 'C')).toEqual(
    ['A', 'A/C', 'A/C/x', 'A/AB'].map(id),
  ));

// Values match as well as names: `12` finds 123. Case and accents are ignored. A match brings its
// ancestors and descendants, and an inherited variable that the container has itself, such as
// `Score`, isn't listed twice.
test.each([
  ['12', ['Score']],
  ['CAFE', ['Café']],
  ['bag', ['Hero', 'Hero/Bag', 'Hero/Bag/Keys']],
  ['z', ['Spare']],
  ['score', ['$!HighScore', 'Score', 'Hero', 'Hero/Score']],
])('a search for %s lists %j', (text, expected) => {
  const [own, inherited] = [makeVariables(values), makeVariables({ Score: 0, HighScore: 0 })];
  // The match for `z` is inside this folded array, so only the row of the array is expected.
  own.get('Spare').setFolded(true);
  const rows = getFlattenedVariables(own, inherited, searchVariables(own, inherited, text));
  expect(rows.map(({ nodeId }) => nodeId)).toEqual(expected.map(id));
});

const { Score, Café, Hero, Items, Spare } = values;
// The cases that give null drop a structure into its own descendant, a number among texts, and a
// variable beside an inherited one.
test.each([
  ['Score', 'before', 'Hero', { Café, Score, Hero, Items, Spare }],
  ['Score', 'after', 'Hero', { Café, Hero, Score, Items, Spare }],
  ['Score', 'after', 'Hero/Bag', { Café, Hero: { ...Hero, CopyOfScore: 123 }, Items, Spare }],
  ['Hero/Bag/Keys', 'after', 'Hero', { Score, Café, Keys: 2, Hero: { Score: 1, Bag: {} }, Items, Spare }],
  ['Items/0', 'after', 'Items/1', { ...values, Items: ['b', 'a', 'c'] }],
  ['Items/0', 'after', 'Spare/0', { ...values, Items: ['b', 'c'], Spare: ['z', 'a'] }],
  ['Hero', 'after', 'Hero/Bag/Keys', null],
  ['Score', 'after', 'Items/0', null],
  ['Score', 'after', '$!Café', null],
] as const)('dropping %s %s %s', (dragged, position, target, expected) => {
  const container = makeVariables(values);
  const move = planMove(container, id(dragged), id(target), false);
  // Planning changes nothing yet: the returned function does the move, and null means that the
  // drop is refused.
  move?.(position);
  // Compared as text because the order of the keys matters here, which `toEqual` would ignore. A
  // refused move gives "null" on both sides.
  expect(JSON.stringify(move && readVariables(container))).toBe(JSON.stringify(expected));
});

test('in a locked list, only children move', () => {
  const container = makeVariables(values);
  expect(planMove(container, 'Score', 'Hero', true)).toBeNull();
  expect(planMove(container, id('Hero/Score'), id('Hero/Bag/Keys'), true)).not.toBeNull();
});

test('what differs between the objects of a group moves into no array, whose elements they all have', () => {
  const container = makeVariables({ Life: 3, Bag: { Keys: 2 }, Nests: [{ Size: 1 }] });
  container.get('Life').isMixed = true;
  expect(planMove(container, 'Life', id('Bag/Keys'), false)).not.toBeNull();
  expect(planMove(container, 'Life', id('Nests/0/Size'), false)).toBeNull();
});
