import type { Project, TestsContainer } from '@core/library';
import type { GameplayTestScope } from '@editor/project/projectItemChanges';

/** The script that every new test starts with. */
export const defaultGameplayTestSource = `// Time only passes when the test lets it pass.
await harness.playSeconds(1);

// Play as a player would, then check what happened. For example:
// await harness.holdKey('Right', 0.5);
// harness.assert(harness.getObject('Player').getX() > 100, 'The player walks to the right');
harness.assert(harness.getSceneName() !== '', 'The game runs');
`;

/** The name under which tabs know a test. */
export const getGameplayTestProjectItemName = (scope: GameplayTestScope, testName: string): string =>
  scope.type === 'project' ? testName : `${scope.extensionName}::${testName}`;

/** Null when the extension is gone. */
export function getGameplayTestsContainer(project: Project, scope: GameplayTestScope): TestsContainer | null {
  if (scope.type === 'project') return project.getTests();
  const { extensionName } = scope;
  return project.hasEventsFunctionsExtensionNamed(extensionName)
    ? project.getEventsFunctionsExtension(extensionName).getTests()
    : null;
}
