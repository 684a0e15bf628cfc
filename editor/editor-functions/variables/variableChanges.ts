import type { Variable, VariablesContainer } from '@core/library';
import { followVariables, getChangedNames } from '@editor/project/followVariables';
import { followObjectVariables } from '@editor/project/objects/followObjectVariables';
import { getRootVariableName } from '@editor/project/variables';
import { truncateText } from '@foundation/text/truncateText';
import * as z from 'zod';
import { type ChangeLines, checkIsNotInDialog, warnIfRefused } from '../model/changeLists';
import { editAsTool } from '../model/editorChanges';
import { getErrorMessage, quoteNames, refuse } from '../model/results';
import { valueText } from '../model/valueText';
import { getVariableTypeName } from '../projectSummary/simplifiedForms';
import type { ResolvedScope } from '../scopes/resolveScope';
import { checkScopeIsDefaultVariant, complyVariantsInScope } from '../scopes/scopeOperations';
import type { VariableScope } from './resolveVariableScope';
import {
  checkVariableAtPath,
  findVariableAtPath,
  removeVariableAtPath,
  setVariableAtPath,
} from './variablePaths';

export const variableChange = z.strictObject({
  variable_name_or_path: z.string().describe('Such as "Score", "Player.Stats.Life" or "Inventory[2].Name".'),
  value: valueText
    .optional()
    .describe('A string: "5", "true", "Hello", or JSON for an array or a structure: "[1, 2]".'),
  variable_type: z
    .string()
    .optional()
    .describe('"string", "number" or "boolean" forces the type. By default it is told from the value.'),
  delete_this_variable: z.boolean().optional(),
});

export type VariableChange = z.output<typeof variableChange>;

const maxShownValueLength = 200;

/** Null also for a malformed path. */
export function tryFindVariable(path: string, container: VariablesContainer): Variable | null {
  try {
    return findVariableAtPath(path, container);
  } catch {
    return null;
  }
}

/** False for a malformed path, which gets a warning of its own. */
function isMissing(path: string, container: VariablesContainer): boolean {
  try {
    return !findVariableAtPath(path, container);
  } catch {
    return false;
  }
}

/** Throws before any change if the whole call is refused. */
export function applyVariableChanges(
  scope: ResolvedScope,
  target: VariableScope,
  items: VariableChange[],
): ChangeLines {
  const { containers, objects, instances, description } = target;
  for (const object of objects) checkIsNotInDialog(object, `object "${object.getName()}"`);
  for (const container of containers) checkIsNotInDialog(container, `the variables of ${description}`);
  const addsOrDeletes = ({ variable_name_or_path: path, delete_this_variable }: VariableChange) =>
    path && (delete_this_variable || containers.some((container) => isMissing(path, container)));
  if (instances.length === 0 && items.some(addsOrDeletes)) checkScopeIsDefaultVariant(scope);

  const lines: ChangeLines = { changes: [], warnings: [] };
  for (const item of items)
    warnIfRefused(lines, () => {
      const path = item.variable_name_or_path;
      if (!path) refuse('A variable was skipped because "variable_name_or_path" is missing.');
      if (item.delete_this_variable) lines.changes.push(deleteVariable(scope, target, path));
      else
        lines.changes.push(
          setVariable(scope, target, item),
          ...declareInstanceVariableOnObjects(scope, target, path),
          ...describeHiddenGlobal(scope, target, path),
        );
    });
  return lines;
}

/** Events declare the variables that they miss in their scene, so a global one that comes later is easily hidden. */
function describeHiddenGlobal({ project }: ResolvedScope, target: VariableScope, path: string): string[] {
  if (!target.containers.includes(project.getVariables())) return [];
  const name = getRootVariableName(path);
  const scenes = project.layouts
    .filter((scene) => scene.getVariables().has(name))
    .map((scene) => scene.getName());
  return scenes.length > 0
    ? [
        `These scenes have their own variable "${name}", which their events use instead until it is deleted: ${quoteNames(scenes)}.`,
      ]
    : [];
}

/** Runs `change` on each container, as edits. */
function editVariables<Result>(
  place: ResolvedScope,
  { containers, instances }: Pick<VariableScope, 'containers' | 'instances'>,
  change: (container: VariablesContainer) => Result,
  options?: { refactors: boolean },
): Result[] {
  const editEach = () =>
    containers.map((variables) =>
      editAsTool(
        { kind: 'variables', place, variables },
        () => {
          const result = change(variables);
          if (instances.length === 0) complyVariantsInScope(place);
          return result;
        },
        options,
      ),
    );
  // The history of a scene holds the variables of its instances too.
  return place.initialInstances && instances.length > 0
    ? editAsTool({ kind: 'instances', place, instances: place.initialInstances }, editEach, {
        changed: instances,
      })
    : editEach();
}

/** Whether the change gives a variable another type, or drops one: events and instances must follow. */
function mustBeFollowed(
  container: VariablesContainer,
  change: (variables: VariablesContainer) => unknown,
): boolean {
  const [oldVariables, copy] = [new vn.SerializerElement(), new vn.VariablesContainer()];
  container.serializeTo(oldVariables);
  copy.unserializeFrom(oldVariables);
  change(copy);
  const changeset = vn.WholeProjectRefactorer.computeChangesetForVariablesContainer(oldVariables, copy);
  const isFollowed = getChangedNames(changeset).length > 0;
  for (const each of [changeset, copy, oldVariables]) each.delete();
  return isFollowed;
}

/** Events and instances follow the change. */
function changeAndFollow<Result>(
  scope: ResolvedScope,
  { objects }: VariableScope,
  container: VariablesContainer,
  change: () => Result,
): Result {
  // Without them, the items of an array would be compared by their positions.
  container.ensurePersistentUuids();
  const oldVariables = new vn.SerializerElement();
  container.serializeTo(oldVariables);
  const result = change();
  const object = objects.find((each) => each.getVariables() === container);
  if (object) followObjectVariables(scope, object, oldVariables);
  else {
    const changeset = vn.WholeProjectRefactorer.computeChangesetForVariablesContainer(
      oldVariables,
      container,
    );
    followVariables(scope.project, container, changeset, oldVariables);
  }
  oldVariables.delete();
  return result;
}

function deleteVariable(scope: ResolvedScope, target: VariableScope, path: string): string {
  const subject = `${target.description} variable "${path}"`;
  try {
    if (!target.containers.some((container) => findVariableAtPath(path, container))) refuse('not found.');
  } catch (error) {
    refuse(`Could not delete ${subject}: ${getErrorMessage(error)}`);
  }
  const remove = (container: VariablesContainer) => {
    const object = target.objects.find((each) => each.getVariables() === container);
    const change = () => removeVariableAtPath(path, container);
    // The values of its instances would come back with a new variable of the same name.
    if (object) changeAndFollow(scope, target, container, change);
    else change();
  };
  const refactors = target.objects.length > 0 && target.instances.length === 0;
  editVariables(scope, target, remove, { refactors });
  return `Deleted ${subject}.`;
}

function setVariable(scope: ResolvedScope, target: VariableScope, item: VariableChange): string {
  const { variable_name_or_path: path, variable_type: type, value } = item;
  const subject = `${target.description} variable "${path}"`;
  if (value === undefined)
    refuse(`Variable "${path}" was skipped: no "value" provided and it was not marked for deletion.`);
  const findInherited = (container: VariablesContainer) => {
    const instance = target.instances.find((each) => each.getVariables() === container);
    return target.objects.find((object) => object.name === instance?.objectName)?.getVariables();
  };
  try {
    for (const container of target.containers)
      checkVariableAtPath(path, type, container, value, findInherited(container));
  } catch (error) {
    refuse(`Could not change ${subject}: ${getErrorMessage(error)}`);
  }
  const set = (container: VariablesContainer) =>
    setVariableAtPath(path, type, container, value, findInherited(container));
  const refactors =
    target.instances.length === 0 && target.containers.some((container) => mustBeFollowed(container, set));
  const results = editVariables(
    scope,
    target,
    (container) =>
      refactors ? changeAndFollow(scope, target, container, () => set(container)) : set(container),
    { refactors },
  );
  const isRewritten = results.at(-1)?.variableType === 'Number' && /^\s*[+-]?0\d/.test(value);
  const shownValue =
    truncateText(value, maxShownValueLength) +
    (isRewritten
      ? ` (stored as the number ${Number(value)}: to keep the text, pass \`variable_type\`: "string")`
      : '') +
    (results.some((result) => result.convertedArray)
      ? ' (an array on the path is now a structure with the fields "0", "1"…)'
      : '');
  return results.some((result) => result.addedNewVariable)
    ? `Added ${subject} (${results.at(-1)?.variableType}) = ${shownValue}`
    : `Edited ${subject} = ${shownValue}`;
}

function declareInstanceVariableOnObjects(
  scope: ResolvedScope,
  target: VariableScope,
  path: string,
): string[] {
  const name = getRootVariableName(path);
  const variable = target.instances[0]?.getVariables().find(name);
  if (!variable) return [];
  const type = getVariableTypeName(variable);
  const objects = target.objects.filter((object) => !object.getVariables().has(name));
  editVariables(
    scope,
    { containers: objects.map((object) => object.getVariables()), instances: [] },
    (container) => {
      const declared = container.insertNew(name, container.count());
      if (type === 'String') declared.setString('');
      else declared.castTo(vn.Variable.typeAsString(variable.getType()));
    },
  );
  return objects.map(
    ({ name: object }) =>
      `Declared "${name}" (${type}) on object "${object}" too: an instance variable must be declared on its object (the other "${object}" instances keep the default value; events read it with \`${object}.${name}\`).`,
  );
}
