/*
 * Runs one gameplay test in a preview and reports how it went. When the call brings code to keep,
 * the test is saved first, so it stays in the project even if the run fails. The timeout is stored
 * next, then the extensions are brought up to date, and only then does the game start. The result
 * succeeds only for a passed test, and `meta` tells separately whether the project was changed.
 */
import type { Project } from '@core/library';
import { type GameplayTestResult, serializeGameplayTestResult } from '@editor/preview/gameplayTests/results';
import { runGameplayTests } from '@editor/preview/gameplayTests/runner';
import {
  getGameplayTestProjectItemName,
  getGameplayTestScopeDisplayName,
} from '@editor/project/items/gameplayTests';
import type { GameplayTestScope } from '@editor/project/items/ProjectItemChange';
import { msg } from '@foundation/i18n';
import { clamp } from '@foundation/numbers';
import * as z from 'zod';
import { describeBrokenEvents } from '../events/brokenEvents';
import { defineTool } from '../model/defineTool';
import type { EditorFunctionResult } from '../model/EditorFunction';
import { editAsTool } from '../model/editorChanges';
import { failure, getErrorMessage, getToolsVersionNumber, refuse } from '../model/results';
import { gameplayTestScopeArgument, getTestsInScope } from './changeGameplayTests';

/**
 * These two statuses say nothing about the game, so the text has to keep an agent from "repairing"
 * it. The other statuses have no entry and get no message.
 */
const messagesByStatus: Partial<Record<GameplayTestResult['status'], string>> = {
  paused:
    'The test was PAUSED, not failed: it could not run to the end because the Kelvaro window was in the background (browsers stop running games in a hidden tab or a covered window). This result says nothing about the game. Do NOT change the game, the test or anything else because of it, and do not report it as a problem: run the test again, and tell the user to keep the Kelvaro window visible while gameplay tests run.',
  unavailable:
    'The test did NOT run: the game preview could not be started (see `errors`). This says nothing about the game nor the test. Do NOT change them, do not run gameplay tests again in this request and do not report it as a problem of the game: tell the user why the preview could not start and what to do about it.',
};

/**
 * Leaving out `persist` counts as true, and a blank `source` as none. The editor text, the
 * declared effect of the call and the launch all use this one test, so they can't disagree.
 */
const isSaving = (args: { source?: string; persist?: boolean }): boolean =>
  !!args.source?.trim() && args.persist !== false;

export const runGameplayTest = defineTool({
  description:
    'Play the game in a real preview, driven by a JavaScript test that simulates input and asserts what happens. With `source`, the test is first saved in the project; without it, the stored test runs. Returns the `status` ("passed", "failed", "error", "timeout"), assertions, errors, logs and screenshots.',
  args: {
    scope: gameplayTestScopeArgument,
    test_name: z.string({ error: 'Missing or invalid `test_name` argument.' }).min(1),
    source: z
      .string()
      .optional()
      .describe(
        "The body of an async function that uses `harness`, a `GameplayTestHarness` of the JavaScript reference: `harness.pressKey('Right'); const isCollected = await harness.playUntil(() => harness.getVariable('Score').getAsNumber() > 0, 10); harness.assert(isCollected, 'Walking right collects a coin');`",
      ),
    persist: z.boolean().optional().describe('False runs `source` once without saving it. Default: true.'),
    description: z.string().optional().describe('What the test checks. Saved with it.'),
    timeout_ms: z
      .number()
      .optional()
      .describe('In real time, from 1000 to 120000. Default: 30000. The test keeps it for later runs.'),
    screenshots: z
      .string()
      .optional()
      .describe(
        '"on-failure" turns on `takeScreenshot`, and a picture of a test that does not pass. Over MCP they are always on.',
      ),
  },
  modifiesProject: false,
  getModifiesProject: isSaving,
  // The code is the AI's own, also when it isn't saved.
  needsApproval: ({ source }) => !!source?.trim(),
  renderForEditor: ({ args }) => ({
    text: isSaving(args)
      ? msg('Save and run the gameplay test {testName}.', { testName: args.test_name })
      : msg('Run the gameplay test {testName}.', { testName: args.test_name }),
  }),
  async launchFunction({ project, args, toolsVersion, ensureExtensionsUpToDate, signal }) {
    const { scope, test_name: testName } = args;
    const tests = getTestsInScope(project, scope);
    // Trimming only decides whether there is code: the code itself is kept with its spaces.
    const givenSource = args.source?.trim() ? args.source : undefined;
    // `refuse` has to end the call here, because the next step reads the stored test.
    if (!givenSource && !tests.hasTestNamed(testName))
      refuse(
        `No test named "${testName}" in ${getGameplayTestScopeDisplayName(scope)} - pass its code as \`source\` to create it. A temporary test (\`persist: false\`) is never saved: to run it again, pass its full code as \`source\` with \`persist: false\`.`,
      );
    // From here on `source` is the code that runs, given or stored. It is needed for saving, for
    // choosing the objects to report and for returning the code.
    const source = givenSource ?? tests.getTest(testName).getSource();
    // False when nothing is to be saved, and also when the stored test is already the same.
    const didModifyProject = isSaving(args) && saveTest(project, scope, testName, source, args.description);

    // A given time is moved into the range, so 0 and 500 both become 1000. It is therefore never
    // 0, and the check for truth below only asks whether a time was given.
    const timeoutMs = args.timeout_ms === undefined ? undefined : clamp(args.timeout_ms, 1000, 120_000);
    // Like the result of the last run, it isn't an edit.
    if (timeoutMs && args.persist !== false && tests.hasTestNamed(testName))
      tests.getTest(testName).setTimeoutMs(timeoutMs);

    // Earlier calls of the batch may have changed the code of an extension.
    await ensureExtensionsUpToDate();
    // From tools version 20 on, screenshots are on whatever the argument says. Before that, only
    // the exact text "on-failure" turns them on.
    const hasScreenshots = getToolsVersionNumber(toolsVersion) >= 20 || args.screenshots === 'on-failure';
    // Only given code is passed along: without it the runner has the name and scope of the stored
    // test. A rejected run becomes a failure result instead of an exception, so the return below
    // is still reached and a test saved before the run is still reported as a change. Warnings
    // about broken events anywhere in the project are added to those of the run.
    const result = await runGameplayTests({
      project,
      tests: [{ scope, testName, source: givenSource }],
      signal,
      options: {
        timeoutMs,
        screenshots: hasScreenshots ? 'on' : 'off',
        closeFrameWhenFinished: true,
      },
    }).then(
      ([run]) =>
        run
          ? describeRun({ ...run, warnings: [...run.warnings, ...describeBrokenEvents(project)] }, source)
          : failure('The gameplay test did not return a result.'),
      (error) => failure(`Unable to run the gameplay test: ${getErrorMessage(error)}`),
    );
    return { ...result, meta: { didModifyProject } };
  },
});

/** Returns whether anything changed. */
function saveTest(
  project: Project,
  scope: GameplayTestScope,
  name: string,
  source: string,
  description?: string,
): boolean {
  const tests = getTestsInScope(project, scope);
  // An existing test is updated in place, and a new one is added after the others. The adding is
  // an edit of the project items, apart from the edit of the content below.
  const test = tests.hasTestNamed(name)
    ? tests.getTest(name)
    : editAsTool({ kind: 'projectItems', place: { project } }, () =>
        tests.insertNewTest(name, tests.getTestsCount()),
      );
  // Leaving out the description keeps the old one, while an empty string replaces it.
  const newDescription = description ?? test.getDescription();
  // Saving the same content again makes no edit, so repeated runs with the same `source` don't
  // count as changes.
  if (test.getSource() === source && test.getDescription() === newDescription) return false;
  editAsTool(
    { kind: 'test', place: { project }, testName: getGameplayTestProjectItemName(scope, name) },
    () => {
      test.setSource(source);
      test.setDescription(newDescription);
    },
  );
  return true;
}

/** Of a test that didn't pass, agents get the objects that it names: all others would only cost them. */
function selectFinalState(
  { status, finalState }: GameplayTestResult,
  source: string,
): GameplayTestResult['finalState'] {
  // A passed test keeps its full final state, and a run that has none is left as it is.
  if (status === 'passed' || !finalState) return finalState;
  // The name must stand in quotes of one kind, so `'Coin'` in the code keeps the object Coin, but
  // not one called CoinBox. A name that the code puts together from pieces isn't found.
  const isNamed = ({ name }: { name: string }) =>
    ["'", '"', '`'].some((quote) => source.includes(quote + name + quote));
  // Makes a copy, so the state in the run itself keeps all its objects.
  return { ...finalState, objects: finalState.objects.filter(isNamed) };
}

/**
 * Paused and unavailable runs are no success either, and their message tells them apart from a
 * failed test. The code is returned only after an error or a timeout, when the agent may need to
 * see what ran, including a stored test that it didn't send.
 */
const describeRun = (run: GameplayTestResult, source: string): EditorFunctionResult => ({
  success: run.status === 'passed',
  ...serializeGameplayTestResult({ ...run, finalState: selectFinalState(run, source) }),
  message: messagesByStatus[run.status],
  source: run.status === 'error' || run.status === 'timeout' ? source : undefined,
});
