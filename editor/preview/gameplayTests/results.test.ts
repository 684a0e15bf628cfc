/*
 * Checks that readGameplayTestResult brings what a game sends to the expected types and lengths.
 */
import { expect, test } from 'vitest';
import { readGameplayTestResult } from './results';

test('what a game reports at length is shortened', () => {
  const message = 'x'.repeat(1_000_000);
  const { assertions, errors, consoleLogs, eventLog } = readGameplayTestResult('Test', {
    assertions: [{ passed: true, message }],
    errors: [message],
    consoleLogs: [{ level: 'log', message }],
    eventLog: [{ frame: message, event: message }],
  });
  const texts = [assertions[0]!.message, errors[0]!, consoleLogs[0]!.message, eventLog[0]!.event];
  // toText keeps longestText + 1 characters, so a cut text is one longer than the limit of 10000.
  expect(texts.map(({ length }) => length)).toEqual(Array(4).fill(10_001));
  // A frame that is no finite number becomes 0.
  expect(eventLog[0]!.frame).toBe(0);
});

test('empty entries that a game reports are left out', () => {
  const hero = { name: 'Hero' };
  const read = (finalState: unknown) => readGameplayTestResult('Test', { finalState }).finalState;
  expect(read({ time: 2, objects: [null, hero] })).toEqual({ time: 2, objects: [hero] });
  // A final state that is no object is dropped as a whole.
  expect(read('lost')).toBeNull();
});
