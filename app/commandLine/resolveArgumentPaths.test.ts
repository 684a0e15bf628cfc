/*
 * Checks which values are made absolute against the working directory "/games" and which, such as
 * URLs, data and "-", pass unchanged.
 */
import { resolve } from 'node:path';
import { expect, test } from 'vitest';
import { parseVarnothArgs } from './parseVarnothArgs';
import { resolveArgumentPaths } from './resolveArgumentPaths';

test.each([
  ['game.json', resolve('/games/game.json')],
  ['../other/game.json', resolve('/other/game.json')],
  [' a.json ', resolve('/games/a.json')],
  ['https://example.test/game.json', 'https://example.test/game.json'],
  ['kelvaro://open', 'kelvaro://open'],
  ['-', '-'],
  [' {"name": "Player"}', ' {"name": "Player"}'],
  ['["a"]', '["a"]'],
  ['', ''],
])('%j', (value, expected) => {
  // The form with "=" ties even an empty value to its flag.
  const args = parseVarnothArgs([`--cmd-args=${value}`, `--results-path=${value}`]);
  const resolved = resolveArgumentPaths({ ...args, _: [value] }, '/games');
  expect(resolved._).toEqual([expected]);
  // A single value also comes back as a list.
  expect(resolved['cmd-args']).toEqual([expected]);
});
