import { expect, it } from 'vitest';
import { SafeExtractor } from './SafeExtractor';

it('returns null for a value of an unexpected type', () => {
  const record = { number: 1, text: 'a', flag: false, list: ['a', 2, 'b'], record: {} };
  expect(SafeExtractor.extractNumberProperty(record, 'number')).toBe(1);
  expect(SafeExtractor.extractStringProperty(record, 'number')).toBeNull();
  expect(SafeExtractor.extractBooleanProperty(record, 'flag')).toBe(false);
  expect(SafeExtractor.extractStringArrayProperty(record, 'list')).toEqual(['a', 'b']);
  expect(SafeExtractor.extractObjectProperty(record, 'list')).toBeNull();
  expect(SafeExtractor.extractArrayProperty(record, 'record')).toBeNull();
  expect(SafeExtractor.extractNumberOrStringOrBooleanProperty(record, 'record')).toBeNull();
  expect(SafeExtractor.extractNumberProperty([7], '0')).toBeNull();
  expect(SafeExtractor.extractStringProperty(null, 'text')).toBeNull();
});

it.each([
  ['10, 20', [10, 20]],
  ['1,2,x', [1, 2]],
  [' ,2', [0, 2]],
  ['1,', null],
  ['1,abc', null],
  ['1,Infinity', null],
  ['1', null],
  [12, null],
])('reads two numbers of %j', (text, numbers) => {
  expect(SafeExtractor.parseCommaSeparatedTwoFiniteNumbers(text)).toEqual(numbers);
});
