/*
 * Shows the name of a room with buttons to rename and delete it, and offers the field that names a
 * new room. Both forms use InlineEditTextField, whose callback waits for the managed team's change
 * and closes the field only afterwards, so a rejected change leaves it open. The name on screen
 * comes from the group prop and isn't copied into state here.
 */
import type { TeamGroup } from '@editor/services/teams';
import { msg, t } from '@foundation/i18n';
import { IconButton } from '@ui/buttons/IconButton';
import { failureAlert } from '@ui/dialogs/failureAlert';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { DeleteIcon, EditIcon } from '@ui/icons/icons';
import { CircularProgress } from '@ui/status/CircularProgress';
import { Text } from '@ui/text/Text';
import { useState } from 'react';
import { InlineEditTextField } from './InlineEditTextField';
import { useManagedTeam } from './ManagedTeam';

/**
 * Shared by renaming and creating, so a room can't get a name at creation that the rename field
 * would find too long.
 */
const longestName = 50;

/** The name of a room, which can be changed. */
export function TeamGroupTitle({ group, allowDelete }: { group: TeamGroup; allowDelete: boolean }) {
  const { updateTeamGroup, deleteTeamGroup } = useManagedTeam();
  const { showAlert } = useAlertDialogs();
  /** Null until the field was open once. */
  const [isEditing, setIsEditing] = useState<boolean | null>(null);
  // Disables the delete button while a deletion runs, so a second click can't send it again.
  const [isDeleting, setIsDeleting] = useState(false);

  const remove = async () => {
    setIsDeleting(true);
    try {
      await deleteTeamGroup(group);
    } catch (error) {
      console.error(`An error occurred when deleting the group ${group.id}:`, error);
      // Comes before the awaited alert, so the button works again while the message is still open.
      // After a successful deletion the flag stays set, which keeps the button disabled until the
      // parent stops showing the group.
      setIsDeleting(false);
      await showAlert(failureAlert(msg('Could not delete the room'), error));
    }
  };

  if (isEditing)
    return (
      <InlineEditTextField
        aria-label={t('Name of the room')}
        value={group.name}
        maxLength={longestName}
        emptyErrorText={t('Group name cannot be empty.')}
        callbackErrorText={t('An error occurred while renaming the group name. Please try again later.')}
        callback={async (name) => {
          // If this rejects, the next line is skipped and the error goes on to the field, which
          // was given its own text for it.
          await updateTeamGroup(group, name);
          setIsEditing(false);
        }}
        onCancel={() => setIsEditing(false)}
      />
    );
  return (
    <div style={{ display: 'flex', alignItems: 'center', gap: 4 }}>
      <Text
        size="block-title"
        noMargin
        allowBrowserAutoTranslate={false}
        style={{ overflowWrap: 'anywhere' }}
      >
        {group.name}
      </Text>
      <IconButton
        size="small"
        tooltip={msg('Rename the room')}
        autoFocus={isEditing === false}
        onClick={() => setIsEditing(true)}
      >
        <EditIcon fontSize="small" />
      </IconButton>
      {allowDelete && (
        <IconButton
          size="small"
          tooltip={msg('Delete the room')}
          disabled={isDeleting}
          onClick={() => remove()}
        >
          {isDeleting ? <CircularProgress size={10} /> : <DeleteIcon fontSize="small" />}
        </IconButton>
      )}
    </div>
  );
}

export function NewTeamGroupNameField({ onDismiss }: { onDismiss: () => void }) {
  const { createTeamGroup } = useManagedTeam();
  return (
    <InlineEditTextField
      aria-label={t('New group name')}
      hintText={t('New group name')}
      value=""
      maxLength={longestName}
      emptyErrorText={t('Group name cannot be empty.')}
      callbackErrorText={t('An error occurred while creating the group. Please try again later.')}
      callback={async (name) => {
        await createTeamGroup(name);
        // Reached only once the group was created; cancelling calls the same onDismiss without
        // creating anything.
        onDismiss();
      }}
      onCancel={onDismiss}
    />
  );
}
