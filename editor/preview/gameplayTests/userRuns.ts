/** The runs that the user starts, from a tab, the project manager or a command. Tabs show their progress and results. */
import type { Project, Test } from '@core/library';
import {
  findGameplayTest,
  type GameplayTestReference,
  listGameplayTests,
} from '@editor/project/items/gameplayTests';
import { Store, useStoreValue } from '@foundation/Store';
import type { GameplayTestResult } from './results';
import { runGameplayTests } from './runner';

export interface GameplayTestRunState {
  isRunning: boolean;
  runningFrame: number | null;
  lastResult: GameplayTestResult | null;
}

export interface GameplayTestsReportRow extends GameplayTestReference {
  result: GameplayTestResult;
}

const idle: GameplayTestRunState = { isRunning: false, runningFrame: null, lastResult: null };
const states = new WeakMap<Test, GameplayTestRunState>();

/** `report` is shown after all tests were run. Subscribers also hear of changes to the states of single tests. */
export const userRunsStore = new Store<{ report: GameplayTestsReportRow[] | null }>({ report: null });

const getRunState = (test: Test | null) => (test && states.get(test)) ?? idle;

function setRunState(test: Test | null, changes: Partial<GameplayTestRunState>): void {
  if (test) states.set(test, { ...idle, ...changes });
  userRunsStore.update({});
}

export const useGameplayTestRunState = (test: Test | null): GameplayTestRunState =>
  useStoreValue(userRunsStore, () => getRunState(test));

export function forgetGameplayTestResult(test: Test): void {
  if (getRunState(test).lastResult) setRunState(test, idle);
}

/** Returns the results by their entries. Those that run already don't run again. */
async function run(
  project: Project,
  wanted: GameplayTestReference[],
  speedFactor?: number | null,
): Promise<Map<GameplayTestReference, GameplayTestResult>> {
  const entries = wanted.filter((entry) => !getRunState(findGameplayTest(project, entry)).isRunning);
  const tests = entries.map((entry) => findGameplayTest(project, entry));
  if (tests.length === 0) return new Map();
  for (const test of tests) setRunState(test, { isRunning: true });
  const results = await runGameplayTests({
    project,
    tests: entries,
    options: {
      ...(speedFactor ? { speedFactor } : {}),
      screenshots: 'on',
      onProgress: (entry, runningFrame) =>
        setRunState(tests[entries.indexOf(entry)] ?? null, { isRunning: true, runningFrame }),
    },
  }).catch((error) => console.error('Error while running the gameplay test:', error));
  for (const [index, test] of tests.entries()) setRunState(test, { lastResult: results?.[index] ?? null });
  return new Map(results?.map((result, index) => [entries[index]!, result]));
}

/** Does nothing while the test is already running. Never rejects. */
export async function runGameplayTest(
  project: Project,
  entry: GameplayTestReference,
  speedFactor?: number | null,
): Promise<void> {
  await run(project, [entry], speedFactor);
}

/**
 * Runs the tests of the project and of its extensions, after those that are running, then shows a report. Never rejects.
 */
export async function runAllGameplayTests(project: Project): Promise<void> {
  const entries = listGameplayTests(project);
  const results = await run(project, entries);
  if ((entries.length > 0 && results.size === 0) || !project.isAlive) return;
  const report = entries.flatMap((entry) => {
    const result = results.get(entry) ?? getRunState(findGameplayTest(project, entry)).lastResult;
    return result ? [{ ...entry, result }] : [];
  });
  userRunsStore.update({ report });
}
