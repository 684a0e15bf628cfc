/*
 * Defines the tool that renames, describes, moves and deletes the stored gameplay tests of a
 * project or of an extension. The changes are applied one after the other on the live container,
 * so each must name a test as the earlier ones left it. Changes, and the properties inside them,
 * run through attempt, which turns an exception into a line of the report and lets the rest go on.
 * A shared Run object gathers the lines and the two flags from which the final result is built.
 */
import type { Project, Test, TestsContainer } from '@core/library';
import {
  getGameplayTestReference,
  getGameplayTestScopeDisplayName,
  getGameplayTestsContainer,
} from '@editor/project/items/gameplayTests';
import { removeItems, renameItem } from '@editor/project/items/itemEdits';
import type { GameplayTestScope } from '@editor/project/items/ProjectItemChange';
import { mapFor } from '@editor/project/mapFor';
import { msg } from '@foundation/i18n';
import { clamp } from '@foundation/numbers';
import * as z from 'zod';
import { defineTool } from '../model/defineTool';
import { asTool, editAsTool } from '../model/editorChanges';
import { getErrorMessage, quoteNames, refuse } from '../model/results';
import { scopeArgument } from '../model/scopeArguments';
import { readNumber } from '../model/valueText';

const maxListedTests = 50;

/**
 * The transform renames extension_name to the extensionName that the project functions expect.
 * With two accepted types, whatever isn't a project is an extension.
 */
export const gameplayTestScopeArgument = scopeArgument(['project', 'extension'], 'Whose tests.').transform(
  (scope): GameplayTestScope =>
    scope.type === 'project' ? scope : { type: 'extension', extensionName: scope.extension_name },
);

/**
 * An unknown scope throws here, outside attempt, so the whole call fails before its first change.
 */
export const getTestsInScope = (project: Project, scope: GameplayTestScope): TestsContainer =>
  getGameplayTestsContainer(project, scope) ??
  refuse(`Unknown scope: ${getGameplayTestScopeDisplayName(scope)} does not exist in the project.`);

/**
 * Capped so that the result stays short: of 60 tests, the first 50 are listed.
 */
const listTests = (tests: TestsContainer) =>
  mapFor(0, Math.min(tests.getTestsCount(), maxListedTests), (index) => tests.getTestAt(index)).map(
    (test) => ({
      test_name: test.getName(),
      description: test.getDescription(),
    }),
  );

/**
 * The value is a string for every property, the index included, which changeProperty converts.
 */
const propertyChange = z.strictObject({
  property_name: z.string().describe('"name", "description" or "index" (the position in the list, from 0).'),
  new_value: z.string(),
});

const testChange = z.strictObject({
  test_name: z.string().describe('The current name of the test.'),
  delete_this_test: z.boolean().optional(),
  changed_properties: z.array(propertyChange).optional(),
});

export const changeGameplayTests = defineTool({
  description:
    'Rename, describe, reorder or delete stored gameplay tests. To create a test or change its code, use `run_gameplay_test`.',
  args: {
    scope: gameplayTestScopeArgument,
    changes: z.array(testChange).min(1, {
      error:
        'Missing or empty `changes` array: provide at least one change ({test_name, delete_this_test?, changed_properties?}).',
    }),
  },
  returns: '{ tests: Array<{ test_name: string; description: string }> }',
  modifiesProject: true,
  renderForEditor: ({ args }) => ({
    text: msg('Change the gameplay tests ({changesCount} change(s)).', { changesCount: args.changes.length }),
  }),
  async launchFunction({ project, args: { scope, changes } }) {
    const tests = getTestsInScope(project, scope);
    const run: Run = {
      project,
      scope,
      tests,
      lines: [],
      hasFailed: false,
      didModifyProject: false,
    };
    // Awaited in turn, because names and positions depend on the previous changes. Once A has been
    // renamed to Z, a later change in the same call must name Z.
    for (const change of changes) await attempt(run, () => applyChange(run, change));
    if (tests.getTestsCount() > maxListedTests)
      run.lines.push(
        `(Only the first ${maxListedTests} of the ${tests.getTestsCount()} tests of the scope are listed.)`,
      );
    // The list is read after the changes, so it shows the new names and order. A call can be
    // unsuccessful and still have modified the project, which is why the two flags are kept apart.
    return {
      success: !run.hasFailed,
      message: run.lines.join('\n'),
      tests: listTests(tests),
      meta: { didModifyProject: run.didModifyProject },
    };
  },
});

/**
 * The state of one call, changed in place by each step. didModifyProject is set after an edit has
 * returned, so a change refused before its edit leaves it alone.
 */
interface Run {
  project: Project;
  scope: GameplayTestScope;
  tests: TestsContainer;
  lines: string[];
  hasFailed: boolean;
  didModifyProject: boolean;
}

/** A refused change doesn't stop the others. */
async function attempt(run: Run, change: () => unknown): Promise<void> {
  try {
    // The await makes the catch cover both kinds of callbacks: applyChange, which rejects, and
    // changeProperty, which throws at once.
    await change();
  } catch (error) {
    run.hasFailed = true;
    run.lines.push(getErrorMessage(error));
  }
}

/**
 * For edits made directly on a test or its container. Deletions and renames go through removeItems
 * and renameItem, which take asTool themselves, so those branches set the flag on their own.
 */
function editTests(run: Run, change: () => void): void {
  editAsTool({ kind: 'projectItems', place: { project: run.project } }, change);
  run.didModifyProject = true;
}

async function applyChange(run: Run, change: z.output<typeof testChange>): Promise<void> {
  const { scope, tests } = run;
  const name = change.test_name;
  if (!name) refuse('Invalid change: missing `test_name`.');
  if (!tests.hasTestNamed(name)) {
    // Comes from the capped list, so the message quotes at most 50 names.
    const names = listTests(tests).map((test) => test.test_name);
    refuse(
      `Unknown test "${name}" in ${getGameplayTestScopeDisplayName(scope)}. Existing tests: ${names.length > 0 ? quoteNames(names) : '(no test in this scope)'}.`,
    );
  }
  // A deletion ends the change: any changed_properties next to it are ignored, since the test they
  // would apply to is gone.
  if (change.delete_this_test) {
    removeItems(run.project, [getGameplayTestReference(scope, name)], asTool);
    run.didModifyProject = true;
    run.lines.push(`Deleted the test "${name}".`);
    return;
  }
  if (!change.changed_properties?.length)
    refuse(`No-op change for "${name}": provide \`changed_properties\` or \`delete_this_test: true\`.`);
  // Looked up by name once and kept for the loop, so the properties that follow a rename still
  // reach the same test. Each one has its own attempt: a refused name doesn't prevent the
  // description from being updated.
  const test = tests.getTest(name);
  for (const property of change.changed_properties)
    await attempt(run, () => changeProperty(run, test, property));
}

function changeProperty(run: Run, test: Test, change: z.output<typeof propertyChange>): void {
  const { scope, tests, lines } = run;
  const { property_name: propertyName, new_value: value } = change;
  // Read again for each property, so that the lines that follow a rename use the new name.
  const name = test.getName();
  if (propertyName === 'name') {
    // Trimmed before the checks, so " Jumps " is stored as "Jumps". A name that is the current one
    // after trimming changes nothing and adds no line.
    const newName = value.trim();
    if (!newName) refuse(`Cannot rename "${name}" to an empty name.`);
    if (newName === name) return;
    if (tests.hasTestNamed(newName))
      refuse(
        `Cannot rename "${name}" to "${newName}": a test with this name already exists in ${getGameplayTestScopeDisplayName(scope)}.`,
      );
    renameItem(run.project, getGameplayTestReference(scope, name), newName, asTool);
    run.didModifyProject = true;
    lines.push(`Renamed "${name}" to "${newName}".`);
  } else if (propertyName === 'description') {
    editTests(run, () => test.setDescription(value));
    lines.push(`Updated the description of "${name}".`);
  } else if (propertyName === 'index') {
    // A fraction is cut towards zero, so 1.7 gives 1.
    const wanted = Math.trunc(readNumber(value));
    if (Number.isNaN(wanted))
      refuse(`Invalid index "${value}" for "${name}": provide a number (as a string).`);
    // The position is clamped to the list: among 3 tests, 99 gives 2 and -1 gives 0. The upper
    // bound is at least 0, as the test being moved is in the container. If it is already in place,
    // no edit is made and the project isn't marked as modified.
    const [from, to] = [tests.getTestPosition(test), clamp(wanted, 0, tests.getTestsCount() - 1)];
    if (from !== to) editTests(run, () => tests.moveTest(from, to));
    lines.push(`Moved "${name}" to index ${to}.`);
  } else
    refuse(
      `Unknown property "${propertyName}" for "${name}": only 'name', 'description' and 'index' can be changed. In particular the source can NOT be changed here: test code must go through \`run_gameplay_test\` so it is executed and verified.`,
    );
}
