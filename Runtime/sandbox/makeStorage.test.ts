// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import { deleteSave, listSaves, readSave, writeSave } from '../Extensions/SaveState/internal/saveStorage';
import { makeStorage } from './makeStorage';

afterEach(() => vi.unstubAllGlobals());

test('it works like localStorage, and tells what changes', () => {
  const save = vi.fn();
  const storage = makeStorage(new Map([['old', '1']]), save);
  storage.setItem('score', 7 as never);
  storage['lives'] = '3';
  expect([storage.length, storage.getItem('score'), storage['lives'], storage.getItem('none')]).toEqual([
    3,
    '7',
    '3',
    null,
  ]);
  expect([Object.keys(storage), storage.key(0), 'old' in storage]).toEqual([
    ['old', 'score', 'lives'],
    'old',
    true,
  ]);
  expect(() => storage.setItem('large', 'x'.repeat(60_000_000))).toThrow(/quota/);
  delete storage['lives'];
  storage.clear();
  expect(storage.length).toBe(0);
  expect(save.mock.calls).toEqual([
    ['score', '7'],
    ['lives', '3'],
    ['lives', null],
    ['old', null],
    ['score', null],
  ]);
});

test('saved games go there where the page has no databases', async () => {
  vi.stubGlobal(
    'localStorage',
    makeStorage(new Map([['other', '{}']]), () => {}),
  );
  const open = () => {
    throw new DOMException('The page has an opaque origin.', 'SecurityError');
  };
  vi.stubGlobal('indexedDB', { open });
  await writeSave('Slot 1', 'first');
  await writeSave('Slot 1', 'second');
  await writeSave('Slot 2', 'third');
  expect(await readSave('Slot 1')).toBe('second');
  await deleteSave('Slot 2');
  expect((await listSaves()).map(({ name }) => name)).toEqual(['Slot 1']);
  await expect(readSave('Slot 2')).rejects.toThrow('no save');
});
