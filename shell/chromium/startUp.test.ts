/** The browsers that people have, simulated by scripts. */
import { existsSync, mkdtempSync, readFileSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test, vi } from 'vitest';
import type { FolderLock } from '../system/FolderLock';
import { BrowserProcess } from './BrowserProcess';
import { getProfilesFolder } from './profiles';

const folder = mkdtempSync(join(tmpdir(), 'kelvaro-browsers-'));
function writeScript(name: string, script: string): string {
  writeFileSync(join(folder, name), `#!/bin/sh\n${script}\n`, { mode: 0o755 });
  return join(folder, name);
}

const start = (program: string) =>
  BrowserProcess.start(
    {
      program,
      applicationName: 'Kelvaro',
      profile: folder,
      lock: { release() {} } as Partial<FolderLock> as FolderLock,
      isHeadless: true,
      hostRule: '',
    },
    'about:blank',
    { onPage() {}, onPageChanged() {}, onPageCrashed() {}, onPageClosed() {}, onExit() {} },
  );

test.each([
  ['missing', null, 'missing could not be started'],
  ['broken', 'echo "error while loading libnss3.so" >&2; exit 127', 'libnss3.so'],
  ['confined', 'echo "FATAL: No usable sandbox!" >&2; exit 1', 'KELVARO_NO_SANDBOX=1'],
  ['locked', 'echo "The profile appears to be in use by another process" >&2; exit 21', 'SingletonLock'],
])('a browser that is %s is explained', async (name, script, text) => {
  const program = script === null ? join(folder, name) : writeScript(name, script);
  await expect(start(program)).rejects.toThrow(text);
});

test('a browser that never answers is given up', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  const started = start(writeScript('silent', 'exec sleep 1000'));
  const refused = expect(started).rejects.toThrow('may forbid remote debugging');
  await vi.advanceTimersByTimeAsync(60_000);
  vi.useRealTimers();
  await refused;
});

test('a browser waits for the former one, which flushes its storage after its app was killed', async () => {
  const notes = join(folder, 'notes');
  const program = writeScript('flushing', `echo starts >> ${notes}; sleep 0.5; echo ends >> ${notes}`);
  const former = start(program);
  await expect.poll(() => existsSync(notes)).toBe(true);
  await Promise.allSettled([former, start(program)]);
  expect(readFileSync(notes, 'utf8').split('\n')).toEqual(['starts', 'ends', 'starts', 'ends', '']);
});

test('a snap keeps its profiles where it can write', () => {
  const wrapper = writeScript('chromium-browser', 'exec /snap/bin/chromium "$@"');
  for (const program of ['/snap/bin/chromium', wrapper])
    expect(getProfilesFolder(program, '/home/ada/.config/Kelvaro', '/home/ada')).toMatch(
      /^\/home\/ada\/snap\/chromium\/common\/kelvaro-\w+$/,
    );
  const other = writeScript('chrome', 'exec /opt/chrome "$@"');
  expect(getProfilesFolder(other, '/data')).toBe(join('/data', 'partitions'));
});
