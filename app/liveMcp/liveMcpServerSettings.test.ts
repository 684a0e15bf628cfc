/*
 * Checks in a temporary folder what the settings store makes of a missing file and of one with
 * unusable values.
 */
import { mkdtempSync, readFileSync, statSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { makeLiveMcpServerSettingsStore } from './liveMcpServerSettings';

test('a key is generated once, is readable only by the owner, and a short one is replaced', () => {
  const folder = mkdtempSync(join(tmpdir(), 'kelvaro-mcp-'));
  const path = join(folder, 'mcp-live-server.json');
  const store = makeLiveMcpServerSettingsStore(folder);
  const first = store.read();
  // 32 random bytes make 64 hexadecimal digits.
  expect(first).toEqual({ enabled: false, port: 52520, token: expect.stringMatching(/^[0-9a-f]{64}$/) });
  expect(store.read()).toEqual(first);
  // The mask leaves only the permission bits of the mode.
  expect(statSync(path).mode & 0o777).toBe(0o600);

  // Each value is of the wrong kind: 1 is taken as true, the negative port gives way to the
  // default, and the five characters are too short for a key.
  writeFileSync(path, JSON.stringify({ enabled: 1, port: -5, token: 'short' }));
  const renewed = store.read();
  expect(renewed).toMatchObject({ enabled: true, port: 52520 });
  expect(renewed.token).toHaveLength(64);
  expect(JSON.parse(readFileSync(path, 'utf8')).token).toBe(renewed.token);
});
