/*
 * Gives getPlan one whole task among broken ones and expects just that one back.
 */
import { expect, it } from 'vitest';
import { getPlan } from './aiRequest';

it('reads only tasks that can be shown from a plan', () => {
  const task = { id: '1', title: 'Draw the hero', status: 'pending' };
  // In turn: no object, bare text, a title that isn't text, an unknown status.
  const unreadable = [null, 'Draw', { ...task, title: { en: 'Draw' } }, { ...task, status: 'maybe' }];
  const output = JSON.stringify({ plan: { tasks: [...unreadable, task] } });
  expect(getPlan({ type: 'function_call_output', call_id: 'a', output })).toEqual({ tasks: [task] });
});
