/*
 * Wraps the groups list and its dialog in a component that keeps the selection and the open dialog
 * in its own state.
 */
import type { ObjectGroup } from '@core/library';
import { useState } from 'react';
import { ObjectGroupEditorDialog } from './ObjectGroupEditorDialog';
import { ObjectGroupsList, type ObjectGroupsListProps } from './ObjectGroupsList';

/** For hosts without a selection or dialogs of their own. */
export function ObjectGroupsListWithObjectGroupEditor(
  props: Pick<ObjectGroupsListProps, 'place' | 'projectScopedContainersAccessor'>,
) {
  // May still hold a group that was deleted elsewhere, so `isAlive` is checked before it is passed
  // on.
  const [selected, setSelected] = useState<ObjectGroup | null>(null);
  // Null means closed, while an object whose group is null opens the dialog to create one.
  const [dialog, setDialog] = useState<{ group: ObjectGroup | null } | null>(null);
  return (
    <>
      <ObjectGroupsList
        {...props}
        selectedObjectGroup={selected?.isAlive ? selected : null}
        onSelectObjectGroup={setSelected}
        onCreateGroup={() => setDialog({ group: null })}
        onEditGroup={(group) => setDialog({ group })}
      />
      {dialog && <ObjectGroupEditorDialog {...props} group={dialog.group} onClose={() => setDialog(null)} />}
    </>
  );
}
