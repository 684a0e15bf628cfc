import { expect, it } from 'vitest';
import { removeDigitGroups, toPlainNumber } from './numbers';

it.each([
  ['0,5', '0.5'],
  ['-1,25', '-1.25'],
  ['１２．５', '12.5'],
  ['０，５', '0.5'],
  ['1,000,000', '1,000,000'],
  ['1,234.5', '1,234.5'],
  ['0.5', '0.5'],
])('reads %s as %s', (typed, plain) => expect(toPlainNumber(typed)).toBe(plain));

it.each([
  ['1,250', 'en', '1250'],
  ['-1,234,567.8', 'en', '-1234567.8'],
  ['1,250', 'de', '1,250'],
  ['0,125', 'en', '0,125'],
  ['1,25', 'en', '1,25'],
])('pastes %s, in the language "%s", as %s', (pasted, locale, number) =>
  expect(removeDigitGroups(pasted, locale)).toBe(number),
);
