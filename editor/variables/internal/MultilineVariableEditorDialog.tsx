/*
 * Edits a text with line breaks in a small dialog. The draft lives here until the dialog closes,
 * and then goes to onClose in one piece.
 */
import { t } from '@foundation/i18n';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { TextField } from '@ui/fields/TextField';
import { useState } from 'react';

interface MultilineVariableEditorDialogProps {
  initialValue: string;
  /** However it is closed, the text is kept. */
  onClose(text: string): void;
}

export function MultilineVariableEditorDialog({ initialValue, onClose }: MultilineVariableEditorDialogProps) {
  // The initial value is just the start of the draft; a later change of the prop doesn't replace
  // what was typed.
  const [text, setText] = useState(initialValue);
  // Shared by the button, the close request and Apply, so there is no way to discard the text.
  const close = () => onClose(text);
  return (
    <Dialog
      open
      aria-label={t('Initial text of the variable')}
      maxWidth="md"
      fullscreen="never-even-on-mobile"
      actions={[<DialogPrimaryButton key="ok" primary label={t('Ok')} onClick={close} />]}
      onRequestClose={close}
      onApply={close}
    >
      <TextField
        multiline
        fullWidth
        rows={5}
        rowsMax={10}
        autoFocus="desktopAndMobileDevices"
        floatingLabelText={t('Initial text of the variable')}
        value={text}
        onChange={(_event, value) => setText(value)}
      />
    </Dialog>
  );
}
