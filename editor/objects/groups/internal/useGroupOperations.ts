/*
 * Offers duplicating, renaming, moving, removing and making global for the groups of one place.
 * Each operation first finds out whether the group belongs to the local or the global container,
 * then passes the change on to the shared edit functions. Removing and making global ask the user
 * first, and check the group again after the answer because it may have changed in between.
 */
import type { ObjectGroup, ObjectGroupsContainer } from '@core/library';
import {
  canObjectOrGroupBeGlobal,
  isGlobalGroup,
  type ObjectsPlace,
  renameObjectOrGroup,
} from '@editor/project/objects/objectEdits';
import type { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import { msg } from '@foundation/i18n';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { duplicateGroup, editGroups, getLocalGroups, moveGroup } from '../groupEdits';

/** What users do with the groups of a place, with the questions that go with it. */
export function useGroupOperations(place: ObjectsPlace, accessor: ProjectScopedContainersAccessor) {
  const { showAlert, showConfirmation, showDeleteConfirmation } = useAlertDialogs();
  const localGroups = getLocalGroups(place);
  // Undefined for a place without a global container. Every group then counts as local, and
  // `setAsGlobal` does nothing.
  const globalGroups = place.globalObjectsContainer?.getObjectGroups();
  const isGlobal = (group: ObjectGroup) => isGlobalGroup(place.project, group);
  const getContainer = (group: ObjectGroup): ObjectGroupsContainer =>
    globalGroups && isGlobal(group) ? globalGroups : localGroups;

  return {
    localGroups,
    globalGroups,
    isGlobal,
    duplicate: (group: ObjectGroup) => duplicateGroup(place, accessor, getContainer(group), group),
    rename: (group: ObjectGroup, name: string) => renameObjectOrGroup(place, accessor, group, name),
    // Moves within the group's own container only. Changing from local to global is left to
    // `setAsGlobal`.
    move: (group: ObjectGroup, neighbor: ObjectGroup, isAfter: boolean) =>
      moveGroup(place, getContainer(group), group, neighbor, isAfter),

    /** Events that name the group stay as they are. */
    async remove(group: ObjectGroup): Promise<void> {
      const isConfirmed = await showDeleteConfirmation({
        title: msg('Remove group'),
        message: msg("Are you sure you want to remove this group? This can't be undone."),
      });
      // The container and the name are read after the answer, so a group that was renamed while
      // the question was open is removed under its new name.
      if (isConfirmed && group.isAlive) editGroups(place, () => getContainer(group).remove(group.getName()));
    },

    async setAsGlobal(group: ObjectGroup, position?: number): Promise<void> {
      if (!globalGroups) return;
      const name = group.getName();
      const title = msg('Set as global group');
      if (globalGroups.has(name)) {
        const message = msg(
          'A global object with this name already exists. Please change the group name before setting it as a global group',
        );
        return showAlert({ title, message });
      }
      // Ends without a message of its own, before the user is asked anything.
      if (!canObjectOrGroupBeGlobal(place, name)) return;
      const isConfirmed = await showConfirmation({
        title,
        message: msg(
          'Global elements help manage objects across multiple scenes and are recommended for frequently used objects. This action cannot be undone. Do you want to set this as global group?',
        ),
        confirmButtonLabel: msg('Set as global'),
      });
      // An agent may have deleted or renamed it meanwhile.
      if (!isConfirmed || !group.isAlive || globalGroups.has(group.getName())) return;
      // Both steps are one edit, so the group is not recorded as being in both containers or in
      // neither.
      editGroups(place, () => {
        // Inserting comes first, while the local container still holds the group. With 3 global
        // groups and no position it goes to index 3, the end. A position of 0 is kept, since `??`
        // replaces only null and undefined.
        globalGroups.insert(group, position ?? globalGroups.count());
        localGroups.remove(group.getName());
      });
    },
  };
}
