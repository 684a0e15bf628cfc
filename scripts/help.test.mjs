/*
 * Compares the help text with the command table and the argument parser, so that neither gains a
 * name that users can't look up.
 */
import { createCoreLibrary } from '@core/initialize';
import { expect, test } from 'vitest';
import { parseVarnothArgs } from '../app/commandLine/parseVarnothArgs';
import { help } from './help.mjs';

test('the help names every flag and command', async () => {
  // Set before the import below, for modules that read the global while they load.
  globalThis.vn = createCoreLibrary();
  const { cliCommands } = await import('@editor/editor-functions/commandLine/cliCommands');
  // Without arguments, the parser's result must still have a key for each flag.
  const { _, ...flags } = parseVarnothArgs([]);
  // That one is what --mcp stands for.
  const commands = Object.keys(cliCommands).filter((name) => name !== 'SERVE_MCP');
  const names = [...commands, ...Object.keys(flags).map((flag) => `--${flag}`)];
  // Comparing the missing names with an empty list makes a failure show them.
  expect(names.filter((name) => !help.includes(name))).toEqual([]);
});
