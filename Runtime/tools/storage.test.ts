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

/** What events save is written when they have run. */
const endFrame = () => Promise.resolve();

test('what was read once is only parsed again when another page has changed it', async () => {
  writeNumber('Save', 'Score', -0);
  await endFrame();
  const parse = vi.spyOn(JSON, 'parse');
  writeNumber('Save', 'Lives', 3);
  await endFrame();
  expect([read('Score'), read('Lives')]).toEqual(['0', '3']);
  expect(parse).not.toHaveBeenCalled();
  await endFrame();
  localStorage.setItem('vnrt-storage-Save', '{"Lives":4}');
  expect([read('Score'), read('Lives')]).toEqual(['as before', '4']);
  expect(parse).toHaveBeenCalledOnce();
});

test('what is saved in a frame is written once, and without what is too large', async () => {
  const say = vi.spyOn(console, 'error').mockImplementation(() => {});
  const save = vi.fn();
  vi.stubGlobal('localStorage', makeStorage(new Map([['vnrt-storage-Save', '{"Lives":4}']]), save));
  for (let level = 1; level <= 100; level++) writeNumber('Save', `Level/${level}`, level);
  expect(read('Level/100')).toBe('100');
  await endFrame();
  expect(save).toHaveBeenCalledOnce();

  writeNumber('Save', 'Score', 5);
  writeString('Save', 'Lives', 'x'.repeat(50_000_000));
  writeNumber('Save', 'Level/1', 7);
  await endFrame();
  expect(say).toHaveBeenCalledOnce();
  expect(['Score', 'Lives', 'Level/1', 'Level/2'].map(read)).toEqual(['5', '4', '7', '2']);
});

test('where the page may store nothing, saved values last as long as it is open', async () => {
  const say = vi.spyOn(console, 'error').mockImplementation(() => {});
  vi.spyOn(globalThis, 'localStorage', 'get').mockImplementation(() => {
    throw new DOMException('The operation is insecure.', 'SecurityError');
  });
  for (const [name, level] of Object.entries({ Score: 3, Lives: 5 })) {
    writeNumber('Save', name, level);
    await endFrame();
  }
  expect(['Score', 'Lives'].map(read)).toEqual(['3', '5']);
  expect(say).toHaveBeenCalledOnce();
});

test('another game of the same site has storages of its own', () => {
  writeNumber('Save', 'Score', 5);
  setStorageOwner('another');
  expect(hasGroup('Save', 'Score')).toBe(false);
  setStorageOwner();
  expect(hasGroup('Save', 'Score')).toBe(true);
});
