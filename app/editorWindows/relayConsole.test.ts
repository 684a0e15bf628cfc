/*
 * Feeds console messages to relayConsole through a test window and collects what it writes, then
 * checks the colour that getThemeBackgroundColor reads from a features string.
 */
import { expect, test } from 'vitest';
import { createTestProcess } from '../testing/RecordingShell';
import { getThemeBackgroundColor } from './EditorWindows';
import { relayConsole } from './relayConsole';

// With json, level 1 goes to the error stream too, so the output stays empty.
test.each([
  [
    { json: false, mcp: false },
    ['[renderer:info] ready\n'],
    ['[renderer:warning] slow\n', '[renderer:error] bad\n'],
  ],
  [
    { json: true, mcp: false },
    [],
    ['[renderer:info] ready\n', '[renderer:warning] slow\n', '[renderer:error] bad\n'],
  ],
])('with %j', (args, expectedOutput, expectedErrors) => {
  const window = createTestProcess().shell.windows.create();
  const [output, errors]: string[][] = [[], []];
  const writeTo = (lines: string[] = []) => ({
    write: (line: string | Uint8Array) => lines.push(String(line)) > 0,
  });
  relayConsole(window, args, { stdout: writeTo(output), stderr: writeTo(errors) });
  // Level 0, a leading %c and an existing mark each suppress a line, so six messages give three.
  for (const [level, text] of [
    [0, 'detail'],
    [1, 'ready'],
    [1, '%cdecorated'],
    [1, 'seen [renderer:info] before'],
    [2, 'slow'],
    [3, 'bad'],
  ] as const)
    window.pageEvents.emit('console-message', { level, text });
  expect([output, errors]).toEqual([expectedOutput, expectedErrors]);
});

// The third case ends in a broken escape: decodeURIComponent throws, and #000 is returned.
test.each([
  ['width=300,themeBackgroundColor=%23282828,height=200', '#282828'],
  ['themeBackgroundColor=%23fff', '#fff'],
  ['themeBackgroundColor=%E0%A4%A', '#000'],
  ['width=300', '#000'],
])('the features "%s" ask for the background %s', (features, color) => {
  expect(getThemeBackgroundColor(features)).toBe(color);
});
