import { createCoreLibrary } from '@core/initialize';
import { expect, it, vi } from 'vitest';
import type { GameplayTestResult } from './results';
import { runGameplayTests } from './runner';
import { runAllGameplayTests, runGameplayTest, userRunsStore } from './userRuns';

vi.mock('./runner');
vi.stubGlobal('vn', createCoreLibrary());

it('runs a test once however often that is asked for meanwhile, and reports all of them', async () => {
  const project = vn.ProjectHelper.createNewVNRTProject();
  const entries = ['jumps', 'falls'].map((testName) => {
    project.getTests().insertNewTest(testName, 0);
    return { scope: { type: 'project' as const }, testName };
  });
  const ends: (() => void)[] = [];
  vi.mocked(runGameplayTests).mockImplementation(
    ({ tests }) =>
      new Promise((resolve) => {
        ends.push(() => resolve(tests.map(({ testName }) => ({ testName }) as GameplayTestResult)));
      }),
  );
  const running = [runGameplayTest(project, entries[0]!), runAllGameplayTests(project)];
  running.push(runGameplayTest(project, entries[0]!), runAllGameplayTests(project));
  for (const end of ends) end();
  await Promise.all(running);
  expect(
    vi.mocked(runGameplayTests).mock.calls.map(([{ tests }]) => tests.map((test) => test.testName)),
  ).toEqual([['jumps'], ['falls']]);
  expect(userRunsStore.getState().report?.map(({ result }) => result)).toEqual(
    expect.arrayContaining([{ testName: 'jumps' }, { testName: 'falls' }]),
  );
});
