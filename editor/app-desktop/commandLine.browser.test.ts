/*
 * Runs commands of the command line on a project file in a new folder, and checks their status,
 * their output and what ends up in the file. Before each test a project with three gameplay tests
 * is written; a test that needs another project writes its own and points `file` to it. In the
 * last test an editor already has the project open, so the command runs there and the file has to
 * stay as it was.
 */
import { existsSync, mkdtempSync, readFileSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { makeToolProject } from '@editor/editor-functions/testing/callTool';
import { beforeEach, expect, test } from 'vitest';
import { writeProjectFile } from './testing/connectAgent';
import { openDesktopEditor } from './testing/openDesktopEditor';
import { runCommand } from './testing/runCommand';

let folder: string;
let file: string;
/**
 * Reads `folder` and `file` when called, so a test that assigns another `file` redirects the
 * commands after it.
 */
const run = (command: string, flags?: string[], input?: string) =>
  runCommand(folder, file, command, flags, input);
/**
 * The raw text, so that comparing it shows any write that changed the file.
 */
const readProject = () => readFileSync(file, 'utf8');

/**
 * The new name is easy to find in the saved file, which tells whether a change was written.
 */
const rename = (test_name: string) => ({
  scope: { type: 'project' },
  changes: [{ test_name, changed_properties: [{ property_name: 'name', new_value: 'Renamed' }] }],
});
/**
 * Gives one call for each name, in that order. A name without a test, such as 'Nope', makes a call
 * that fails.
 */
const toCalls = (...testNames: string[]) =>
  JSON.stringify(testNames.map((name) => ({ name: 'change_gameplay_tests', arguments: rename(name) })));

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'kelvaro-commands-'));
  const project = makeToolProject();
  // One test fails on purpose. MyPlayerJumps contains "Player" but doesn't begin with it, so it
  // shows whether a pattern matches from the start. Each is inserted at 0, so the project has them
  // in reverse: MyPlayerJumps, PlayerFalls, PlayerJumps.
  for (const [name, isPassed] of Object.entries({
    PlayerJumps: true,
    PlayerFalls: false,
    MyPlayerJumps: true,
  }))
    project
      .getTests()
      .insertNewTest(name, 0)
      .setSource(`await harness.playFrames(2); harness.assert(${isPassed}, 'It holds');`);
  file = writeProjectFile(folder, project);
});

test('editor functions are only saved when that is allowed, and a failure ends the run', async () => {
  const before = readProject();
  const readOnly = await run('RUN_EDITOR_FUNCTIONS', ['--read-only', '--cmd-args', toCalls('PlayerJumps')]);
  expect(readOnly).toMatchObject({ status: 1, errors: expect.stringContaining('which --read-only forbids') });

  const script = `await change_gameplay_tests(${JSON.stringify(rename('PlayerJumps'))});`;
  // '-' in place of the arguments has the command read them from its input, here the script.
  const dryRun = await run('RUN_EDITOR_SCRIPT', ['--json', '--dry-run', '--cmd-args', '-'], script);
  expect(JSON.parse(dryRun.output)).toMatchObject({
    success: true,
    didModifyProject: true,
    savedProject: false,
  });
  // The dry run reports a change and succeeds, yet the file is the same as before both runs.
  expect([dryRun.status, readProject()]).toEqual([0, before]);

  // The first call works, the second fails, and the third is the one counted as not run. What the
  // first did is saved all the same.
  const failed = await run('RUN_EDITOR_FUNCTIONS', [
    '--json',
    '--cmd-args',
    toCalls('PlayerJumps', 'Nope', 'PlayerFalls'),
  ]);
  expect(failed).toMatchObject({
    status: 1,
    errors: expect.stringContaining('failed (1 following call(s) not run).'),
  });
  expect(JSON.parse(failed.output).savedProject).toBe(true);
  expect(readProject()).toContain('"Renamed"');
});

test('gameplay tests run by pattern, and one that fails sets the status', async () => {
  // The pattern picks two of the three tests, and one of them passes: 1/2, and a status of 1.
  const { status, output } = await run('RUN_ALL_TESTS', ['--cmd-args', 'Player*']);
  expect([status, output]).toEqual([1, expect.stringContaining('1/2 gameplay tests passed.')]);
  const results = JSON.parse(readFileSync(join(folder, 'game', 'gameplay-test-results.json'), 'utf8'));
  // PlayerFalls comes first, as it does in the project, so `results[0]` below is the failed one.
  expect(results).toMatchObject([{ testName: 'PlayerFalls', status: 'failed' }, { testName: 'PlayerJumps' }]);
  expect(existsSync(results[0].screenshots[0].file)).toBe(true);
});

test('a test that never ends is given up after its limit, and those after it run', async () => {
  const project = makeToolProject();
  // Also inserted at 0, so Endless runs before Next although it is listed after it. Otherwise the
  // test couldn't show that the run goes on.
  for (const [name, source] of [
    ['Next', 'await harness.playFrames(2); harness.assert(true);'],
    ['Endless', 'while (true);'],
  ] as const)
    project.getTests().insertNewTest(name, 0).setSource(source);
  file = writeProjectFile(folder, project);
  const { output } = await run('RUN_ALL_TESTS', ['--json', '--timeout-ms', '1000']);
  // The error names 11000 ms for a flag of 1000, so 10000 ms are granted on top of the limit.
  expect(JSON.parse(output)).toMatchObject([
    { testName: 'Endless', status: 'error', errors: [expect.stringContaining('after 11000ms')] },
    { testName: 'Next', status: 'passed', finalState: null },
  ]);
});

test('an extension is imported, and a file that is no project fails at once', async () => {
  const extension = join(folder, 'Extra.json');
  writeFileSync(extension, JSON.stringify({ name: 'Extra', eventsFunctions: [] }));
  expect((await run('IMPORT_EXTENSION_AND_SAVE', ['--cmd-args', extension])).status).toBe(0);
  expect(readProject()).toContain('"Extra"');
  // Calls `runCommand` itself to pass the extension in place of the project: valid JSON, but not a
  // project.
  expect(await runCommand(folder, extension, 'LIST_EDITOR_FUNCTIONS')).toMatchObject({
    status: 1,
    errors: expect.stringContaining('No project could be opened'),
  });
});

// A misspelt command, and a list of patterns in which the first matches but the second doesn't:
// one unknown name is enough to fail.
test.each([
  ['EXPORT_HTML5_EXTERNL', [], 'there is none of that name'],
  ['RUN_ALL_TESTS', ['--cmd-args', 'PlayerJumps', '--cmd-args', 'PlayerFly'], 'No gameplay test is called'],
])('%s %j fails, since it would do nothing', async (command, flags, reason) => {
  expect(await run(command, flags)).toMatchObject({ status: 1, errors: expect.stringContaining(reason) });
});

test('the window that has the project open runs the command, its caller gets the result, and saving is up to the user', async () => {
  const before = readProject();
  const editor = await openDesktopEditor(folder, file);
  try {
    // The tab shows that the project is open, which the command relies on to be run by this
    // window.
    await editor.page.getByRole('tab', { name: 'Level', exact: true }).waitFor();
    const results = join(folder, 'results.json');
    const flags = ['--json', '--results-path', results, '--cmd-args', '-'];
    const changed = await run('RUN_EDITOR_FUNCTIONS', flags, toCalls('PlayerJumps'));
    expect(changed.status).toBe(0);
    expect(JSON.parse(changed.output)).toMatchObject({ didModifyProject: true, savedProject: false });
    expect(changed.output).toContain(readFileSync(results, 'utf8'));
    // The rename is in the editor's project but not on the disk.
    expect(readProject()).toBe(before);

    expect(await run('RUN_EDITOR_FUNCTIONS', ['--cmd-args', toCalls('Nope')])).toMatchObject({
      status: 1,
      errors: expect.stringContaining('Command "RUN_EDITOR_FUNCTIONS" failed'),
    });
    // Without a path it doesn't work on what was open last.
    expect(await runCommand(folder, '--dry-run', 'LIST_EDITOR_FUNCTIONS')).toMatchObject({
      status: 1,
      errors: expect.stringContaining('Give the path of an existing project file'),
    });
  } finally {
    // Closes the editor even when an expectation above fails.
    await editor.close();
  }
});
