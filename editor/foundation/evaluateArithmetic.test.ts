/*
 * Pins down the grammar of the evaluator in two tables: texts that give a number or NaN, and texts
 * that throw with a given message.
 */
import { expect, test } from 'vitest';
import { evaluateArithmetic } from './evaluateArithmetic';

// Here toBe compares like Object.is, so an expected NaN matches a NaN result, which === would not.
test.each([
  ['2+3*4', 14],
  ['(2 + 3) * 4', 20],
  ['2^3^2', 512],
  ['10-3-2', 5],
  ['-7%3', -1],
  ['3--2', 5],
  ['-2^2', 4],
  ['2^-1', 0.5],
  ['-(2+3)', -5],
  ['min(4, max(-1, .5))', 0.5],
  ['toDeg(PI/2)', 90],
  ['pi()*2', Math.PI * 2],
  ['max(1)', Number.NaN],
  ['2*', Number.NaN],
  ['', Number.NaN],
])('%s is %d', (text, result) => expect(evaluateArithmetic(text)).toBe(result));

test.each([
  ['sin(1,2)', 'Insufficient operators'],
  ['(2)(3)', 'Insufficient operators'],
  ['2*-(3)', "Consecutive operators: '*-'"],
  ['1,5', "Misplaced ','"],
  ['1..2', "Double '.' in number: '1..'"],
  ['12 3', "Space in number: '12 3'"],
  ['(2', 'Parentheses mismatch'],
  ['2)', 'Parentheses mismatch'],
  ['constructor', "Invalid characters: 'constructor'"],
])('%s fails', (text, message) => expect(() => evaluateArithmetic(text)).toThrow(message));
