/*
 * Runs real scripts against three small functions and checks what is reported about them: calls,
 * console, returned value, errors and limits. Most tests go through `run`, which chains
 * `runEditorScript` and `budgetRunScriptResult`, so the expectations describe the shortened
 * result. The last test goes through the `run_script` tool instead, with a project.
 */
import { expect, it, vi } from 'vitest';
import { callTool, makeToolProject } from '../testing/callTool';
import { budgetRunScriptResult } from './budgetRunScriptResult';
import { type ExposedScriptFunction, runEditorScript } from './runEditorScript';

// Vitest moves this call above the imports, so `runEditorScript` already gets the replacement. The
// real `openSandbox` needs a document and a frame.
vi.mock('./openSandbox', () => import('../testing/openNodeSandbox'));

const functions: ExposedScriptFunction[] = [
  { name: 'read_it', modifiesProject: false, launch: async (args) => ({ success: true, echo: args }) },
  {
    name: 'add',
    modifiesProject: true,
    // Echoing the arguments lets a script choose the output, such as `warnings`. The scene name in
    // `meta` has to end up in the run's own list and not in the output.
    launch: async (args) => ({ success: true, ...(args as object), meta: { newSceneNames: ['New'] } }),
  },
  { name: 'broken', modifiesProject: true, launch: () => Promise.reject(new Error('No way.')) },
];
const run = async (code: string, options?: Parameters<typeof runEditorScript>[2]) =>
  budgetRunScriptResult(await runEditorScript(code, functions, options));

it('reports the calls, the console and the returned value', async () => {
  // The logged `undefined` becomes an empty text, hence the trailing space in the expected line.
  // `read_it` shows an empty output because functions with the prefix `read_` keep only their
  // message, and this one has none.
  const result = await run(`
    const { echo } = await functions.read_it({ a: 1 });
    console.warn('got', echo, undefined);
    try { await broken({}); } catch (error) { console.log(error.name, error.functionName); }
    add({});
    return [echo.a, typeof fetch, typeof setTimeout]; // The last call isn't awaited.`);
  expect(result).toEqual({
    success: true,
    error: null,
    returnValue: [1, 'undefined', 'undefined'],
    consoleLogs: ['[warning] got {"a":1} ', 'FunctionCallFailedError broken'],
    functionCallRecords: [
      { functionName: 'read_it', args: { a: 1 }, success: true, output: {} },
      { functionName: 'broken', args: {}, success: false, output: { message: 'No way.' } },
      { functionName: 'add', args: {}, success: true, output: {}, didModifyProject: true },
    ],
    meta: { didModifyProject: true, newSceneNames: ['New'], newExternalLayoutNames: [] },
  });
});

it('reports only failures and warnings on request', async () => {
  const code = `await add({}); await add({ warnings: 'Skipped.' }); await broken({});`;
  // The first `add` succeeds without warnings and is left out of the records, yet
  // `didModifyProject` still reflects it.
  const { functionCallRecords, meta } = budgetRunScriptResult(await runEditorScript(code, functions), true);
  expect(functionCallRecords).toMatchObject([{ output: { warnings: 'Skipped.' } }, { success: false }]);
  expect(meta).toMatchObject({ didModifyProject: true });
});

// Each row holds the code, a part of the message, the line and the number of recorded calls. The
// line is null where the error arises outside the script's own code, as for a failed call or a
// circular value, or has no stack, as for a thrown string. An overlapping `read_it` is refused
// before it is sent, so only `add` is recorded.
it.each([
  [
    'await add({});\nawait broken({}); await add({});',
    'Function "broken" failed: No way. The script was stopped',
    null,
    2,
  ],
  ['add({});\nread_it({});', 'Called "read_it" while "add" is still running.', 2, 1],
  ['for (;;) await add({});', 'more than 5 function calls', 1, 5],
  ['\n\nawait add({ scope });', '"scope" is not defined — check for a typo', 3, 0],
  ['await save_project();', '"save_project" is a tool, not a function available inside a script', 1, 0],
  ['\nnull.x;', 'Cannot read properties of null', 2, 0],
  ['throw "plain";', 'plain', null, 0],
  ['const a = {}; a.a = a; return a;', 'circular', null, 0],
])('explains the failure of %j', async (code, message, lineNumber, callsCount) => {
  const result = await run(code, { maxCalls: 5 });
  expect(result).toMatchObject({
    success: false,
    error: { message: expect.stringContaining(message), lineNumber },
  });
  expect(result.functionCallRecords).toHaveLength(callsCount);
});

// The third script swallows the refusals that follow its 3 calls and so never yields again. Only
// the timer on the page's side can end it, as with the endless loop above.
it.each([
  'for (;;) console.log(1);',
  'await new Promise(() => {});',
  'for (;;) try { await add({}); } catch {}',
])('stops %j', async (code) => {
  const { error } = await run(code, { maxCalls: 3, maxTimeBetweenCalls: 300 });
  expect(error).toMatchObject({ message: expect.stringContaining('without calling a function') });
});

it('bounds the size of its result', async () => {
  // The budgets for arguments (30,000), outputs (30,000) and the returned value (50,000) add up to
  // 110,000, which leaves 10,000 for names, markers and the console.
  const result = await run(`
    for (let line = 0; line < 150; line++) console.log(line);
    for (let call = 0; call < 40; call++) await add({ text: 'x'.repeat(5000) });
    return 'y'.repeat(1e6);`);
  expect((result.consoleLogs as string[]).slice(99)).toEqual([
    '99',
    '…[console output truncated, 50 more line(s) dropped]',
  ]);
  expect(JSON.stringify(result).length).toBeLessThan(120_000);
});

it('offers a read-only script nothing that changes the project', async () => {
  const project = makeToolProject();
  project.getTests().insertNewTest('A', 0);
  const js_code = `await change_gameplay_tests({ scope: { type: 'project' }, changes: [{ test_name: 'A', delete_this_test: true }] });`;
  // A function withheld from the script is simply undeclared there, so the call fails like a
  // misspelled name. The same code then succeeds without the option.
  const refused = await callTool(project, 'run_script', { js_code }, { runScriptReadOnly: true });
  expect(refused.error.message).toContain('"change_gameplay_tests" is not defined');
  expect(await callTool(project, 'run_script', { js_code })).toMatchObject({
    success: true,
    didModifyProject: true,
  });
  expect(project.getTests().getTestsCount()).toBe(0);
});
