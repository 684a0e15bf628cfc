/*
 * Shows the teachers, student accounts and pending invitations of a team, and opens the dialogs
 * that add to them. The parts share one store through `useManagedTeam`. They don't edit its lists
 * themselves: they call a method for the change, then refresh the lists concerned, and the new
 * state renders them again. The free seats are derived from the same lists and decide which ways
 * of adding students or teachers are offered. The main dialog also keeps what its sub-dialogs need
 * between them, such as the new passwords.
 */
import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { CollaboratorRow } from '@editor/account/collaborators/CollaboratorRow';
import type { TeamMember } from '@editor/services/teams';
import { msg, t } from '@foundation/i18n';
import { useStoreValue } from '@foundation/Store';
import { escapeMarkdown } from '@foundation/text/escapeMarkdown';
import { FlatButton } from '@ui/buttons/FlatButton';
import { IconButton } from '@ui/buttons/IconButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { Chip } from '@ui/chips/Chip';
import { Dialog } from '@ui/dialogs/Dialog';
import { failureAlert } from '@ui/dialogs/failureAlert';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { AddIcon, DeleteIcon, ReloadIcon } from '@ui/icons/icons';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { LongList } from '@ui/layout/LongList';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { Text } from '@ui/text/Text';
import { UiThemeContext } from '@ui/themes/UiThemeContext';
import { type CSSProperties, useContext, useState } from 'react';
import { getManagedTeam, type NewStudent, useManagedTeam } from '../ManagedTeam';
import { getAddTeacherErrorText, getInviteStudentErrorText, getRemoveTeacherErrorText } from '../teamErrors';
import { getAvailableSeats, groupMembersByGroup } from '../teamMembers';
import { CreateStudentAccountsPanel, CreateStudentsDialog } from './CreateStudentsDialog';
import { InviteByEmailDialog } from './InviteByEmailDialog';
import { NewStudentsDialog } from './NewStudentsDialog';
import { StudentAccounts } from './StudentAccounts';

/**
 * One at a time, or null for none. The dialog with the new passwords isn't among them: it depends
 * on `newStudents` alone, so it can appear whichever of these is open.
 */
type SubDialog = 'invite teacher' | 'create students' | 'invite student';

const rowStyle: CSSProperties = { display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: 8 };

function Divider() {
  const { dialog } = useContext(UiThemeContext);
  return <div style={{ borderTop: `1px solid ${dialog.separator}`, margin: '8px 0' }} />;
}

/** The accounts of a team. It shows nothing until they are loaded. */
export function ManageSeatsDialog({ onClose }: { onClose: () => void }) {
  const managed = useManagedTeam();
  // Takes the whole state, because the groups and the seats together depend on nearly every list
  // in it.
  const state = useStoreValue(managed.store, (all) => all);
  const [subDialog, setSubDialog] = useState<SubDialog | null>(null);
  const [isCreating, setIsCreating] = useState(false);
  // Holds the passwords until their dialog is closed, which empties the list and so drops them.
  const [newStudents, setNewStudents] = useState<NewStudent[]>([]);
  const [lastInvited, setLastInvited] = useState<string | null>(null);
  const members = groupMembersByGroup(state);
  // With 10 seats, 4 active students, 2 teachers and 1 invitation, this is 10 - 4 - 1 - 1 = 4. It
  // can still be null when the lists below are loaded, for example while the invitations are
  // missing.
  const seats = getAvailableSeats(getManagedTeam(state), state);
  // Has to stay below the hooks, which React needs in the same order at every render.
  if (!members || !state.admins) return null;

  const createStudents = async (quantity: number) => {
    // Refuses an unknown number of seats as well as too few: null and 0 stop at `!seats`, and a
    // negative number is below any positive quantity. With 3 seats, 3 students pass and 4 don't.
    if (isCreating || !seats || quantity > seats) return;
    // Until this is reset, the dialog can't be dismissed and its Close button is disabled. The
    // passwords arrive in the state of this component, so they would be lost if it were unmounted
    // meanwhile.
    setIsCreating(true);
    setNewStudents(await managed.createTeamMembers(quantity));
    setIsCreating(false);
    // The passwords don't wait for it: they are shown only once.
    void managed.refreshMembers();
  };
  // Forgets the last invited address, too. Otherwise the message about it would greet the user
  // when the student dialog is opened again.
  const closeSubDialog = () => {
    setSubDialog(null);
    setLastInvited(null);
  };
  // An unknown number counts as having seats, so the buttons don't wait for the invitations to
  // load. Creating accounts does need the number: its dialog and panel are rendered once `seats`
  // isn't null.
  const hasSeats = seats === null || seats > 0;

  return (
    <Dialog
      open
      fullHeight
      title={t('Manage seats')}
      cannotBeDismissed={isCreating}
      onRequestClose={onClose}
      actions={[<FlatButton key="close" label={t('Close')} disabled={isCreating} onClick={onClose} />]}
    >
      <ColumnStack noMargin>
        <Teachers admins={state.admins} />
        <span>
          <RaisedButton
            primary
            icon={<AddIcon fontSize="small" />}
            label={t('Invite teacher')}
            disabled={!hasSeats}
            onClick={() => setSubDialog('invite teacher')}
          />
        </span>
        <Divider />
        <div style={rowStyle}>
          <Text size="sub-title" noMargin>
            {t('Student accounts')}
          </Text>
          <RefreshButton />
          <span style={{ flex: 1 }} />
          <Text noMargin>
            <span style={{ opacity: 0.7 }}>{t('Seats available:')}</span>
            {'\u00a0'}
            <b>{seats}</b>
          </Text>
          {hasSeats && (
            <>
              <RaisedButton
                primary
                icon={<AddIcon fontSize="small" />}
                label={t('Create students')}
                onClick={() => setSubDialog('create students')}
              />
              <span style={rowStyle}>
                <Text noMargin>{t('or')}</Text>
                <FlatButton
                  primary
                  leftIcon={<AddIcon fontSize="small" />}
                  label={t('Invite students')}
                  onClick={() => setSubDialog('invite student')}
                />
              </span>
            </>
          )}
        </div>
        {state.members?.length === 0 && seats !== null && (
          <CreateStudentAccountsPanel
            availableSeats={seats}
            isCreating={isCreating}
            onCreate={createStudents}
          />
        )}
        <Invitations />
        {state.members && state.members.length > 0 && <StudentAccounts members={members} />}
      </ColumnStack>
      {subDialog === 'invite teacher' && (
        <InviteByEmailDialog
          title={t('Invite a teacher')}
          formName="inviteTeacher"
          explanation={t(
            'Inviting a user will provide them admin capabilities over the student accounts, as well as all the subscription perks. Only accounts without an existing subscription can be invited.',
          )}
          getErrorText={getAddTeacherErrorText}
          onInvite={async (email) => {
            // There is no catch, so a failure reaches InviteByEmailDialog, which stays open and
            // shows it. After a success the dialog closes at once, without waiting for the list of
            // teachers.
            try {
              await managed.setTeamAdmin(email, true);
              closeSubDialog();
            } finally {
              // Only the answer may have been lost.
              await managed.refreshAdmins();
            }
          }}
          onClose={closeSubDialog}
        />
      )}
      {subDialog === 'invite student' && (
        <InviteByEmailDialog
          title={t('Invite a student')}
          formName="inviteStudent"
          explanation={t(
            "You can add students who already have a Varnoth account. They will receive a notification to accept the invitation. If they don't have an account, they can create one with their student email.",
          )}
          getErrorText={getInviteStudentErrorText}
          lastInvited={lastInvited}
          onInvite={async (email) => {
            // Removes the message about the previous address, so that it doesn't stand next to an
            // error about this one.
            setLastInvited(null);
            try {
              await managed.setTeamMember(email, true);
              // Unlike with teachers, the dialog stays open, so that several students can be
              // invited one after the other.
              setLastInvited(email);
            } finally {
              // Both lists count towards the free seats. As InviteByEmailDialog awaits this, its
              // button stays disabled until they are loaded again.
              await Promise.all([managed.refreshMembers(), managed.refreshInvitations()]);
            }
          }}
          onClose={closeSubDialog}
        />
      )}
      {subDialog === 'create students' && seats !== null && (
        <CreateStudentsDialog
          availableSeats={seats}
          isCreating={isCreating}
          onCreate={createStudents}
          onClose={closeSubDialog}
        />
      )}
      {newStudents.length > 0 && (
        <NewStudentsDialog students={newStudents} onClose={() => setNewStudents([])} />
      )}
    </Dialog>
  );
}

/**
 * Lists the teachers and lets the user remove any but themselves: the row with the user's own id
 * is disabled. The row being removed is disabled, too, so that it can't be clicked twice.
 */
function Teachers({ admins }: { admins: TeamMember[] }) {
  const { setTeamAdmin, refreshAdmins } = useManagedTeam();
  const userId = useAuthenticatedUser(({ session }) => session?.userId);
  // The teacher whose removal is running, by email, or null when there is none.
  const [removedEmail, setRemovedEmail] = useState<string | null>(null);
  const [error, setError] = useState<string | null>(null);

  const remove = async (email: string) => {
    setRemovedEmail(email);
    setError(null);
    try {
      await setTeamAdmin(email, false);
      // Awaited before the row is enabled again, so that a removed teacher is already off the list
      // by then.
      await refreshAdmins();
    } catch (failure) {
      console.error('An error occurred while removing a teacher:', failure);
      setError(getRemoveTeacherErrorText(failure));
    }
    // Reached after a failure as well, since the catch doesn't throw again. The teacher can then
    // be removed with another click.
    setRemovedEmail(null);
  };

  return (
    <section aria-label={t('Teacher accounts')}>
      <Text size="sub-title" noMargin>
        {t('Teacher accounts')}
      </Text>
      <LongList
        items={admins}
        rowHeight={48}
        renderRow={({ id, username, fullName, email }) => (
          <CollaboratorRow
            key={id}
            username={username}
            fullName={fullName}
            email={email}
            disabled={id === userId || email === removedEmail}
            onDelete={() => void remove(email)}
          />
        )}
      />
      {error && <NoticeMessage kind="error">{error}</NoticeMessage>}
    </section>
  );
}

/**
 * Loads members and invitations together, because a student who accepts moves from one list to the
 * other. With just one of them reloaded, that student could appear in both or in neither.
 */
function RefreshButton() {
  const { refreshMembers, refreshInvitations } = useManagedTeam();
  const [isRefreshing, setIsRefreshing] = useState(false);
  const refresh = async () => {
    setIsRefreshing(true);
    await Promise.all([refreshMembers(), refreshInvitations()]);
    setIsRefreshing(false);
  };
  return (
    <IconButton size="small" tooltip={msg('Refresh')} disabled={isRefreshing} onClick={() => refresh()}>
      <ReloadIcon fontSize="small" />
    </IconButton>
  );
}

/**
 * Lists the invitations nobody has answered yet. Removing one takes a confirmation, a fresh look
 * at whether it is still pending, the request itself and another refresh.
 */
function Invitations() {
  const { store, refreshMembers, refreshInvitations, setTeamMember } = useManagedTeam();
  const invitations = useStoreValue(store, (state) => state.invitations);
  const { showAlert, showConfirmation } = useAlertDialogs();
  // Covers a list that isn't loaded as well as an empty one, so the heading and the divider vanish
  // with the last invitation.
  if (!invitations?.length) return null;

  const refresh = () => Promise.all([refreshMembers(), refreshInvitations()]);
  const remove = async (email: string) => {
    // For the texts of the dialogs only, where characters such as `_` or `*` in an address would
    // be read as Markdown. The comparisons and the request below need the plain `email`.
    const name = escapeMarkdown(email);
    const isConfirmed = await showConfirmation({
      title: msg('Remove invitation?'),
      message: msg('The invitation sent to {email} will be cancelled.', { email: name }),
      confirmButtonLabel: msg('Remove'),
      dismissButtonLabel: msg('Back'),
      level: 'warning',
      maxWidth: 'xs',
    });
    if (!isConfirmed) return;
    // The student may have accepted while the confirmation was open. Without this refresh, the
    // check below would still find the invitation in the old list.
    await refresh();
    // Read from the store, since the `invitations` of this closure are those of the render in
    // which the button was clicked.
    const { invitations: latest, members, loadErrors } = store.getState();
    // If the invitations couldn't be loaded, the list proves nothing. The invitation then counts
    // as pending and its removal is attempted.
    const isPending = loadErrors.invitations || latest?.some((each) => each.email === email);
    if (!isPending) {
      // Otherwise, another teacher has removed it.
      if (members?.some((member) => member.email === email))
        await showAlert({
          title: msg('Invitation already accepted'),
          message: msg('{email} has already accepted the invitation and joined the team.', { email: name }),
        });
      return;
    }
    try {
      // The same method sends an invitation with `true`; `false` takes it back.
      await setTeamMember(email, false);
    } catch (error) {
      console.error('An error occurred while removing invitation:', error);
      await showAlert(
        failureAlert(
          msg('Could not remove invitation'),
          error,
          msg('An unexpected error occurred. The list has been refreshed.'),
        ),
      );
    }
    // Runs after a failed request, too, as the catch doesn't throw again. The invitation may be
    // gone even though the answer got lost.
    await refresh();
  };

  return (
    <>
      <Divider />
      <section aria-label={t('Pending invitations')}>
        <Text size="sub-title" noMargin>
          {t('Pending invitations')}
        </Text>
        <LongList
          items={invitations}
          rowHeight={34}
          renderRow={({ email }) => (
            <div key={email} style={rowStyle}>
              <Text size="body-small" color="secondary" noMargin allowBrowserAutoTranslate={false}>
                {email}
              </Text>
              <Chip size="small" label={t('Pending')} />
              <IconButton
                size="small"
                tooltip={msg('Remove the invitation of {email}', { email })}
                onClick={() => remove(email)}
              >
                <DeleteIcon fontSize="small" />
              </IconButton>
            </div>
          )}
        />
      </section>
    </>
  );
}
