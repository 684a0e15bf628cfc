/*
 * Names, finds and lists gameplay tests, which belong either to the project or to one of its
 * extensions. A scope and a test name together identify a test, and are written as a single string
 * where tabs need one. Lookups go from the scope to its container and from there to the test, and
 * answer null or an empty list when something on that path no longer exists.
 */
import type { Project, Test, TestsContainer } from '@core/library';
import { getExtensions } from '@editor/project/extensions';
import type { GameplayTestScope, ProjectItemReference } from './ProjectItemChange';

/**
 * Holds names instead of the test itself, so it can outlive the test; resolve it with
 * `findGameplayTest` when the test is needed.
 */
export interface GameplayTestReference {
  scope: GameplayTestScope;
  testName: string;
}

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

/** How edits name a test. */
export const getGameplayTestReference = (scope: GameplayTestScope, name: string): ProjectItemReference => ({
  kind: 'gameplay-test',
  name,
  extensionName: scope.type === 'extension' ? scope.extensionName : undefined,
});

/**
 * The inverse of `getGameplayTestProjectItemName`. The first "::" separates: in "Harbor::Jumps" it
 * is at 6, so the extension is "Harbor" and the test, from 8 on, "Jumps". A name without "::" is a
 * test of the project.
 */
export function parseGameplayTestProjectItemName(name: string): GameplayTestReference {
  const end = name.indexOf('::');
  return end < 0
    ? { scope: { type: 'project' }, testName: name }
    : { scope: { type: 'extension', extensionName: name.slice(0, end) }, testName: name.slice(end + 2) };
}

/** For use inside of messages. */
export const getGameplayTestScopeDisplayName = (scope: GameplayTestScope): string =>
  scope.type === 'project' ? 'the project' : `the extension "${scope.extensionName}"`;

/** Null when the extension is gone. */
export function getGameplayTestsContainer(project: Project, scope: GameplayTestScope): TestsContainer | null {
  if (scope.type === 'project') return project.getTests();
  const { extensionName } = scope;
  // Asks before getting, as the extension may have been deleted or renamed since the scope was
  // made.
  return project.hasEventsFunctionsExtensionNamed(extensionName)
    ? project.getEventsFunctionsExtension(extensionName).getTests()
    : null;
}

/**
 * Null both when the extension is gone and when its container has no test of that name.
 */
export function findGameplayTest(project: Project, { scope, testName }: GameplayTestReference): Test | null {
  const tests = getGameplayTestsContainer(project, scope);
  return tests?.hasTestNamed(testName) ? tests.getTest(testName) : null;
}

/** The tests of a scope; without one, those of the project and then those of its extensions. */
export function listGameplayTests(project: Project, onlyScope?: GameplayTestScope): GameplayTestReference[] {
  const scopes: GameplayTestScope[] = onlyScope
    ? [onlyScope]
    : [
        { type: 'project' },
        ...getExtensions(project).map((extension) => ({
          type: 'extension' as const,
          extensionName: extension.getName(),
        })),
      ];
  // An extension that is gone adds nothing, so asking for its scope alone gives an empty list.
  return scopes.flatMap((scope) =>
    (getGameplayTestsContainer(project, scope)?.tests ?? []).map((test) => ({
      scope,
      testName: test.getName(),
    })),
  );
}
