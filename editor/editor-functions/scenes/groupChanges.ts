/*
 * Applies one requested change to an object group of a scope: creates it if it is missing, deletes
 * it, renames it or changes its members. Objects that join are given the behaviors and variables
 * that the remaining members share, so these have to be determined after the removals and before
 * the additions. Completed steps are reported in the `changes` of the `SceneChange` that is passed
 * along, and objects that can't be found in its `warnings`. Each edit comes after the checks that
 * can refuse it.
 */
import type { ObjectGroup, vnObject } from '@core/library';
import { editGroups } from '@editor/objects/groups/groupEdits';
import { listBehaviorNamesCommonToObjects } from '@editor/project/objects/behaviors';
import { followObjectBehaviors, renameObjectOrGroup } from '@editor/project/objects/objectEdits';
import * as z from 'zod';
import { checkIsNotInDialog, warnIfRefused } from '../model/changeLists';
import { asTool, editAsTool } from '../model/editorChanges';
import { quoteNames, refuse } from '../model/results';
import { findObjectInScope, getObjectsOfObjectOrGroup } from '../objects/findObjects';
import { checkObjectsAreNotBeingEdited } from '../objects/objectArguments';
import { getVariableTypeName } from '../projectSummary/simplifiedForms';
import type { InstancesScope } from '../scopes/instancesScope';
import {
  makeScopeProjectScopedContainersAccessor,
  withScopeObjectsContainersList,
} from '../scopes/scopeOperations';
import type { SceneChange } from './SceneChange';

export const groupChange = z.strictObject({
  group_name: z.string().min(1).describe('A group that does not exist is created.'),
  new_group_name: z.string().optional(),
  delete_this_group: z.boolean().optional(),
  objects_to_add: z
    .array(z.string())
    .optional()
    .describe('They get the behaviors and variables that all objects of the group have.'),
  objects_to_remove: z.array(z.string()).optional(),
});

type GroupChange = z.output<typeof groupChange>;

/**
 * A new array, so a list taken before an edit doesn't follow that edit.
 */
const getMemberNames = (group: ObjectGroup): string[] => [...group.objectNames];

/**
 * Objects and groups share one set of names, looked up in the scope and, if there is one, in the
 * global container. `consequence` completes the sentence of either message.
 */
function checkIsNameFree(scope: InstancesScope, name: string, consequence: string): void {
  const { objectsContainer, globalObjectsContainer, label } = scope;
  if (getObjectsOfObjectOrGroup(objectsContainer, globalObjectsContainer, name))
    refuse(
      `An object or group named "${name}" already exists (in ${label}${globalObjectsContainer ? ' or globally' : ''}): ${consequence}.`,
    );
  const safeName = vn.Project.getSafeName(name);
  if (safeName !== name)
    refuse(`Events could not use the name "${name}": ${consequence}. Try "${safeName}".`);
}

/** Throws if the whole item is refused. */
export function applyChangedGroup(change: SceneChange, item: GroupChange): void {
  const { scope, changes } = change;
  const { group_name: name } = item;
  const groups = scope.objectsContainer.getObjectGroups();
  // An empty new name, or the current one, means no renaming, so neither is a reason to refuse a
  // missing group.
  const newName = item.new_group_name !== name && item.new_group_name ? item.new_group_name : null;
  // A missing group is created unless the item only makes sense for an existing one. Removing
  // objects alone is refused, but together with objects to add it creates the group, and a bare
  // `group_name` creates an empty one.
  if (!groups.has(name)) {
    const names = groups.groups.map((group) => group.getName());
    const refuseMissing = (consequence: string) =>
      refuse(
        `Group "${name}" not found in ${scope.label}: ${consequence}. Existing groups are: ${names.length > 0 ? quoteNames(names) : '(none)'}.`,
      );
    if (item.delete_this_group) refuseMissing('nothing was deleted');
    if (newName) refuseMissing('no group was renamed');
    if (item.objects_to_remove?.length && !item.objects_to_add?.length)
      refuseMissing('no objects were removed from it');
    checkIsNameFree(scope, name, `group "${name}" was NOT created`);
    editGroups(scope, () => groups.insertNew(name, groups.count()), asTool);
    changes.push(`Created group "${name}" in ${scope.label}.`);
  }
  const group = groups.get(name);
  checkIsNotInDialog(group, `group "${name}"`);
  // Deletion returns at once, so a new name or members in the same item are ignored.
  if (item.delete_this_group) {
    editGroups(scope, () => groups.remove(name), asTool);
    changes.push(`Deleted group "${name}" from ${scope.label}.`);
    return;
  }
  // Renaming comes before the members, so that the lines about them carry the name that the group
  // ends up with.
  if (newName) warnIfRefused(change, () => renameGroup(change, group, newName));
  if (item.objects_to_add || item.objects_to_remove) changeMembers(change, group, item);
}

function renameGroup({ scope, changes }: SceneChange, group: ObjectGroup, newName: string): void {
  const oldName = group.getName();
  checkIsNameFree(scope, newName, `group "${oldName}" was NOT renamed`);
  // The accessor has to be released even if the renaming throws, hence the `finally`.
  const { accessor, dispose } = makeScopeProjectScopedContainersAccessor(scope);
  try {
    editGroups(scope, () => renameObjectOrGroup(scope, accessor, group, newName, asTool), asTool);
  } finally {
    dispose();
  }
  changes.push(`Renamed group "${oldName}" to "${group.getName()}" in ${scope.label}.`);
}

function changeMembers(change: SceneChange, group: ObjectGroup, item: GroupChange): void {
  const { scope, changes, warnings } = change;
  const { objects_to_add: toAdd = [], objects_to_remove: toRemove = [] } = item;
  // It may just have been renamed.
  const name = group.getName();
  // Computed without touching the group. With the members A and B, A to remove and B, C, C to add,
  // `kept` is B and `joining` is C. An object in both lists is removed and joins again.
  const kept = getMemberNames(group).filter((member) => !toRemove.includes(member));
  const joining = [...new Set(toAdd)]
    .filter((objectName) => !kept.includes(objectName))
    .flatMap((objectName) => {
      const object = findObjectInScope(scope, objectName);
      if (!object)
        warnings.push(
          `Object "${objectName}" not found in ${scope.label}, so it was not added to group "${name}".`,
        );
      return object ?? [];
    });
  // Runs before `apply`, so that a refusal leaves the members as they were instead of half
  // changed.
  checkObjectsAreNotBeingEdited(joining);
  const apply = () => {
    // Removals come first: `join` looks at the members that are left, so an object on its way out
    // has no say in what they have in common.
    for (const member of toRemove) group.removeObject(member);
    return join(scope, group, joining);
  };
  const shared = editGroups(scope, apply, asTool);
  const members = getMemberNames(group);
  changes.push(
    `Group "${name}" in ${scope.label} now contains ${members.length} object(s): ${members.join(', ') || '(none)'}.`,
  );
  if (joining.length > 0 && shared)
    changes.push(
      `Object(s) ${quoteNames(joining.map((object) => object.getName()))} newly added to group "${name}" now have the ${shared} that the rest of the group has in common (a group is the "intersection" of its objects), added to them if they did not already have them.`,
    );
}

/** Gives the objects what the members have in common, so that the group's events stay valid. Returns what that is. */
function join(scope: InstancesScope, group: ObjectGroup, objects: vnObject[]): string {
  const { project, objectsContainer, globalObjectsContainer } = scope;
  // The newcomers aren't members yet, and must not be: one that lacks a behavior would take it out
  // of the common list.
  const members = getMemberNames(group).flatMap((name) => findObjectInScope(scope, name) ?? []);
  const behaviorNames = listBehaviorNamesCommonToObjects(members);
  const variables = withScopeObjectsContainersList(scope, (list) =>
    vn.ObjectRefactorer.mergeVariableContainers(list, group),
  );
  // Turned into text now, since `variables` is deleted below. Any member can give the type of a
  // common behavior; `members[0]!` relies on an empty group having no common ones.
  const shared = {
    behavior: behaviorNames.map((name) => `"${name}" (${members[0]!.getBehavior(name).getTypeName()})`),
    variable: variables.variables.map((variable) => `"${variable.name}" (${getVariableTypeName(variable)})`),
  };
  // Each object gets its own edit. A scope without a global container passes its own container in
  // both places.
  for (const object of objects) {
    group.addObject(object.getName());
    editAsTool({ kind: 'objects', place: scope, object }, () => {
      vn.ObjectRefactorer.fillMissingGroupVariablesToObject(object, variables);
      for (const name of behaviorNames)
        vn.ObjectRefactorer.fillMissingGroupBehaviorToObject(
          project.getCurrentPlatform(),
          globalObjectsContainer ?? objectsContainer,
          objectsContainer,
          object,
          group,
          name,
        );
      if (behaviorNames.length > 0) followObjectBehaviors(scope, object);
    });
  }
  variables.delete();
  // A kind without items is left out, and two kinds are joined by "and". With nothing in common
  // the result is an empty string, and `changeMembers` then leaves out its second line.
  return Object.entries(shared)
    .filter(([, items]) => items.length > 0)
    .map(([kind, items]) => `${kind}(s) ${items.join(', ')}`)
    .join(' and ');
}
