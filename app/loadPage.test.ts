import { mkdirSync, mkdtempSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { registerVnideProtocol } from './loadPage';
import { createTestProcess } from './testing/RecordingShell';

test("the program's scheme gives scripts of the page folder, and nothing from outside it", async () => {
  const folder = mkdtempSync(join(tmpdir(), 'kelvaro-pages-'));
  const pageFolder = join(folder, 'www');
  mkdirSync(join(pageFolder, 'external'), { recursive: true });
  writeFileSync(join(pageFolder, 'external', 'a b.js'), 'script');
  writeFileSync(join(folder, 'secret.js'), 'secret');
  const { shell, log, logged } = createTestProcess();
  registerVnideProtocol({ shell, log, pageFolder });
  const read = async (rest: string) => {
    const answer = await shell.schemes.get('vnide')!(rest, { method: 'GET', referrer: '' });
    expect(answer.headers.get('content-type')).toBe('text/javascript');
    return answer.text();
  };
  expect(await read('external/a%20b.js?version=1')).toBe('script');
  for (const outside of ['../secret.js', '..%2Fsecret.js', '/etc/passwd', 'external/../../secret.js', '%'])
    expect(await read(outside)).toBe('');
  expect(logged).toHaveLength(5);
});
