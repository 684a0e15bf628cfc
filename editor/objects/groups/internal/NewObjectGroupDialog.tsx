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
  name: string;
  /** Each member gets the variables of all the others. */
  shouldSpreadAnyVariables: boolean;
  objectNames: readonly string[];
}

interface NewObjectGroupDialogProps {
  projectScopedContainersAccessor: ProjectScopedContainersAccessor;
  /** An empty group is being filled: it has a name. */
  isGroupAlreadyAdded: boolean;
  onApply(group: NewGroup): void;
  onCancel(): void;
}

export function NewObjectGroupDialog(props: NewObjectGroupDialogProps) {
  const [name, setName] = useState('');
  const [shouldSpreadAnyVariables, setShouldSpreadAnyVariables] = useState(false);
  const [objectNames, setObjectNames] = useState<readonly string[]>([]);
  const create = () => props.onApply({ name, shouldSpreadAnyVariables, objectNames });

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
        groupObjectNames={objectNames}
        onObjectAdded={(added) => setObjectNames([...objectNames, added])}
        onObjectRemoved={(removed) => setObjectNames(objectNames.filter((each) => each !== removed))}
      />
    </Dialog>
  );
}
