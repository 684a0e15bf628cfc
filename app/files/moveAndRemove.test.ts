import { mkdtempSync, readdirSync, readFileSync, renameSync } from 'node:fs';
import * as fs from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, expect, test, vi } from 'vitest';
import { writeAtOnce } from './moveAndRemove';
import { replaceFile } from './replaceFile';
import { replaceTogether } from './replaceTogether';

vi.mock('node:fs/promises', async (importOriginal) => {
  const actual = await importOriginal<typeof fs>();
  return { ...actual, rename: vi.fn(actual.rename), rm: vi.fn(actual.rm) };
});
vi.mock('node:fs', async (importOriginal) => {
  const actual = await importOriginal<typeof import('node:fs')>();
  return { ...actual, renameSync: vi.fn(actual.renameSync) };
});
const { rename, rm } = await vi.importActual<typeof fs>('node:fs/promises');
type Change = (...args: unknown[]) => Promise<void>;
const changes = { rename: [fs.rename, rename], rm: [fs.rm, rm] } as Record<string, [Change, Change]>;

/** The next calls find the file in use, as on Windows while an antivirus program reads it. */
function fail(name: 'rename' | 'rm', code: string, times: number): void {
  vi.spyOn(process, 'platform', 'get').mockReturnValue('win32');
  let left = times;
  const [mocked, run] = changes[name]!;
  vi.mocked(mocked).mockImplementation(async (...args) => {
    if (left-- > 0) throw Object.assign(new Error(code), { code });
    return run(...args);
  });
}

const folder = mkdtempSync(join(tmpdir(), 'kelvaro-busy-'));
const file = join(folder, 'game.json');
const save = (content: string, removed: string[] = []) =>
  replaceTogether(file, { files: [{ path: file, content }], removed });

afterEach(() => void vi.restoreAllMocks());

test.each(['EPERM', 'EACCES', 'EBUSY'])('a file that is in use for a moment (%s) is saved', async (code) => {
  fail('rename', code, 4);
  await save(code);
  fail('rename', code, 2);
  await replaceFile(join(folder, 'picture'), (picture) => picture.writeFile(code));
  expect(readFileSync(file, 'utf8') + readFileSync(join(folder, 'picture'), 'utf8')).toBe(code + code);
  vi.mocked(renameSync).mockImplementationOnce(() => {
    throw Object.assign(new Error(code), { code });
  });
  writeAtOnce(join(folder, 'picture'), 'settings');
  expect(readFileSync(join(folder, 'picture'), 'utf8')).toBe('settings');
});

test('a save whose clean-up fails has succeeded, and the next one cleans up', async () => {
  fail('rm', 'EBUSY', Number.POSITIVE_INFINITY);
  await save('saved');
  expect(readFileSync(file, 'utf8')).toBe('saved');
  expect(readdirSync(folder)).toContain('game.json.saved');
  fail('rm', 'EBUSY', 0);
  await save('again');
  expect(readdirSync(folder).sort()).toEqual(['game.json', 'picture']);
});
