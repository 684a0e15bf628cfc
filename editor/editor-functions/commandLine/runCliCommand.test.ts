/*
 * Checks that a command gives up with status 1, and leaves the newly opened project as it was,
 * when the user switches projects while it waits. Each case names a command, its arguments and the
 * moment of the switch. The fake host and file system swap the open project at that moment, and
 * the real runCliCommand has to notice.
 */
import type { Project } from '@core/library';
import { serializeToJSON } from '@editor/project/serialization/serialization';
import { afterEach, expect, it, vi } from 'vitest';
import { extensionsState, makeToolProject } from '../testing/callTool';
import { makeTestHost } from '../testing/makeTestHost';
import type { CliContext } from './CliContext';
import { runCliCommand } from './runCliCommand';

afterEach(() => vi.restoreAllMocks());

const addVariable = {
  name: 'add_or_edit_variable',
  arguments: { variable_name_or_path: 'Score', variable_scope: 'global', value: '1' },
};

// Inline JSON needs no file, so its switch comes during loading, while "calls.json" lets it happen
// during the read.
it.each([
  ['SAVE_PROJECT', [], 'loading'],
  ['RUN_EDITOR_FUNCTIONS', [JSON.stringify(addVariable)], 'loading'],
  ['RUN_EDITOR_FUNCTIONS', ['calls.json'], 'reading'],
  ['IMPORT_EXTENSION_AND_SAVE', ['Kit.json'], 'importing'],
])('%s %j leaves a project alone that the user opens while it is %s', async (name, commandArgs, moment) => {
  const project = makeToolProject();
  const other = makeToolProject();
  const before = serializeToJSON(other);
  const testHost = makeTestHost(project);
  // The swap happens before the promise resolves, so the waiting command resumes with the other
  // project open. At other moments the result just passes through.
  const openOther = async <Result>(when: string, result: Result) => {
    if (when === moment) testHost.project = other;
    return result;
  };
  const host = {
    ...testHost,
    // Reads testHost anew each time, because the spread copied its `project` before the swap.
    getProject: (): Project | null => testHost.project,
    getExtensions: () => ({
      ...extensionsState,
      ensureLoadFinished: () => openOther('loading', undefined),
      getIncludeFileHashs: () => ({}),
    }),
    // Returns a name, or the command would stop at its check for an empty import instead.
    importExtensions: () => openOther('importing', ['Kit']),
    launchCommand: vi.fn(async () => {}),
  };
  const context = {
    host,
    project,
    commandArgs,
    flags: {},
    isRunInOpenedEditor: true,
    desktop: {
      path: { resolve: (path: string) => path },
      fs: {
        promises: {
          findMissing: async () => [],
          readText: () => openOther('reading', JSON.stringify(addVariable)),
        },
      },
    },
  } as unknown as CliContext;
  const log = vi.spyOn(console, 'error').mockReturnValue();
  expect(await runCliCommand(name, context)).toBe(1);
  expect(log.mock.calls.join()).toContain('was closed in the editor');
  // SAVE_PROJECT isn't in cliCommands, so it would reach launchCommand if nothing stopped it.
  expect([host.saveProject, host.launchCommand].map(({ mock }) => mock.calls.length)).toEqual([0, 0]);
  expect(serializeToJSON(other)).toBe(before);
});
