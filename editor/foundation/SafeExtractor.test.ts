/*
 * Runs the property readers on one record that holds a value of each kind, and expects null
 * wherever the kind asked for is not the one found.
 */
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
  // The array does have an element at '0', but it doesn't count as a record, so the key is never
  // looked up.
  expect(SafeExtractor.extractNumberProperty([7], '0')).toBeNull();
  expect(SafeExtractor.extractStringProperty(null, 'text')).toBeNull();
});
