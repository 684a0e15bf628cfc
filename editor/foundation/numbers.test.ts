import { expect, it } from 'vitest';
import { toPlainNumber } from './numbers';

it.each([
  ['0,5', '0.5'],
  ['-1,25', '-1.25'],
  ['１２．５', '12.5'],
  ['０，５', '0.5'],
  ['1,000,000', '1,000,000'],
  ['1,234.5', '1,234.5'],
  ['0.5', '0.5'],
])('reads %s as %s', (typed, plain) => expect(toPlainNumber(typed)).toBe(plain));
