/*
 * Edits a student's full name and username in a dialog. Each render compares the fields with the
 * member's present values and collects just the differences; these decide whether Apply is enabled
 * and are what onApply receives. Saving locks the fields and the closing of the dialog. Success
 * closes it, while a failure unlocks it with the typed values kept and a message shown.
 */
import { isUsernameValid, UsernameField, type UsernameStatus } from '@editor/account/UsernameField';
import type { TeamMember, TeamMemberChanges } from '@editor/services/teams';
import { t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { TextField } from '@ui/fields/TextField';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { InlineLoader } from '@ui/status/InlineLoader';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { useState } from 'react';

interface EditStudentDialogProps {
  member: TeamMember;
  onApply: (changes: TeamMemberChanges) => Promise<void>;
  onClose: () => void;
}

/** Gives a student another name. */
export function EditStudentDialog({ member, onApply, onClose }: EditStudentDialogProps) {
  // Missing names become empty strings, so the text fields have a value and an untouched field
  // compares as equal.
  const before = { fullName: member.fullName ?? '', username: member.username ?? '' };
  const [fullName, setFullName] = useState(before.fullName);
  const [username, setUsername] = useState(before.username);
  // Starts as free, so that a change to the full name alone can be applied before the username
  // field has reported a status.
  const [usernameStatus, setUsernameStatus] = useState<UsernameStatus>('free');
  const [isSaving, setIsSaving] = useState(false);
  const [hasFailed, setHasFailed] = useState(false);

  // The full name is compared and sent without outer spaces: "Ann" changed to "Ann " is no change,
  // "Ann Lee " is sent as "Ann Lee". The username goes as typed. A cleared field is sent as an
  // empty string, not left out.
  const changes: TeamMemberChanges = {
    ...(fullName.trim() !== before.fullName && { fullName: fullName.trim() }),
    ...(username !== before.username && { username }),
  };
  const canApply =
    !isSaving &&
    usernameStatus === 'free' &&
    isUsernameValid(username, { allowEmpty: true }) &&
    Object.keys(changes).length > 0;

  const apply = async () => {
    // The dialog's own onApply also leads here and doesn't pass through the disabled button, so
    // the condition has to be checked again.
    if (!canApply) return;
    setIsSaving(true);
    setHasFailed(false);
    try {
      await onApply(changes);
      onClose();
    } catch (error) {
      console.error('An error occurred while editing user:', error);
      setHasFailed(true);
      // Needed only on failure, where the dialog stays open for another try; after success onClose
      // ends it.
      setIsSaving(false);
    }
  };

  return (
    <Dialog
      open
      title={t('Edit student')}
      maxWidth="sm"
      cannotBeDismissed={isSaving}
      onRequestClose={onClose}
      onApply={() => apply()}
      actions={[
        <FlatButton key="close" id="close-button" label={t('Close')} disabled={isSaving} onClick={onClose} />,
        <InlineLoader key="apply" isLoading={isSaving}>
          <DialogPrimaryButton
            primary
            id="apply-button"
            label={t('Apply')}
            disabled={!canApply}
            onClick={() => apply()}
          />
        </InlineLoader>,
      ]}
    >
      <ColumnStack noMargin>
        {hasFailed && (
          <NoticeMessage kind="error">
            {t('An error occurred while editing the student. Please try again.')}
          </NoticeMessage>
        )}
        <TextField
          fullWidth
          floatingLabelText={t('Full name')}
          autoComplete="off"
          value={fullName}
          onChange={(_, text) => setFullName(text)}
          disabled={isSaving}
        />
        <UsernameField
          value={username}
          initialUsername={before.username}
          allowEmpty
          onChange={setUsername}
          onStatusChange={setUsernameStatus}
          disabled={isSaving}
        />
      </ColumnStack>
    </Dialog>
  );
}
