/*
 * Checks which browser findBrowser prefers, with empty executables in temporary folders.
 */
import { mkdtempSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { delimiter, join } from 'node:path';
import { afterEach, expect, test, vi } from 'vitest';
import { findBrowser } from './browser.mjs';

afterEach(() => void vi.unstubAllEnvs());

test.runIf(process.platform === 'linux')('Chrome comes before a Chromium, which may be a snap', () => {
  // Chromium's folder comes first in PATH, so Chrome can win only because names are tried before
  // folders.
  const places = ['chromium', 'google-chrome'].map((name) => {
    const folder = mkdtempSync(join(tmpdir(), 'kelvaro-path-'));
    writeFileSync(join(folder, name), '', { mode: 0o755 });
    return folder;
  });
  vi.stubEnv('KELVARO_BROWSER', '');
  vi.stubEnv('PATH', places.join(delimiter));
  expect(findBrowser()).toMatch(/google-chrome$/);
  // A chosen path that doesn't exist gives null, though PATH still has both.
  vi.stubEnv('KELVARO_BROWSER', join(tmpdir(), 'missing'));
  expect(findBrowser()).toBeNull();
});
