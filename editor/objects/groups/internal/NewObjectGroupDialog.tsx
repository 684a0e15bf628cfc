/*
 * Collects the name, the members and one option for a group in local state, and hands them over as
 * a `NewGroup` when the user confirms. The project isn't changed here: that is up to `onApply`,
 * and cancelling just drops the state. Members are kept together with their objects, so that their
 * current names can be read both for the list and for the result.
 */
import type { vnObject } from '@core/library';
import { useEditRevision } from '@editor/project/edits/useProjectEdits';
import type { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import { msg, t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { HelpButton } from '@ui/buttons/HelpButton';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { Checkbox } from '@ui/fields/Checkbox';
import { SemiControlledTextField } from '@ui/fields/SemiControlledTextField';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { useState } from 'react';
import { ObjectGroupEditor } from '../ObjectGroupEditor';

export interface NewGroup {
  /**
   * Stays empty when the group was already added, because the name field isn't shown then.
   */
  name: string;
  /** Each member gets the variables of all the others. */
  shouldSpreadAnyVariables: boolean;
  /**
   * In the order in which the members were added, with their names as they are at the moment of
   * confirming.
   */
  objectNames: readonly string[];
}

interface NewObjectGroupDialogProps {
  projectScopedContainersAccessor: ProjectScopedContainersAccessor;
  /** An empty group is being filled: it has a name. */
  isGroupAlreadyAdded: boolean;
  onApply(group: NewGroup): void;
  onCancel(): void;
}

/**
 * Suppose "Enemy" is added and then renamed to "Foe" while the dialog is open. `name` is still
 * "Enemy", but `getMemberName` returns "Foe" as long as the object is alive, and falls back to
 * "Enemy" after that.
 */
interface Member {
  name: string;
  /**
   * Undefined if no object was found under the name. The member is kept all the same, with the
   * name it was added by.
   */
  object: vnObject | undefined;
}

/** Tools may rename objects while the dialog is open. Those that stand for parameters don't live that long. */
const getMemberName = ({ name, object }: Member): string => (object?.isAlive ? object.getName() : name);

export function NewObjectGroupDialog(props: NewObjectGroupDialogProps) {
  // Renaming an object doesn't touch the state of this dialog. Following the edits of objects
  // renders it again, so that the list shows the new names.
  useEditRevision(['objects']);
  const [name, setName] = useState('');
  const [shouldSpreadAnyVariables, setShouldSpreadAnyVariables] = useState(false);
  const [members, setMembers] = useState<readonly Member[]>([]);
  const create = () =>
    props.onApply({ name, shouldSpreadAnyVariables, objectNames: members.map(getMemberName) });

  function add(name: string): void {
    // Looked up when the member is added, while `name` still matches the object. The `name` here
    // is that of the object and hides the group's name from the state.
    const objects = props.projectScopedContainersAccessor.get().getObjectsContainersList();
    setMembers([...members, { name, object: objects.findObject(name) }]);
  }

  return (
    <Dialog
      open
      id="create-group-dialog"
      title={t('Create a new group')}
      maxWidth="sm"
      minHeight="sm"
      onRequestClose={props.onCancel}
      onApply={create}
      actions={[
        <FlatButton key="cancel" label={t('Cancel')} onClick={props.onCancel} />,
        <DialogPrimaryButton key="create" primary label={t('Create')} onClick={create} />,
      ]}
      secondaryActions={[<HelpButton key="help" helpPagePath="/objects/object-group" />]}
      fixedContent={
        <ColumnStack noMargin>
          {!props.isGroupAlreadyAdded && (
            <SemiControlledTextField
              id="group-name"
              fullWidth
              commitOnBlur
              floatingLabelFixed
              floatingLabelText={t('Group name')}
              translatableHintText={msg('Group name')}
              autoFocus="desktop"
              value={name}
              onChange={setName}
            />
          )}
          <Checkbox
            label={t('Add any object variable to the group')}
            checked={shouldSpreadAnyVariables}
            onCheck={(_event, checked) => setShouldSpreadAnyVariables(checked)}
          />
        </ColumnStack>
      }
    >
      <ObjectGroupEditor
        projectScopedContainersAccessor={props.projectScopedContainersAccessor}
        groupObjectNames={members.map(getMemberName)}
        onObjectAdded={add}
        onObjectRemoved={(removed) =>
          setMembers(members.filter((member) => getMemberName(member) !== removed))
        }
      />
    </Dialog>
  );
}
