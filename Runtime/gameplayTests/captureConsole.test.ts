import { expect, test, vi } from 'vitest';
import { captureConsole } from './captureConsole';

test('any value can be logged while the console is captured, also non-JSON ones', () => {
  const original = vi.spyOn(console, 'log').mockImplementation(() => {});
  const said: string[] = [];
  const end = captureConsole(({ message }) => said.push(message));
  const loop: { self?: object } = {};
  loop.self = loop;
  console.log('Score', 3, undefined, { lives: 2 }, new Error('Oh'));
  console.log(loop, 10n);
  console.log('Jumping failed: no legs', new Error('no legs'));
  console.log('x'.repeat(1_000_000));
  end();
  expect(said.pop()).toHaveLength(10_001);
  console.log('unheard');
  expect(said).toEqual(['Score 3 undefined {"lives":2} Oh', '[object Object] 10', 'Jumping failed: no legs']);
  expect(original).toHaveBeenCalledTimes(5);
});
