/*
 * Checks how variables convert between types, keep the order of their children, infer a missing
 * type and carry identifiers into copies. Most cases start from saved data passed through load,
 * the rest build variables with the methods that callers use.
 */
import { expect, test } from 'vitest';
import { Variable } from './Variable';
import { VariablesContainer } from './VariablesContainer';

const load = (data: Parameters<Variable['load']>[0]) => {
  const variable = new Variable();
  variable.load(data);
  return variable;
};

// Text is read as a number from its start, so '12.5px' gives 12.5, and 0 when no number is there.
test.each([
  ['12.5px', 'number', 12.5],
  ['many', 'number', 0],
  ['false', 'boolean', false],
  ['0', 'boolean', false],
  [3, 'string', '3'],
  [true, 'string', 'true'],
  [true, 'number', 1],
] as const)('%j cast to a %s is %j', (value, type, expected) => {
  // No type is given, so load infers the one to cast from.
  const variable = load({ value });
  variable.castTo(type);
  expect(variable.value).toBe(expected);
  expect(Variable.typeAsString(variable.getType())).toBe(type);
});

test('structures and arrays keep their children in order, through casts and copies', () => {
  const variable = new Variable();
  // getChild creates what is missing, and its first call turns the new variable into a structure.
  for (const name of ['b', 'a', 'c']) variable.getChild(name).setString(name);
  expect(variable.renameChild('a', 'c')).toBe(false);
  // The name exists, so the copy takes the place of the old child, between b and c.
  variable.insertChild('a', load({ value: 7 }));
  expect(variable.getAllChildrenNames().toJSArray()).toEqual(['b', 'a', 'c']);

  variable.castTo('array');
  // From b, 7, c this makes 7, c, b; the insertion then gives 7, new, c, b.
  variable.moveChildInArray(0, 2);
  variable.insertAtIndex(load({ value: 'new' }), 1);
  const copy = new VariablesContainer().insert('Copy', variable, 0);
  // The container stored a copy, which must not notice this removal.
  variable.removeAtIndex(0);
  expect(
    copy
      .getAllChildrenArray()
      .toJSArray()
      .map((child) => child.getString()),
  ).toEqual(['7', 'new', 'c', 'b']);
  expect(copy.children.map((child) => child.name)).toEqual(['', '', '', '']);
});

test('a missing type is inferred from the value', () => {
  const types = [{ value: 1 }, { value: 'a' }, { value: true }, { children: [] }, {}].map((data) =>
    Variable.typeAsString(load(data).type),
  );
  expect(types).toEqual(['number', 'string', 'boolean', 'structure', 'string']);
});

test('a copy gets identifiers of its own only when asked', () => {
  const variables = new VariablesContainer();
  variables.insertNew('Score', 0).getChild('Best').setValue(1);
  variables.ensurePersistentUuids();
  const ids = ({ persistentUuid, children }: Variable): string[] => [
    persistentUuid,
    ...children.flatMap(ids),
  ];
  const score = variables.get('Score');
  const copy = score.clone();
  expect(ids(copy)).toEqual(ids(score));
  // Score and Best have two identifiers, and the reset copy has two others.
  expect(new Set([...ids(copy.resetPersistentUuid()), ...ids(score)]).size).toBe(4);
});
