/*
 * Pins down how a command line becomes an arguments object: first the defaults of an empty one,
 * then a table of single cases.
 */
import { expect, test } from 'vitest';
import { parseVarnothArgs } from './parseVarnothArgs';

test('flags that are left out', () => {
  // The null differs from false: it shows that the flag was not given. Text and number flags are
  // absent altogether.
  expect(parseVarnothArgs([])).toEqual({
    _: [],
    'dev-tools': false,
    'disable-update-check': false,
    'keep-open': false,
    'block-on-diagnostic-errors': null,
    json: false,
    'dry-run': false,
    'read-only': false,
    mcp: false,
    show: false,
  });
});

// Unknown switches are dropped before values are assigned. In the row with
// "--allow-file-access-from-files", "a.json" therefore becomes the value of "--cmd-args" and no
// positional argument is left.
test.each([
  [['game.json', '--run-command', 'EXPORT'], { _: ['game.json'], 'run-command': 'EXPORT' }],
  [['--run-command=EXPORT', 'game.json'], { _: ['game.json'], 'run-command': 'EXPORT' }],
  [['--json', 'game.json'], { _: ['game.json'], json: true }],
  [['--json=false', '--mcp=true'], { json: false, mcp: true }],
  [['--no-block-on-diagnostic-errors'], { 'block-on-diagnostic-errors': false }],
  [['--cmd-args', '--allow-file-access-from-files', 'a.json'], { 'cmd-args': 'a.json', _: [] }],
  [['--cmd-args', 'a.json', '--cmd-args', '-', '--cmd-args={}'], { 'cmd-args': ['a.json', '-', '{}'] }],
  [['--cmd-args', '--json'], { 'cmd-args': '', json: true }],
  [['--other', 'value', '--other=x', '--no-other'], { _: ['value'] }],
  [['--timeout-ms', '5000'], { 'timeout-ms': 5000 }],
  [['--dev-tools', 'kelvaro://open?template=a'], { 'dev-tools': true, _: ['kelvaro://open?template=a'] }],
  [['kelvaro://open', 'a.json', '--json', '--run-command=EXPORT'], { _: ['kelvaro://open'], json: false }],
])('%j', (commandLine, expected) => {
  // Only the listed keys are compared; the other defaults may be present.
  expect(parseVarnothArgs(commandLine)).toMatchObject(expected);
});
