/*
 * Shows a teacher's classrooms: a lobby, rooms that students are dragged into, a toggle for AI and
 * the way to the seats dialog. TeamSection starts the load, groups the members from the shared
 * store and switches to the projects of one member when asked. Classrooms handles the changes: a
 * drop on a room calls the managed team, and until that call settles a pending move shows the
 * student in the new room. Moves and the AI toggle go through one helper that keeps the last
 * failure for the notice under the header.
 */
import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import type { TeamGroup, TeamMember } from '@editor/services/teams';
import { RouterContext } from '@editor/workbench/RouterContext';
import { t } from '@foundation/i18n';
import { useStoreValue } from '@foundation/Store';
import { getServiceErrorText } from '@foundation/services/WebApiError';
import { FlatButton } from '@ui/buttons/FlatButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { createDropTarget } from '@ui/dragAndDrop/createDropTarget';
import { Toggle } from '@ui/fields/Toggle';
import { AddIcon, ReloadIcon } from '@ui/icons/icons';
import { LongList } from '@ui/layout/LongList';
import { SectionContainer, SectionRow } from '@ui/layout/SectionContainer';
import { Surface } from '@ui/layout/Surface';
import { EmptyMessage } from '@ui/status/EmptyMessage';
import { LoadedContent } from '@ui/status/LoadedContent';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { Text } from '@ui/text/Text';
import { UiThemeContext } from '@ui/themes/UiThemeContext';
import { useWindowSize } from '@ui/window/useWindowSize';
import { ArrowRight } from 'lucide-react';
import { type CSSProperties, type ReactNode, useContext, useEffect, useState } from 'react';
import { getManagedTeam, useManagedTeam } from './ManagedTeam';
import { ManageSeatsDialog } from './seats/ManageSeatsDialog';
import { NewTeamGroupNameField, TeamGroupTitle } from './TeamGroupTitle';
import { TeamMemberProjectsView } from './TeamMemberProjectsView';
import { memberDragType, TeamMemberRow } from './TeamMemberRow';
import {
  compareMembersByName,
  type GroupEntry,
  type GroupedMembers,
  getAvailableSeats,
  groupMembersByGroup,
} from './teamMembers';

/**
 * Uses the drag type of the member rows: with another type, a dragged row wouldn't be accepted
 * here. What getItem returns on a drop is the member given to beginDrag.
 */
const RoomDropTarget = createDropTarget<TeamMember>(memberDragType);

const headerStyle: CSSProperties = { display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: 8 };
/**
 * Passed to LongList as row heights. The first equals the minHeight that TeamMemberRow sets on its
 * row, so change the two together.
 */
const [memberHeight, roomHeight] = [32, 70];
const panelStyle: CSSProperties = { padding: '12px 16px', borderRadius: 8 };

/** The classes of a teacher: students in the lobby and in rooms, and their projects. */
export function TeamSection() {
  // Undefined without a session, in which case the effect below doesn't load anything.
  const userId = useAuthenticatedUser(({ session }) => session?.userId);
  const managed = useManagedTeam();
  // Takes the whole state, because the managed team, the grouping and the load errors are all
  // derived from it.
  const state = useStoreValue(managed.store, (all) => all);
  // The teacher's id is stored with the member and compared on each render. If teacher A opened
  // the projects and the user is now B, the ids differ and the classrooms are shown instead.
  const [shownMember, setShownMember] = useState<{ member: TeamMember; teacherId?: string } | null>(null);
  // Loads again when the user changes, as the teams belong to the account. The hook has to stay
  // above the early return, since React needs the same hooks in the same order on each render.
  useEffect(() => {
    if (userId) void managed.load();
  }, [userId, managed]);

  // Whose projects they are may not be told to another teacher.
  if (shownMember && shownMember.teacherId === userId)
    return <TeamMemberProjectsView member={shownMember.member} onClickBack={() => setShownMember(null)} />;
  const { teams, loadErrors } = state;
  // A missing team has two meanings, told apart by teams: if teams is set, the user manages none
  // and gets a message; if not, LoadedContent deals with the wait or the error.
  const team = getManagedTeam(state);
  return (
    <SectionContainer subtitle={<TeacherResourcesCard />}>
      {teams && !team ? (
        <EmptyMessage>{t('You do not manage a team yet.')}</EmptyMessage>
      ) : (
        <LoadedContent
          value={groupMembersByGroup(state)}
          error={Object.values(loadErrors).find(Boolean)}
          errorText={t("Can't load your classrooms. Verify your internet connection or try again later.")}
          onRetry={() => void managed.load()}
        >
          {(members) => (
            <Classrooms
              members={members}
              onShowProjects={(member) => setShownMember({ member, teacherId: userId })}
            />
          )}
        </LoadedContent>
      )}
    </SectionContainer>
  );
}

/** Shows why when the change fails. */
type TryToChange = (change: () => Promise<void>) => Promise<void>;

interface ClassroomsProps {
  members: GroupedMembers;
  onShowProjects: (member: TeamMember) => void;
}

/**
 * Gets the members already grouped, but reads the store as well for seats and load errors. The
 * dialog, the new room field, the pending move and the last failure live here, so they are lost
 * when TeamSection switches to a member's projects.
 */
function Classrooms({ members: { lobby, rooms }, onShowProjects }: ClassroomsProps) {
  const { isMobile } = useWindowSize();
  const { store, refreshMembers, updateTeamMemberGroup } = useManagedTeam();
  const state = useStoreValue(store, (all) => all);
  const [isRefreshing, setIsRefreshing] = useState(false);
  const [isCreatingRoom, setIsCreatingRoom] = useState(false);
  const [isManagingSeats, setIsManagingSeats] = useState(false);
  /** A move that the service hasn't made yet. */
  const [pendingMove, setPendingMove] = useState<{ member: TeamMember; group: TeamGroup } | null>(null);
  /** Why the last change wasn't made. */
  const [changeError, setChangeError] = useState<unknown>(null);

  // Doesn't reject when the change fails: the error is logged and kept for the notice. Callers can
  // therefore put their cleanup right after the await, as move and the AI toggle do. Each new
  // attempt first clears the earlier error.
  const tryToChange: TryToChange = async (change) => {
    setChangeError(null);
    try {
      await change();
    } catch (error) {
      console.error('Unable to change the classrooms:', error);
      setChangeError(error);
    }
  };
  // Failures are read from loadErrors in the store, not caught here. The warning built from them
  // is hidden while a refresh runs, so it doesn't describe an attempt that is being replaced.
  const refresh = async () => {
    setIsRefreshing(true);
    await refreshMembers();
    setIsRefreshing(false);
  };
  const move = async (member: TeamMember, group: TeamGroup) => {
    // The object's identity marks this one move. If Ann is dropped on room 1 and then Ben on room
    // 2 before the first call settles, the state holds Ben's move; the end of Ann's call finds
    // another object and leaves it alone. Clearing without the comparison would take Ben out of
    // room 2 too early.
    const pending = { member, group };
    setPendingMove(pending);
    await tryToChange(() => updateTeamMemberGroup(member, group));
    // The next one may be on its way.
    setPendingMove((current) => (current === pending ? null : current));
  };

  // Needs both an empty lobby and empty rooms: a lobby is also empty when each student has a room,
  // and the hint about having no students would then be wrong. With no rooms at all, every gives
  // true and the lobby decides.
  const hasNobody = lobby.length === 0 && rooms.every(({ members }) => members.length === 0);
  // Null stands for a number of seats that can't be told, and the hint about managing seats is
  // held back then. Zero seats still count as known, hence the comparison with null instead of a
  // test for truth.
  const knowsSeats = getAvailableSeats(getManagedTeam(state), state) !== null;
  const seatsBox = (
    <SeatsBox>
      <TeamAiSettingToggle tryToChange={tryToChange} />
      <RaisedButton
        primary
        label={isMobile ? t('Manage') : t('Manage seats')}
        onClick={() => setIsManagingSeats(true)}
      />
    </SeatsBox>
  );
  // The lobby leaves isTemporary at its default; only a room marks a row as not yet confirmed.
  const renderMember = (member: TeamMember, isTemporary = false) => (
    <TeamMemberRow
      key={member.id}
      member={member}
      isTemporary={isTemporary}
      onListUserProjects={() => onShowProjects(member)}
    />
  );
  // Adds a student whose move is pending to the room's own members. The delete button depends on
  // this extended list, so a room that looks empty in the store can't be deleted from here while a
  // student is on the way. A drop is accepted from anyone, also from a member of the same room.
  const renderRoom = ({ group, members }: GroupEntry) => {
    // Either a falsy value or the member who is being moved into this very room.
    const arrives = pendingMove?.group.id === group.id && pendingMove.member;
    // The store may list the student here before the pending move is cleared. This then turns
    // false, so the student isn't shown twice and the row loses its temporary look. With members 1
    // and 2, an arriving 3 is added, but an arriving 2 is not.
    const isNew = arrives && members.every(({ id }) => id !== arrives.id);
    const shown = isNew ? [...members, arrives] : members;
    return (
      <RoomDropTarget
        key={group.id}
        canDrop={() => true}
        drop={(monitor) => void move(monitor.getItem(), group)}
      >
        {({ connectDropTarget, isOver }) =>
          connectDropTarget(
            <section aria-label={group.name}>
              <Room isOver={isOver}>
                <TeamGroupTitle group={group} allowDelete={shown.length === 0} />
                <LongList
                  items={shown.toSorted(compareMembersByName)}
                  rowHeight={memberHeight}
                  renderRow={(member) => renderMember(member, isNew && member.id === arrives.id)}
                />
              </Room>
            </section>,
          )
        }
      </RoomDropTarget>
    );
  };

  return (
    <>
      <SectionRow>
        <div style={headerStyle}>
          <Text size="title" noMargin>
            {t('Classrooms')}
          </Text>
          <FlatButton
            primary
            leftIcon={<ReloadIcon fontSize="small" />}
            label={isMobile ? t('Refresh') : t('Refresh dashboard')}
            disabled={isRefreshing}
            onClick={() => refresh()}
          />
          <span style={{ flex: 1 }} />
          {seatsBox}
        </div>
        {!isRefreshing && Object.values(state.loadErrors).some(Boolean) && (
          <div style={{ marginTop: 8 }}>
            <NoticeMessage kind="warning">
              {t('What you see may be out of date: the last refresh failed.')}
            </NoticeMessage>
          </div>
        )}
        {!!changeError && (
          <div style={{ marginTop: 8 }}>
            <NoticeMessage kind="error">{getServiceErrorText(changeError)}</NoticeMessage>
          </div>
        )}
      </SectionRow>
      <SectionRow>
        <Surface background="medium" variant="outlined" style={panelStyle}>
          <section aria-label={t('Lobby')}>
            <Text size="block-title" noMargin>
              {t('Lobby')}
            </Text>
            {hasNobody && knowsSeats ? (
              <EmptyMessage>
                {t(
                  'You don\'t have any active students. Click on "Manage seats" to add students or teachers to your team.',
                )}
              </EmptyMessage>
            ) : (
              <LongList
                items={lobby.filter(({ id }) => id !== pendingMove?.member.id).toSorted(compareMembersByName)}
                rowHeight={memberHeight}
                renderRow={(member) => renderMember(member)}
              />
            )}
          </section>
        </Surface>
      </SectionRow>
      <SectionRow>
        <div style={{ ...headerStyle, marginBottom: 8 }}>
          <Text size="section-title" noMargin style={{ flex: 1 }}>
            {t('Rooms')}
          </Text>
          <RaisedButton
            primary
            icon={isMobile && <AddIcon fontSize="small" />}
            label={isMobile ? t('Create') : t('Create a new room')}
            onClick={() => setIsCreatingRoom(true)}
          />
        </div>
        {isCreatingRoom && <NewTeamGroupNameField onDismiss={() => setIsCreatingRoom(false)} />}
        {rooms.length === 0 && !isCreatingRoom && (
          <EmptyMessage>{t('Create a room and drag and drop members in it.')}</EmptyMessage>
        )}
        <div style={{ display: 'flex', flexDirection: 'column', gap: 8 }}>
          <LongList items={rooms} rowHeight={roomHeight} renderRow={renderRoom} />
        </div>
      </SectionRow>
      {isManagingSeats && <ManageSeatsDialog onClose={() => setIsManagingSeats(false)} />}
    </>
  );
}

/**
 * While a member is dragged over it, the room gets a lighter surface and a dashed line. That line
 * is an outline and not a border, so it takes no space and the content doesn't shift.
 */
function Room({ isOver, children }: { isOver: boolean; children: ReactNode }) {
  const { dropIndicator } = useContext(UiThemeContext);
  return (
    <Surface
      background={isOver ? 'light' : 'medium'}
      variant="outlined"
      style={{ ...panelStyle, ...(isOver && { outline: `2px dashed ${dropIndicator.canDrop}` }) }}
    >
      {children}
    </Surface>
  );
}

function SeatsBox({ children }: { children: ReactNode }) {
  const { dialog } = useContext(UiThemeContext);
  return (
    <div
      style={{ ...headerStyle, border: `1px solid ${dialog.separator}`, borderRadius: 8, padding: '4px 8px' }}
    >
      {children}
    </div>
  );
}

function TeamAiSettingToggle({ tryToChange }: { tryToChange: TryToChange }) {
  const { store, updateTeam } = useManagedTeam();
  // The toggle holds no copy of the setting and follows the store. It counts as on only if
  // hideAskAi is exactly false, so without a team or with the setting absent it appears off.
  const classrooms = useStoreValue(store, (state) => getManagedTeam(state)?.classrooms);
  const [isUpdating, setIsUpdating] = useState(false);
  // The label speaks of enabling while the setting speaks of hiding, so the value is inverted:
  // switching on sends hideAskAi false. Spreading the current classrooms first keeps the other
  // settings.
  const toggle = async (isEnabled: boolean) => {
    setIsUpdating(true);
    // The service replaces all of these settings.
    await tryToChange(() => updateTeam({ classrooms: { ...classrooms, hideAskAi: !isEnabled } }));
    // Also reached after a failure, because tryToChange keeps the error to itself, so the toggle
    // can be used again.
    setIsUpdating(false);
  };
  return (
    <Toggle
      label={t('Enable AI for students')}
      toggled={classrooms?.hideAskAi === false}
      disabled={isUpdating}
      onToggle={(_, isEnabled) => void toggle(isEnabled)}
    />
  );
}

function TeacherResourcesCard() {
  const { navigateToRoute } = useContext(RouterContext);
  return (
    <Surface background="medium" variant="outlined" style={{ ...panelStyle, maxWidth: 480 }}>
      <Text size="block-title" noMargin>
        {t('Content for Teachers')}
      </Text>
      <Text color="secondary">
        {t('Access Varnoth’s resources for teaching game development and promote careers in technology.')}
      </Text>
      <FlatButton
        primary
        fullWidth
        label={t('See all')}
        rightIcon={<ArrowRight size={16} />}
        onClick={() => navigateToRoute('learn', { 'learn-category': 'education-curriculum' })}
      />
    </Surface>
  );
}
