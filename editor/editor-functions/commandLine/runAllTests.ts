/*
 * Runs the gameplay tests whose names match the patterns given on the command line, or all of them
 * without a pattern. The runner's results are first logged, one line for each test, and then
 * written as JSON with the screenshots as image files in a folder beside it. Trouble with writing
 * is only logged, while a test that didn't pass makes the command throw at the very end, when all
 * output has been attempted.
 */
import {
  type GameplayTestResult,
  type GameplayTestScreenshot,
  serializeGameplayTestResult,
} from '@editor/preview/gameplayTests/results';
import { runGameplayTests } from '@editor/preview/gameplayTests/runner';
import { listGameplayTests } from '@editor/project/items/gameplayTests';
import { generateUniqueName } from '@foundation/generateUniqueName';
import { refuse } from '../model/results';
import { toResultJson } from '../model/toResultJson';
import { type CliContext, printJson, writeResultFile } from './CliContext';

/** In a pattern, "*" stands for any text. */
function matchesPattern(name: string, pattern: string): boolean {
  // Only "*" is special: the rest is escaped, so "Boss.*" becomes `^Boss\..*$`. The anchors demand
  // the whole name, and the `s` flag lets "*" run across line breaks.
  const literals = pattern.split('*').map((part) => part.replace(/[\\^$.+?()[\]{}|]/g, '\\$&'));
  return new RegExp(`^${literals.join('.*')}$`, 's').test(name);
}

/**
 * Each run of other characters becomes one underscore, slashes and dots included: "Level 1: Boss!"
 * gives "Level_1_Boss_". An empty text gives "unnamed".
 */
const sanitizeFileNamePart = (text: string): string =>
  text.replace(/[^\p{L}\p{M}\p{N}_-]+/gu, '_').slice(0, 60) || 'unnamed';

/**
 * A missing, zero or negative timeout becomes undefined, so the runner sees it as not set.
 */
const ifPositive = (value = 0): number | undefined => (value > 0 ? value : undefined);

export async function runAllTests(context: CliContext): Promise<void> {
  const { project, commandArgs: patterns, flags } = context;
  const allTests = listGameplayTests(project);
  // Each pattern must match at least one test. If "Boss*" does and "Jmp" doesn't, nothing runs at
  // all.
  const missing = patterns.find(
    (pattern) => !allTests.some(({ testName }) => matchesPattern(testName, pattern)),
  );
  if (missing !== undefined) refuse(`No gameplay test is called "${missing}".`);
  // Filtering the full list keeps its order, and runs a test once even when two patterns match it.
  const tests = allTests.filter(
    ({ testName }) => patterns.length === 0 || patterns.some((pattern) => matchesPattern(testName, pattern)),
  );
  // Only a project without tests, run without patterns, gets here, since an unmatched pattern was
  // refused above. It counts as success, and no results file is written.
  if (tests.length === 0) {
    console.info('[CLI] No gameplay tests to run.');
    return printJson(context, '[]');
  }
  const results = await runGameplayTests({
    project,
    tests,
    options: {
      screenshots: 'on',
      timeoutMs: ifPositive(flags['timeout-ms']),
      loadingTimeoutMs: ifPositive(flags['loading-timeout-ms']),
    },
  });
  for (const result of results) logResult(result);
  // The catch leaves the verdict to the tests: a full disk doesn't turn a passed run into a failed
  // one.
  await writeFullResults(context, results).catch((error) =>
    console.error('[CLI] Could not write the full test results:', error),
  );
  const failedCount = results.filter(({ status }) => status !== 'passed').length;
  console.info(`[CLI] ${results.length - failedCount}/${results.length} gameplay tests passed.`);
  if (failedCount > 0) throw new Error(`${failedCount} gameplay test(s) failed.`);
}

function logResult(result: GameplayTestResult): void {
  const { status, testName, framesExecuted, durationMs, loadingMs, timeoutMs } = result;
  const seconds = (milliseconds: number) => `${(milliseconds / 1000).toFixed(1)}s`;
  // Loading doesn't count against the budget. With a duration of 9500 ms, 1500 ms of it loading,
  // and a timeout of 10000 ms, the line says "8.0s / 10s budget + 1.5s loading", and a passed test
  // gets the warning below at exactly 80%.
  const runMs = Math.max(0, durationMs - loadingMs);
  const loading = loadingMs > 0 ? ` + ${seconds(loadingMs)} loading` : '';
  const budget = timeoutMs ? `, ${seconds(runMs)} / ${timeoutMs / 1000}s budget${loading}` : '';
  const failedAssertions = result.assertions.filter(({ passed }) => !passed).map(({ message }) => message);
  // Errors take the place of failed assertions, which are shown only when there are no errors.
  const problems = result.errors.length > 0 ? result.errors : failedAssertions;
  const verdict = status === 'passed' ? 'PASSED' : 'FAILED';
  console.info(
    `[CLI] ${verdict} (${status}): ${testName} (${framesExecuted} frames${budget})${problems.length > 0 ? ` - ${problems.join(' | ')}` : ''}`,
  );
  if (status === 'passed' && timeoutMs && runMs >= 0.8 * timeoutMs)
    console.warn(
      `[CLI] WARNING: "${testName}" used ${Math.round((100 * runMs) / timeoutMs)}% of its wall-clock budget - it is at risk of timing out on a slower machine. Shorten it or raise its timeout.`,
    );
}

async function writeFullResults(context: CliContext, results: readonly GameplayTestResult[]): Promise<void> {
  const { dirname, join, resolve } = context.desktop.path;
  const file = resolve(
    context.flags['results-path'] ||
      join(dirname(context.project.getProjectFile()), 'gameplay-test-results.json'),
  );

  const names = new Set<string>();
  // An unlabelled screenshot is told apart by its index: the first one of "Jump" at frame 12 is
  // named "Jump-frame-12-0".
  async function writeScreenshot(testName: string, screenshot: GameplayTestScreenshot, index: number) {
    const { label, frame, width, height, pngBase64, jpegBase64 } = screenshot;
    // The game sent all of this, the frame number too.
    const parts = [testName, 'frame', frame, label ?? index].map((part) =>
      sanitizeFileNamePart(String(part)),
    );
    // Different names can look the same to a file system.
    const name = generateUniqueName(parts.join('-'), (each) => names.has(each.toLowerCase()));
    // Screenshots are written concurrently. The name must be reserved before the first await, or
    // two of them could choose the same one.
    names.add(name.toLowerCase());
    const imageFile = join(
      dirname(file),
      'gameplay-test-screenshots',
      `${name}.${pngBase64 ? 'png' : 'jpg'}`,
    );
    try {
      // The project may have brought a link in place of the folder.
      if (!(await context.desktop.fs.promises.isReallyInside(dirname(file), imageFile)))
        throw new Error(`A link leads ${imageFile} to another folder.`);
      const bytes = Uint8Array.from(atob(pngBase64 || jpegBase64 || ''), (character) =>
        character.charCodeAt(0),
      );
      await writeResultFile(context, imageFile, bytes);
      return { label, frame, width, height, file: imageFile };
    } catch (error) {
      // One bad screenshot costs only its own file: its entry stays in the results, without a
      // `file`.
      console.error('[CLI] Could not write a screenshot:', error);
      return { label, frame };
    }
  }

  // `screenshots` comes after the spread so that it replaces any such field of the serialized
  // result.
  const entries = results.map(async (result) => ({
    ...serializeGameplayTestResult(result),
    screenshots: await Promise.all(
      result.screenshots.map((each, index) => writeScreenshot(result.testName, each, index)),
    ),
  }));
  const text = toResultJson(await Promise.all(entries), 2);
  // Printed before the file is written, so that a failing write doesn't cost the caller the JSON.
  await printJson(context, text);
  await writeResultFile(context, file, text);
  console.info(`[CLI] Full test results written to: ${file}`);
}
