/** What tools do through a resolved scope. Those that change the project belong inside an edit. */
import type {
  EventsFunction,
  EventsFunctionsContainer,
  ObjectsContainer,
  ObjectsContainersList,
  Project,
} from '@core/library';
import { mapFor } from '@editor/project/mapFor';
import { followDefaultVariant } from '@editor/project/objects/variants';
import { makeDisposableAccessor } from '@editor/project/scope/ExtensionScopeContainers';
import type { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import { quoteNames, refuse } from '../model/results';
import type { ResolvedScope } from './resolveScope';

/**
 * The innermost owner wins: a behavior or object is asked before the extension, so a scope that
 * carries both yields the functions of the inner one. With none of the three, the result is null
 * and the caller decides whether that is an error.
 */
export const getScopeEventsFunctionsContainer = (scope: ResolvedScope): EventsFunctionsContainer | null =>
  (
    scope.eventsBasedBehavior ??
    scope.eventsBasedObject ??
    scope.eventsFunctionsExtension
  )?.getEventsFunctions() ?? null;

/** Throws, with the names that exist, if there is no such function. */
export function getEventsFunctionInScope(scope: ResolvedScope, name: string | undefined): EventsFunction {
  const { label } = scope;
  const functions = getScopeEventsFunctionsContainer(scope);
  // A scope with a variant is refused even if its object has functions. `refuse` doesn't return,
  // which is why `functions` counts as non-null below.
  if (!functions || scope.eventsBasedObjectVariant)
    refuse(
      `${label} has no functions: use a scope of type "extension", "custom_behavior" or "custom_object".`,
    );
  // An empty name is treated like a missing one, and ends in the "required" message instead of
  // "not found".
  if (name && functions.hasEventsFunctionNamed(name)) return functions.getEventsFunction(name);
  const names = mapFor(0, functions.getEventsFunctionsCount(), (at) =>
    functions.getEventsFunctionAt(at).getName(),
  );
  const problem = name
    ? `Function "${name}" not found in ${label}`
    : `\`function_name\` is required for ${label}`;
  return refuse(`${problem}. Existing functions: ${quoteNames(names)}.`);
}

/** Throws for a named variant. */
export function checkScopeIsDefaultVariant(scope: ResolvedScope): void {
  if (scope.eventsBasedObjectVariant && !scope.isDefaultVariant)
    refuse('Do this on the default variant (variant_name: "") - named variants inherit it');
}

/**
 * The scope's label serves only the error message here.
 */
export const getScopeObjectsContainer = ({ objectsContainer, label }: ResolvedScope): ObjectsContainer =>
  objectsContainer ?? refuse(`Internal error: ${label} has no objects container.`);

/**
 * Completes a "not found" sentence, and mentions the global objects only when the scope has a
 * container for them.
 */
export const describeObjectSearchPlace = ({ label, globalObjectsContainer }: ResolvedScope): string =>
  globalObjectsContainer ? `in ${label} nor globally` : `in ${label}`;

/**
 * Does nothing for a scope without an events-based object, so callers needn't test for one.
 */
export function complyVariantsInScope({ project, eventsBasedObject }: ResolvedScope): void {
  if (eventsBasedObject) followDefaultVariant(project, eventsBasedObject);
}

export function updateScopeBehaviorsSharedData({ project, layout }: ResolvedScope): void {
  // With a layout, only that layout is updated. Any other scope has the whole project gone
  // through.
  if (layout) layout.updateBehaviorsSharedData(project);
  else vn.WholeProjectRefactorer.updateBehaviorsSharedData(project);
}

/** The list is only valid during the callback. */
export function withScopeObjectsContainersList<Result>(
  { project, layout, objectsContainer }: ResolvedScope,
  callback: (list: ObjectsContainersList) => Result,
): Result {
  const lists = vn.ObjectsContainersList;
  if (layout) return callback(lists.makeNewObjectsContainersListForProjectAndLayout(project, layout));
  // Serves twice: as the first container of the list, and as the second when the scope has no
  // objects. It must outlive the list and is freed by hand, hence the `finally`.
  const empty = new vn.ObjectsContainer(vn.ObjectsContainer.Unknown);
  try {
    // The callback has to be synchronous. If it returned a promise, `empty` would be deleted
    // before that promise settles.
    return callback(lists.makeNewObjectsContainersListForContainers(empty, objectsContainer ?? empty));
  } finally {
    empty.delete();
  }
}

/** For checking the expressions and events of a scope. Call `dispose` when done. */
export const makeScopeProjectScopedContainersAccessor = (
  scope: ResolvedScope,
  eventsFunction?: EventsFunction | null,
) => makeDisposableAccessor({ ...scope, eventsFunction });

/** The accessor is only valid during the callback. */
export function withAccessor<Result>(
  scope: ResolvedScope,
  callback: (accessor: ProjectScopedContainersAccessor) => Result,
  eventsFunction?: EventsFunction,
): Result {
  // Here too an async callback would outlive what it was given: `dispose` runs as soon as the
  // callback returns, or throws.
  const { accessor, dispose } = makeScopeProjectScopedContainersAccessor(scope, eventsFunction);
  try {
    return callback(accessor);
  } finally {
    dispose();
  }
}

/**
 * `Shop::Cart` looks for an extension named `Shop`. A name without `::` gives false, even if an
 * extension bears that very name.
 */
export const isProjectExtensionTypeName = (project: Project, typeName: string): boolean =>
  typeName.includes('::') && project.hasEventsFunctionsExtensionNamed(typeName.split('::')[0]!);
