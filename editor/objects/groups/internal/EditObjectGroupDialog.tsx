/*
 * Edits the members and the variables of an object group in a dialog with two tabs. Member changes
 * go straight to `group`, while variable changes go to the container that `makeGroupVariablesTab`
 * supplies. A single cancelable editor covers both, so Cancel takes back the work of both tabs at
 * once. Apply records the group first, then the objects of the place, and carries the variable
 * changes over to them. Both ways out end in `onClose`.
 */
import type { ObjectGroup } from '@core/library';
import type { EditTarget } from '@editor/project/edits/EditTarget';
import { edit } from '@editor/project/edits/edit';
import { useSerializableObjectsCancelableEditor } from '@editor/project/edits/useCancelableEditor';
import { useEditRevision } from '@editor/project/edits/useProjectEdits';
import { followObjectList, type ObjectsPlace } from '@editor/project/objects/objectEdits';
import type { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import { makeGroupVariablesTab } from '@editor/variables/dialogs/ObjectGroupVariablesDialog';
import { VariablesList } from '@editor/variables/VariablesList';
import { useLazyValue } from '@foundation/hooks/useLazyValue';
import { t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { HelpButton } from '@ui/buttons/HelpButton';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { Column } from '@ui/layout/Column';
import { Tabs } from '@ui/layout/Tabs';
import { TutorialHints } from '@ui/status/TutorialHints';
import { Text } from '@ui/text/Text';
import { useState } from 'react';
import { ObjectGroupEditor } from '../ObjectGroupEditor';

/**
 * These values also serve as the `bodyKey` of the dialog, so switching tabs changes the key of its
 * body.
 */
export type ObjectGroupEditorTab = 'objects' | 'variables';

export interface EditObjectGroupDialogProps {
  group: ObjectGroup;
  place: ObjectsPlace;
  projectScopedContainersAccessor: ProjectScopedContainersAccessor;
  /**
   * Read on the first render only, as the initial state. Changing it while the dialog is open
   * doesn't switch the tab, and leaving it out opens the objects.
   */
  initialTab?: ObjectGroupEditorTab;
  isObjectListLocked?: boolean;
  isVariableListLocked?: boolean;
  /** Called after the changes were applied or taken back. */
  onClose(): void;
}

export function EditObjectGroupDialog(props: EditObjectGroupDialogProps) {
  const { group, place, projectScopedContainersAccessor: accessor, isObjectListLocked } = props;
  const [tab, setTab] = useState(props.initialTab ?? 'objects');
  // The cancelable editor, the list and `apply` all work on this one value. If they had different
  // containers, the edits shown in the list would not be the ones that are applied or taken back.
  const variablesTab = useLazyValue(() =>
    makeGroupVariablesTab(accessor, group, place.eventsBasedObjectVariant),
  );
  const { variablesContainer } = variablesTab;
  const editTarget: EditTarget = { kind: 'objectGroups', place, group };
  // The key `variables` is what `apply` uses to find the serialized variables again, so the two
  // must stay the same.
  const editor = useSerializableObjectsCancelableEditor({
    serializableObjects: new Map(Object.entries({ group, variables: variablesContainer })),
    targets: [editTarget],
    ensurePersistentUuids: true,
    onCancel: props.onClose,
    getFollowers: variablesTab.getFollowers,
  });
  // `group` is changed in place, which React doesn't notice. The member handlers below record
  // their edits with the kind `objectGroups`, and following that kind brings the new names into
  // the next render.
  useEditRevision(['objectGroups']);
  // An empty list shows the "Empty group" text only if the list is locked too. A locked group with
  // one member still gets the editor, which receives the lock.
  const names = group.getAllObjectsNames().toJSArray();

  function apply(): void {
    // Fetched before either call of `applyChanges`, because `refactor` needs the variables as they
    // were before the edits.
    const snapshot = editor.getOriginalContentSerializedElements().get('variables');
    editor.applyChanges(editTarget);
    // The second target is the objects of the place, since carrying over the group's variables
    // changes the members themselves and not just the group.
    editor.applyChanges(
      { kind: 'objects', place },
      () => {
        // Skipped when there is no snapshot or when the tab offers no `refactor`. It has to run
        // before `followObjectList`, which relies on the members having their variables.
        if (snapshot) variablesTab.refactor?.(snapshot);
        // Only now do new members have the variables of the group.
        if (place.eventsBasedObject) followObjectList(place);
      },
      { refactors: true },
    );
    props.onClose();
  }

  return (
    <Dialog
      open
      id="edit-group-dialog"
      title={t('Edit {0}', { 0: group.getName() })}
      fullHeight
      flexColumnBody
      bodyKey={tab}
      onRequestClose={editor.onCancelChanges}
      onApply={apply}
      actions={[
        <FlatButton key="cancel" label={t('Cancel')} onClick={editor.onCancelChanges} />,
        <DialogPrimaryButton key="apply" id="apply-button" primary label={t('Apply')} onClick={apply} />,
      ]}
      secondaryActions={[<HelpButton key="help" helpPagePath="/objects/object-group" />]}
      fixedContent={
        <Tabs<ObjectGroupEditorTab>
          value={tab}
          onChange={setTab}
          options={[
            { value: 'objects', label: t('Objects') },
            { value: 'variables', label: t('Variables') },
          ]}
        />
      }
    >
      {tab === 'variables' ? (
        <Column noMargin expand useFullHeight noOverflowParent>
          {variablesContainer.count() > 0 && <TutorialHints tutorialIds={['intro-variables']} />}
          <VariablesList
            {...variablesTab}
            // Until Apply, nothing but the copy is edited.
            editTarget={undefined}
            projectScopedContainersAccessor={accessor}
            areObjectVariables
            helpPagePath="/all-features/variables/object-variables"
            isListLocked={props.isVariableListLocked}
          />
        </Column>
      ) : isObjectListLocked && names.length === 0 ? (
        <Column expand noMargin alignItems="center" justifyContent="center">
          <Text size="block-title">{t('Empty group')}</Text>
          <Text noMargin>{t('This object group is empty and locked.')}</Text>
        </Column>
      ) : (
        <ObjectGroupEditor
          projectScopedContainersAccessor={accessor}
          groupObjectNames={names}
          onObjectAdded={(name) => edit(editTarget, () => group.addObject(name))}
          onObjectRemoved={(name) => edit(editTarget, () => group.removeObject(name))}
          isObjectListLocked={isObjectListLocked}
        />
      )}
    </Dialog>
  );
}
