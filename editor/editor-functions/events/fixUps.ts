/** Adds the variables and behaviors that generated events need. What can't be added is logged and skipped. */
import type { Variable, VariablesContainer, vnObject } from '@core/library';
import {
  getBehaviorMetadata,
  isBehaviorCapability,
} from '@editor/objects/behaviors/enumerateBehaviorsMetadata';
import type { EditTarget } from '@editor/project/edits/EditTarget';
import { edit } from '@editor/project/edits/edit';
import type { StepCompanion } from '@editor/project/edits/History';
import type { FixUps, NamedType } from '@editor/services/generatedEvents';
import { checkIsNotInDialog } from '../model/changeLists';
import { editAsTool } from '../model/editorChanges';
import { checkObjectsAreNotBeingEdited } from '../objects/objectArguments';
import type { ResolvedScope } from '../scopes/resolveScope';
import { complyVariantsInScope, updateScopeBehaviorsSharedData } from '../scopes/scopeOperations';

/**
 * Leaves an existing variable as it is, even if its type differs. The type is compared in lower
 * case: "Boolean" gives a boolean, and a name that isn't listed gives a number. Without a type,
 * the new variable keeps the one it was created with.
 */
function insertVariable(variables: VariablesContainer, { name, type }: NamedType): void {
  if (variables.has(name)) return;
  const variable = variables.insertNew(name, 0);
  const typeNames = ['string', 'boolean', 'array', 'structure'] as const;
  if (type) variable.castTo(typeNames.find((each) => each === type.toLowerCase()) ?? 'number');
}

/** Without its identifier, which it gets once any variable of the list is edited. */
const getContent = (variable: Variable): string =>
  JSON.stringify(variable.save(), (key, value) =>
    key === 'persistentUuid' || key === 'folded' ? undefined : value,
  );

/** Returns how undo takes them back with the events: those that have other uses or another value by then stay. */
function declareVariables(target: EditTarget<'variables'>, missing: readonly NamedType[]): StepCompanion {
  // The variables are inserted at once. The returned functions keep the container and the names,
  // and work on them later, when the user undoes or redoes the events.
  const { place, variables } = target;
  const insert = (inserted: readonly NamedType[]) => {
    for (const variable of inserted) insertVariable(variables, variable);
  };
  editAsTool(target, () => insert(missing));
  // Taken right after the insertion, as the state to compare with on undo: a variable whose
  // content differs by then was edited since, and stays.
  const contents = new Map(missing.map(({ name }) => [name, getContent(variables.get(name))]));
  // Shared by the two functions: redo inserts only what the last undo removed. Variables that undo
  // left in place need nothing.
  let removed: readonly NamedType[] = [];
  return {
    undo() {
      // The scene or extension that owns the container may have been deleted since.
      if (!variables.isAlive) return;
      // Searches the events for names in use. The generated events must be gone from the sheet by
      // now: while they still use a variable, it counts as used and stays.
      const used = vn.EventsVariablesFinder.findAllVariables(place.project, variables).items;
      removed = missing.filter(({ name }) => {
        const variable = variables.find(name);
        return variable && !used.has(name) && getContent(variable) === contents.get(name);
      });
      edit(target, () => {
        for (const { name } of removed) variables.remove(name);
      });
    },
    redo() {
      if (variables.isAlive) edit(target, () => insert(removed));
    },
  };
}

function findVariables(
  { project, layout, eventsFunctionsExtension: extension }: ResolvedScope,
  requiredScope: string,
): VariablesContainer | undefined {
  // "global" and "scene" mean the project's and the scene's variables for a scene, but the
  // extension's own two containers for anything in an extension. "none" is treated like "scene".
  // Any other value gives undefined, and the callers skip the variable.
  if (requiredScope === 'global') return layout ? project.variables : extension?.globalVariables;
  if (!['scene', 'none'].includes(requiredScope)) return undefined;
  return layout ? layout.variables : extension?.sceneVariables;
}

function declareUndeclaredVariables(
  scope: ResolvedScope,
  undeclared: FixUps['undeclaredVariables'],
): StepCompanion[] {
  const { project } = scope;
  // Grouped by container, so that variables of the same container are added in one edit and undone
  // by one companion.
  const missing = new Map<VariablesContainer, NamedType[]>();
  for (const variable of undeclared) {
    const { name, requiredScope } = variable;
    const variables = findVariables(scope, requiredScope);
    if (!variables) console.warn(`Unknown requiredScope for undeclared variable: ${name}. Skipping.`);
    else if (!variables.has(name)) missing.set(variables, [...(missing.get(variables) ?? []), variable]);
  }
  return Array.from(missing, ([variables, declared]) => {
    // Global variables belong to the project, not to the scene whose events need them, so the edit
    // is recorded there.
    const place = variables === project.variables ? { project } : scope;
    return declareVariables({ kind: 'variables', place, variables }, declared);
  });
}

/** The object of that name, or the objects of that group: of the scene, or else children of the custom object. */
function findObjects(
  { project, layout, eventsBasedObject }: ResolvedScope,
  name: string,
): readonly vnObject[] {
  // A scene's events see global objects as well as the scene's own. Without a scene or a custom
  // object the list is empty, and no object is found.
  const containers = layout
    ? [project.objects, layout.objects]
    : [eventsBasedObject?.getObjects() ?? []].flat();
  return new vn.ObjectsContainersList(containers).findObjects(name);
}

function editObject(
  scope: ResolvedScope,
  object: vnObject,
  isNewTypeUsed: boolean,
  change: () => void,
): void {
  const { project, eventsBasedObject } = scope;
  // Compared by identity: a scene object that merely shares its name with a global one is not
  // global.
  const isGlobal = project.objects.findObject(object.name) === object;
  const place = isGlobal
    ? { project }
    : { ...scope, eventsBasedObjectVariant: eventsBasedObject?.defaultVariant };
  // The variants are brought in line within the same edit, so that it covers them along with the
  // change to the object.
  editAsTool({ kind: 'objects', place, object, isNewTypeUsed }, () => {
    change();
    complyVariantsInScope(scope);
  });
}

function declareUndeclaredObjectVariables(
  scope: ResolvedScope,
  objectName: string,
  variables: NamedType[],
): void {
  // For a group, each of its objects gets the variables. If nothing is found, a warning is logged
  // only outside a scene, and the loop does nothing.
  const objects = findObjects(scope, objectName);
  if (objects.length === 0 && !scope.layout)
    console.warn(
      `Object "${objectName}" is not a child object of ${scope.label}: its variable(s) cannot be declared there. Skipping.`,
    );
  for (const object of objects)
    editObject(scope, object, false, () => {
      for (const variable of variables) insertVariable(object.variables, variable);
    });
}

/**
 * Refuses unknown behavior types, and capabilities, which an object has by default. Each refusal
 * is logged, and the other behaviors are still added.
 */
function isAddable({ name, type }: NamedType, objectName: string): boolean {
  const metadata = getBehaviorMetadata(type);
  if (vn.MetadataProvider.isBadBehaviorMetadata(metadata))
    console.warn(`Unknown behavior type: "${type}". Skipping.`);
  else if (isBehaviorCapability(metadata))
    console.warn(
      `Behavior "${name}" of type "${type}" is a default capability and cannot be added to object "${objectName}".`,
    );
  else return true;
  return false;
}

function addMissingObjectBehaviors(scope: ResolvedScope, objectName: string, missing: NamedType[]): void {
  const { project, layout, label } = scope;
  const objects = findObjects(scope, objectName);
  if (objects.length === 0 && !layout)
    console.warn(
      `Object "${objectName}" is not a child object of ${label}: behavior(s) cannot be added to it (a parameter or "Object" cannot have a behavior added). Skipping.`,
    );
  // Filtered before the loop over the objects: a behavior that can't be added is logged once, not
  // again for each object of a group.
  const behaviors = missing.filter((behavior) => isAddable(behavior, objectName));
  for (const object of objects)
    editObject(scope, object, true, () => {
      // The name is looked up just before each addition, because adding a behavior also adds those
      // it requires, and one of them may have the name that comes next. A behavior already there
      // under that name is kept, whatever its type.
      for (const { name, type } of behaviors)
        if (!object.hasBehaviorNamed(name))
          vn.WholeProjectRefactorer.addBehaviorAndRequiredBehaviors(project, object, type, name);
      // A global object is in every scene, and each needs the shared data.
      const isGlobal = project.objects.findObject(object.name) === object;
      updateScopeBehaviorsSharedData(isGlobal ? { ...scope, layout: null } : scope);
    });
}

/** Throws if a dialog has something open that would change. */
export function checkFixUps(scope: ResolvedScope, fixUps: Partial<FixUps>): void {
  // Uses the same lookups as `applyFixUps` but changes nothing. Calling it first lets a refusal
  // come before any part of the fix-ups is in the project.
  const { undeclaredVariables = [], undeclaredObjectVariables = {}, missingObjectBehaviors = {} } = fixUps;
  for (const { name, requiredScope } of undeclaredVariables) {
    const variables = findVariables(scope, requiredScope);
    // A variable that already exists won't be inserted, so an open dialog is no obstacle to it.
    // The same goes for an unknown scope, which is skipped.
    if (variables && !variables.has(name))
      checkIsNotInDialog(variables, `the ${requiredScope === 'global' ? 'global' : 'scene'} variables`);
  }
  // Names of groups are resolved to their objects, so one object open in a dialog refuses the
  // whole call.
  for (const object of Object.keys(undeclaredObjectVariables).flatMap((name) => findObjects(scope, name)))
    checkIsNotInDialog(object.variables, `the variables of "${object.name}"`);
  for (const name of Object.keys(missingObjectBehaviors))
    checkObjectsAreNotBeingEdited(findObjects(scope, name));
}

/** Returns what undo takes back with the events. Objects have no undo history: theirs stays. */
export function applyFixUps(scope: ResolvedScope, fixUps: Partial<FixUps>): StepCompanion[] {
  // Each of the three parts may be missing. The result has one companion for each container that
  // got variables, and is empty if only objects changed or nothing was needed.
  const { undeclaredVariables = [], undeclaredObjectVariables = {}, missingObjectBehaviors = {} } = fixUps;
  const companions = declareUndeclaredVariables(scope, undeclaredVariables);
  for (const [objectName, variables] of Object.entries(undeclaredObjectVariables))
    declareUndeclaredObjectVariables(scope, objectName, variables);
  for (const [objectName, behaviors] of Object.entries(missingObjectBehaviors))
    addMissingObjectBehaviors(scope, objectName, behaviors);
  return companions;
}
