// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { setStorageOwner } from '../game/storageKeys';
import { makeStorage } from '../sandbox/makeStorage';
import { Variable } from '../variables/Variable';
import { clear, deleteGroup, hasGroup, readNumber, readString, writeNumber, writeString } from './storage';

beforeEach(() => localStorage.clear());
afterEach(() => {
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

const read = (path: string): string => {
  const variable = new Variable({ type: 'string', value: 'as before' });
  readString('Save', path, variable);
  return variable.getAsString();
};

test('saved values are found under their path, until they are deleted', () => {
  writeNumber('Save', 'Player/Score', 12);
  writeString('Save', 'Player/Name', 'Ada');
  expect([read('Player/Score'), read('Player/Name'), read('Player/Age'), read('Player')]).toEqual([
    '12',
    'Ada',
    'as before',
    'as before',
  ]);
  deleteGroup('Save', 'Player/Name');
  expect([hasGroup('Save', 'Player/Name'), hasGroup('Save', 'Player')]).toEqual([false, true]);
  // What isn't there leaves all as it was.
  deleteGroup('Save', 'Player/Score/Best');
  deleteGroup('Save', 'Slot/Name');
  expect([read('Player/Score'), hasGroup('Save', 'Slot')]).toEqual(['12', false]);
  clear('Save');
  expect(hasGroup('Save', 'Player')).toBe(false);
});

test('a group can have a value beside what is in it, whichever was saved first', () => {
  writeNumber('Save', 'Level', 3);
  writeNumber('Save', 'Level/Time', 12);
  expect([read('Level'), read('Level/Time')]).toEqual(['3', '12']);
  writeString('Save', 'Level', 'won');
  expect([read('Level'), read('Level/Time')]).toEqual(['won', '12']);
  deleteGroup('Save', 'Level/Time');
  expect([read('Level'), read('Level/Time')]).toEqual(['won', 'as before']);

  // This isn't stored as a number.
  writeNumber('Save', 'Best', Number.POSITIVE_INFINITY);
  expect(read('Best')).toBe('as before');
  writeNumber('Save', 'Best', 7);
  expect(read('Best')).toBe('7');
});

test('Object.prototype member names are ordinary keys', () => {
  expect(hasGroup('Save', 'constructor')).toBe(false);
  writeNumber('Save', '__proto__/polluted', 1);
  expect(hasGroup('Save', '__proto__/polluted')).toBe(true);
  expect('polluted' in {}).toBe(false);
});

test('a damaged storage counts as empty and can be written again', () => {
  const say = vi.spyOn(console, 'error').mockImplementation(() => {});
  localStorage.setItem('vnrt-storage-Save', '{"Player":');
  const lives = new Variable({ type: 'number', value: 3 });
  readNumber('Save', 'Lives', lives);
  expect(lives.getAsNumber()).toBe(3);
  expect(say).toHaveBeenCalledOnce();
  writeNumber('Save', 'Lives', 5);
  readNumber('Save', 'Lives', lives);
  expect(lives.getAsNumber()).toBe(5);
});

test('what was read once is only parsed again when another page has changed it, and a save that fails changes nothing', () => {
  const say = vi.spyOn(console, 'error').mockImplementation(() => {});
  writeNumber('Save', 'Score', -0);
  const parse = vi.spyOn(JSON, 'parse');
  writeNumber('Save', 'Lives', 3);
  expect([read('Score'), read('Lives')]).toEqual(['0', '3']);
  expect(parse).not.toHaveBeenCalled();
  localStorage.setItem('vnrt-storage-Save', '{"Lives":4}');
  expect([read('Score'), read('Lives')]).toEqual(['as before', '4']);
  expect(parse).toHaveBeenCalledOnce();

  vi.stubGlobal(
    'localStorage',
    makeStorage(new Map([['vnrt-storage-Save', '{"Lives":4}']]), () => {}),
  );
  writeString('Save', 'Lives', 'x'.repeat(50_000_000));
  expect(say).toHaveBeenCalledOnce();
  expect(read('Lives')).toBe('4');
});

test('another game of the same site has storages of its own', () => {
  writeNumber('Save', 'Score', 5);
  setStorageOwner('another');
  expect(hasGroup('Save', 'Score')).toBe(false);
  setStorageOwner();
  expect(hasGroup('Save', 'Score')).toBe(true);
});
