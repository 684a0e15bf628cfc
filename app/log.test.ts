import { mkdtempSync, readdirSync, readFileSync, rmSync, statSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { hideSecretsOfUrls, openLog } from './log';

test('the log has no part of a URL that gives access to what it leads to', () => {
  const folder = mkdtempSync(join(tmpdir(), 'log-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const file = join(folder, 'main.log');
  const { verbose } = openLog(file);
  verbose('Downloading https://user:secret@files.example/a/hero.png?token=secret&x=1 to /home/me/hero.png');
  verbose('Could not load', new Error('No page at kelvaro://open/game#secret'));
  verbose(`Could not show http://files.localhost:80/${'5ec7e7'.repeat(6)}/game/index.html:`, { port: 80 });
  const text = readFileSync(file, 'utf8');
  expect(text).toContain('Downloading https://files.example/a/hero.png?… to /home/me/hero.png');
  expect(text).toContain('kelvaro://open/game');
  expect(text).toContain('http://files.localhost:80/…/game/index.html: { port: 80 }');
  expect(text).not.toMatch(/secret|5ec7e7/);
});

test('a game that logs for days does not fill the disk', () => {
  const folder = mkdtempSync(join(tmpdir(), 'log-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const { verbose } = openLog(join(folder, 'main.log'));
  for (let line = 0; line < 50; line++) verbose(line, 'x'.repeat(100_000));
  const sizes = readdirSync(folder).map((name) => statSync(join(folder, name)).size);
  expect(sizes.reduce((sum, size) => sum + size)).toBeLessThan(2_500_000);
  expect(readFileSync(join(folder, 'main.log'), 'utf8')).toContain(' 49 xxx');
});

test('a long URL of a game that can not be shown does not freeze the process', { timeout: 10_000 }, () => {
  const address = `http://play.localhost/'${'A+'.repeat(120_000)}`;
  expect(hideSecretsOfUrls(address)).toBe(address);
});

test.runIf(process.getuid)('no other user can read the folder of the data that the log creates', () => {
  const folder = mkdtempSync(join(tmpdir(), 'log-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  openLog(join(folder, 'data', 'logs', 'main.log'));
  expect(statSync(join(folder, 'data')).mode & 0o777).toBe(0o700);
});
