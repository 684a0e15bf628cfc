/*
 * Makes the changes to object groups: it copies and moves them, and `editGroups` is the way for
 * other code to report a change of its own. The change runs inside `edit`, and the variants of a
 * custom object follow before the edit ends.
 */
import type { ObjectGroup, ObjectGroupsContainer } from '@core/library';
import type { EditPlace } from '@editor/project/edits/EditTarget';
import { type EditOptions, edit } from '@editor/project/edits/edit';
import {
  followObjectList,
  getValidatedObjectOrGroupName,
  isGlobalGroup,
  type ObjectsPlace,
} from '@editor/project/objects/objectEdits';
import type { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';

/** The objects of a function only stand for its parameters: it keeps its groups itself. */
export const getLocalGroups = ({ eventsFunction, objectsContainer }: ObjectsPlace): ObjectGroupsContainer =>
  (eventsFunction ?? objectsContainer).getObjectGroups();

export const editGroups = <Result>(place: EditPlace, change: () => Result, options?: EditOptions): Result =>
  edit(
    { kind: 'objectGroups', place },
    () => {
      const result = change();
      // Variants have the same groups as their custom object.
      if (place.eventsBasedObject) followObjectList(place);
      return result;
    },
    options,
  );

export function duplicateGroup(
  place: EditPlace,
  accessor: ProjectScopedContainersAccessor,
  groups: ObjectGroupsContainer,
  group: ObjectGroup,
): ObjectGroup {
  // Tells the validation at which level the copy will live, as the name is checked for that scope.
  const global = isGlobalGroup(place.project, group);
  const name = getValidatedObjectOrGroupName(accessor, group.getName(), { global });
  return editGroups(place, () => {
    // Puts the copy right after its source: one at index 2 gets its copy at 3.
    const copy = groups.insertNew(name, groups.getPosition(group.getName()) + 1);
    for (const member of group.getAllObjectsNames().toJSArray()) copy.addObject(member);
    return copy;
  });
}

export function moveGroup(
  place: EditPlace,
  groups: ObjectGroupsContainer,
  group: ObjectGroup,
  neighbor: ObjectGroup,
  isAfter: boolean,
): void {
  const from = groups.getPosition(group.getName());
  const gap = groups.getPosition(neighbor.getName()) + (isAfter ? 1 : 0);
  // Removing the group closes its gap. From 0 to after the one at 2, the gap is 3 and the result
  // 2. Dropping it beside its own place gives `from` and makes no edit.
  const to = gap > from ? gap - 1 : gap;
  if (to !== from) editGroups(place, () => groups.move(from, to));
}
