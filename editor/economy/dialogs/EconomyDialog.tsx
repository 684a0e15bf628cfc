/*
 * Gives the economy forms a shared frame with title, introduction, error notice and the buttons to
 * cancel and save. The calling form owns the fields and passes a finished body, or null while the
 * input isn't valid. Saving locks the form until the promise settles: success calls onClose,
 * failure shows the reason and unlocks it.
 */
import { useIsMounted } from '@foundation/hooks/useIsMounted';
import { t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { InlineLoader } from '@ui/status/InlineLoader';
import { Text } from '@ui/text/Text';
import { type ReactNode, useState } from 'react';
import { Stack } from '../PanelSection';
import { ProblemNotice } from '../ProblemNotice';

interface EconomyDialogProps<Body> {
  /** The dialog is "economy-value-dialog", its button "economy-value-save". */
  name: string;
  title: string;
  introduction: string;
  /** What is saved; null while something that was typed can't be. */
  body: Body | null;
  /**
   * Has to reject when saving fails; a promise that resolves closes the dialog.
   */
  save(body: Body): Promise<void>;
  onClose(): void;
  children: ReactNode;
}

/** A form of the economy. It closes once it is saved, and keeps what was typed when that fails. */
export function EconomyDialog<Body>(props: EconomyDialogProps<Body>) {
  const { name, title, introduction, body, onClose, children } = props;
  const [isSaving, setIsSaving] = useState(false);
  const [error, setError] = useState('');
  const isMounted = useIsMounted();

  const save = async () => {
    // The save button is disabled in these cases, but onApply of the dialog also leads here, so
    // the check is repeated.
    if (body === null || isSaving) return;
    setIsSaving(true);
    setError('');
    try {
      await props.save(body);
      // isSaving stays true after success, because the parent is expected to remove the dialog in
      // onClose. A parent that keeps it mounted would be left with a locked form.
      if (isMounted.current) onClose();
    } catch (failure) {
      // A failure that arrives after the dialog is gone has nowhere to be shown.
      if (!isMounted.current) return;
      setError((failure as Error | null)?.message || t('This could not be saved. Try again.'));
      setIsSaving(false);
    }
  };
  // During a save the fieldset disables the form controls inside it, so what is on screen stays
  // the same as the body being sent.
  return (
    <Dialog
      open
      id={`economy-${name}-dialog`}
      maxWidth="sm"
      title={title}
      cannotBeDismissed={isSaving}
      onRequestClose={onClose}
      onApply={() => save()}
      actions={[
        <FlatButton
          key="cancel"
          id={`economy-${name}-cancel`}
          label={t('Cancel')}
          disabled={isSaving}
          onClick={onClose}
        />,
        <InlineLoader key="save" isLoading={isSaving}>
          <DialogPrimaryButton
            primary
            id={`economy-${name}-save`}
            label={t('Save')}
            disabled={body === null || isSaving}
            onClick={() => save()}
          />
        </InlineLoader>,
      ]}
    >
      <fieldset disabled={isSaving} style={{ border: 0, margin: 0, padding: 0, minWidth: 0 }}>
        <Stack>
          <Text noMargin>{introduction}</Text>
          {children}
          {error && <ProblemNotice id={`economy-${name}-error`} problem={error} />}
        </Stack>
      </fieldset>
    </Dialog>
  );
}
