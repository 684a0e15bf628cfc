/*
 * Asks for the name of a new variant. The typed name is kept in local state and reaches the caller
 * through `onApply`, either from the Create button or from the dialog's own apply action; closing
 * and Cancel both lead to `onCancel`. The name is passed on exactly as typed, even when empty, so
 * rules about names belong to the caller.
 */
import { msg, t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { HelpButton } from '@ui/buttons/HelpButton';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { SemiControlledTextField } from '@ui/fields/SemiControlledTextField';
import { Text } from '@ui/text/Text';
import { useState } from 'react';

interface CreateVariantDialogProps {
  initialName: string;
  /**
   * Adds a sentence explaining why a duplicate is needed; the dialog otherwise behaves the same.
   */
  isDuplicationBeforeEdition?: boolean;
  onApply(name: string): void;
  onCancel(): void;
}

export function CreateVariantDialog({
  initialName,
  isDuplicationBeforeEdition,
  onApply,
  onCancel,
}: CreateVariantDialogProps) {
  // `initialName` counts at mount: a later change of the prop does not alter the field.
  const [name, setName] = useState(initialName);
  return (
    <Dialog
      open
      id="create-variant-dialog"
      title={t('Create a new variant')}
      maxWidth="sm"
      onRequestClose={onCancel}
      onApply={() => onApply(name)}
      actions={[
        <FlatButton key="cancel" label={t('Cancel')} onClick={onCancel} />,
        <DialogPrimaryButton key="create" primary label={t('Create')} onClick={() => onApply(name)} />,
      ]}
      secondaryActions={[<HelpButton key="help" helpPagePath="/objects/custom-objects-prefab-template" />]}
    >
      {isDuplicationBeforeEdition && (
        <Text>{t("This variant can't be modified directly. It must be duplicated first.")}</Text>
      )}
      <SemiControlledTextField
        id="variant-name"
        fullWidth
        autoFocus="desktop"
        floatingLabelFixed
        floatingLabelText={t('Variant name')}
        translatableHintText={msg('Variant name')}
        value={name}
        onChange={setName}
      />
    </Dialog>
  );
}
