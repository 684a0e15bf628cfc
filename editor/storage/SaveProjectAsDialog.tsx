/*
 * Collects a name and, if asked to, a choice between a linked copy and a separate game, then
 * passes both to `onSave` in one call. The input lives in local state until then, and canceling
 * reports nothing but the cancel itself. Saving is refused while the name is blank. The dialog
 * doesn't close itself: the parent has to stop rendering it after either callback.
 */
import { i18n, type MessageDescriptor, msg, t } from '@foundation/i18n';
import FormControlLabel from '@mui/material/FormControlLabel';
import Radio from '@mui/material/Radio';
import RadioGroup from '@mui/material/RadioGroup';
import { FlatButton } from '@ui/buttons/FlatButton';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { TextField } from '@ui/fields/TextField';
import { isValidateKey } from '@ui/keyboard/keys';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { useState } from 'react';

/**
 * The parent keeps control of the saving itself; this dialog only reports the choice.
 */
interface SaveProjectAsDialogProps {
  /**
   * Read when the dialog mounts. A later change doesn't replace what is in the field.
   */
  nameSuggestion: string;
  nameMaxLength?: number;
  /**
   * An untranslated message, turned into text at render time.
   */
  mainActionLabel?: MessageDescriptor;
  /**
   * Without the option, `onSave` always receives false for `generateNewProjectUuid`.
   */
  displayOptionToGenerateNewProjectUuid: boolean;
  onSave(choice: { name: string; generateNewProjectUuid: boolean }): void;
  onCancel(): void;
}

/** Asks for the name of a copy, and whether the copy is a game of its own. */
export function SaveProjectAsDialog({
  nameSuggestion,
  nameMaxLength,
  mainActionLabel = msg('Save'),
  displayOptionToGenerateNewProjectUuid,
  onSave,
  onCancel,
}: SaveProjectAsDialogProps) {
  const [name, setName] = useState(nameSuggestion);
  const [error, setError] = useState('');
  // Starts with the copy linked to the same game, so a separate one takes a deliberate choice.
  const [generateNewProjectUuid, setGenerateNewProjectUuid] = useState(false);

  // Shared by the button, the validate key and the dialog's apply action, so none of them gets
  // around the check. A name of spaces only is refused.
  const save = () => {
    if (name.trim()) onSave({ name, generateNewProjectUuid });
    else setError(t('Project name cannot be empty.'));
  };

  // Radio values are strings, so the boolean is written as "true" or "false" and read back by
  // comparing with 'true'. Converting with `Boolean` would turn "false" into true.
  return (
    <Dialog
      open
      title={t('Save project as')}
      maxWidth="sm"
      onRequestClose={onCancel}
      onApply={save}
      actions={[
        <FlatButton key="cancel" label={t('Cancel')} onClick={onCancel} />,
        <DialogPrimaryButton key="save" primary label={i18n._(mainActionLabel)} onClick={save} />,
      ]}
    >
      <ColumnStack noMargin>
        <TextField
          autoFocus="desktop"
          fullWidth
          floatingLabelText={t('Project name')}
          value={name}
          maxLength={nameMaxLength}
          errorText={error}
          onChange={(_event, text) => {
            // Typing clears the error at once; the name is checked again at the next save.
            setName(text);
            setError('');
          }}
          onFocus={({ target }) => target.select()}
          onKeyPress={(event) => isValidateKey(event) && save()}
        />
        {displayOptionToGenerateNewProjectUuid && (
          <RadioGroup
            value={String(generateNewProjectUuid)}
            onChange={(_event, value) => setGenerateNewProjectUuid(value === 'true')}
          >
            <FormControlLabel
              value="false"
              control={<Radio color="secondary" size="small" />}
              label={t('Keep the new project linked to this game')}
            />
            <FormControlLabel
              value="true"
              control={<Radio color="secondary" size="small" />}
              label={t('Start a new game from this project')}
            />
          </RadioGroup>
        )}
      </ColumnStack>
    </Dialog>
  );
}
