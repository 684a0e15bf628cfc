import '../testing/callTool';
import { expect, it } from 'vitest';
import { getVariableJsonValue } from '../eventScript/writeEventScript';
import { findVariableAtPath, removeVariableAtPath, setVariableAtPath } from './variablePaths';

it.each([
  ['a . b[2]', null, '1.5', '{"b":["","",1.5]}'],
  ['a', null, '[1, {"x": null}]', '[1,{"x":"null"}]'],
  ['a', 'String', '[1]', '"[1]"'],
  ['a[0]b', 'boolean', 'yes', '[{"b":false}]'],
  ['a', null, 'Infinity', '"Infinity"'],
  // The tiles of a level: a number would keep 16 digits.
  ['a', null, '00220022002211112222', '"00220022002211112222"'],
])('sets %s as %s to %s', (path, type, value, expected) => {
  const variables = new vn.VariablesContainer();
  const { variable, addedNewVariable } = setVariableAtPath(path, type, variables, value);
  expect([getVariableJsonValue(variables.get('a')), addedNewVariable]).toEqual([expected, true]);
  expect(findVariableAtPath(path, variables)).toBe(variable);
  expect([1, 2].map(() => removeVariableAtPath(path, variables).removed)).toEqual([true, false]);
});

it.each([
  ['a[x]', '1', 'Content of the index is invalid'],
  ['a[1e1]', '1', 'Content of the index is invalid'],
  ['a[1', '1', 'Improperly formatted'],
  ['[0]', '1', 'must start with a property name'],
  ['a.b[-1]', '1', 'out of range'],
  ['a[999999999]', '1', 'out of range'],
  [`a${'.b'.repeat(101)}`, '1', 'more than 100 levels'],
  ['a', ' ', 'is not a valid number'],
  ['High score', '1', 'Call it "High_score"'],
])('refuses to set %s to the number %j', (path, value, message) => {
  const variables = new vn.VariablesContainer();
  expect(() => setVariableAtPath(path, 'number', variables, value)).toThrow(message);
  expect(variables.count()).toBe(0);
});

it.each([
  ['[1, {"x": -1e999}]', 'too large'],
  ['['.repeat(3000) + ']'.repeat(3000), 'more than 100 levels'],
])('refuses the collection %.20s, which a project file could not hold', (value, message) => {
  const variables = new vn.VariablesContainer();
  expect(() => setVariableAtPath('a', null, variables, value)).toThrow(message);
  expect(variables.count()).toBe(0);
});

it('converts arrays to structures and back, but keeps named fields', () => {
  const variables = new vn.VariablesContainer();
  const set = (path: string, value: string) => {
    const { convertedArray } = setVariableAtPath(path, null, variables, value);
    return [getVariableJsonValue(variables.get('Bag')), convertedArray];
  };
  set('Bag', '["Sword"]');
  expect(set('Bag.1', 'Axe')).toEqual(['{"0":"Sword","1":"Axe"}', true]);
  expect(set('Bag[1]', 'Bow')).toEqual(['["Sword","Bow"]', false]);
  set('Bag.Size', '2');
  expect(() => set('Bag[0]', 'Axe')).toThrow('Use a field\'s name, such as ".0"');
  expect(getVariableJsonValue(variables.get('Bag'))).toBe('{"0":"Sword","1":"Bow","Size":2}');
});
