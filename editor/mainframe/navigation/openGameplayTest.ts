/*
 * Opens the editor tab of a gameplay test, found by its scope and name, and can start the test as
 * well.
 */
import { runGameplayTest } from '@editor/preview/gameplayTests/userRuns';
import { getGameplayTestProjectItemName } from '@editor/project/items/gameplayTests';
import type { GameplayTestScope } from '@editor/project/items/ProjectItemChange';
import type { Frame } from '../state/Frame';
import { openTab } from './openProjectItems';

export const openGameplayTest = (frame: Frame, scope: GameplayTestScope, testName: string): void =>
  openTab(frame, {
    kind: 'gameplay-test',
    projectItemName: getGameplayTestProjectItemName(scope, testName),
  });

export function openAndRunGameplayTest(frame: Frame, scope: GameplayTestScope, testName: string): void {
  // Without a project the tab is still requested but nothing runs. The run isn't awaited, so
  // callers don't learn its result.
  const { currentProject } = frame.store.getState();
  openGameplayTest(frame, scope, testName);
  if (currentProject) void runGameplayTest(currentProject, { scope, testName });
}
