/*
 * Shows a bell with a dot for unseen notifications, and a popover that lists them.
 * `describeNotification` decides what can be listed, and its result gives the text, the icon and
 * what a click does. Marking as seen goes to the server first; the list changes when the
 * notifications have been loaded again. An invitation to a team opens its own dialog instead of
 * being marked.
 */
import { AuthenticatedUserContext, useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { type SeenNotifications, type UserNotification, userApi } from '@editor/services/user';
import { RouterContext } from '@editor/workbench/RouterContext';
import { i18n, msg, t } from '@foundation/i18n';
import { getRelativeOrAbsoluteDisplayDate } from '@foundation/text/getRelativeOrAbsoluteDisplayDate';
import Popover from '@mui/material/Popover';
import { IconButton } from '@ui/buttons/IconButton';
import { TextButton } from '@ui/buttons/TextButton';
import { Records } from '@ui/errors/RecordBoundary';
import { outlineIcon } from '@ui/icons/outlineIcon';
import { List } from '@ui/lists/List';
import { ListItem } from '@ui/lists/ListItem';
import { CircularProgress } from '@ui/status/CircularProgress';
import { DotBadge } from '@ui/status/DotBadge';
import { Text } from '@ui/text/Text';
import { UiThemeContext } from '@ui/themes/UiThemeContext';
import { Bell, MessageCircle, Trophy, UserPlus } from 'lucide-react';
import { useContext, useState } from 'react';
import { describeNotification, type TeamInvitation } from './notifications';
import { TeamInvitationDialog } from './TeamInvitationDialog';

const BellIcon = outlineIcon(Bell);
/**
 * The keys are the `kind` of a description, so a new kind needs an entry here to have an icon.
 */
const icons = {
  feedback: outlineIcon(MessageCircle),
  achievement: outlineIcon(Trophy),
  invitation: outlineIcon(UserPlus),
};
/**
 * With 12 notifications, 5 are listed and "Load more..." shows the other 7 at once. With exactly
 * 5, there is no such button.
 */
const initiallyShown = 5;

/** The bell, with what happened to the user's games and teams. */
export function NotificationChip() {
  const user = useContext(AuthenticatedUserContext);
  const notifications = useAuthenticatedUser((state) => state.notifications);
  // Serves as the open state, too: the popover is open while there is an element to attach it to.
  const [anchor, setAnchor] = useState<HTMLElement | null>(null);
  // Kept here rather than in the list, because the popover closes when an invitation is opened and
  // its dialog has to outlast that.
  const [invitation, setInvitation] = useState<TeamInvitation | null>(null);
  if (!notifications) return null;

  // Takes either a list of single notifications or one that stands for a whole range. A failed
  // request is just logged, so callers can await this without a catch and the notifications stay
  // unseen.
  const markAsSeen = async (body: SeenNotifications) => {
    // Read at the time of the call, as the session may have changed or ended since the last
    // render.
    const { session } = user.store.getState();
    if (!session) return;
    try {
      await userApi('POST /notification/action/mark-as-seen', { session, body });
      // Nothing is marked locally, so the dots disappear with this refresh.
      await user.refresh('notifications');
    } catch (error) {
      console.error('An error occurred while marking notifications as seen:', error);
    }
  };
  // Skips notifications without a description. Otherwise the dot could point to something that the
  // list doesn't show.
  const hasUnseen = notifications.some((each) => !each.seenAt && describeNotification(each));
  const close = () => setAnchor(null);

  return (
    <>
      <IconButton
        size="small"
        color="inherit"
        tooltip={msg('Notifications')}
        aria-haspopup="dialog"
        onClick={({ currentTarget }) => {
          setAnchor(currentTarget);
          // Not awaited: the popover opens at once with the notifications at hand, and newer ones
          // appear when they arrive.
          void user.refresh('notifications');
        }}
      >
        <DotBadge overlap="circle" color="error" invisible={!hasUnseen}>
          <BellIcon fontSize="small" />
        </DotBadge>
      </IconButton>
      <Popover
        open={anchor !== null}
        anchorEl={anchor}
        onClose={close}
        anchorOrigin={{ vertical: 'bottom', horizontal: 'right' }}
        transformOrigin={{ vertical: 'top', horizontal: 'right' }}
        slotProps={{ paper: { style: { display: 'flex', maxHeight: '80%' } } }}
      >
        <NotificationList
          notifications={notifications}
          canMarkAll={hasUnseen}
          onMarkAll={() =>
            // Notifications that this version doesn't show count, too.
            markAsSeen({ afterNotification: { notificationId: notifications[0]!.id } })
          }
          onMark={({ id }) => void markAsSeen({ notifications: [{ notificationId: id, seen: true }] })}
          onOpenInvitation={setInvitation}
          onClose={close}
        />
      </Popover>
      {invitation && <TeamInvitationDialog invitation={invitation} onClose={() => setInvitation(null)} />}
    </>
  );
}

interface NotificationListProps {
  /**
   * Includes those without a description, which the list leaves out.
   */
  notifications: UserNotification[];
  /**
   * False for an empty list, too. `onMarkAll` depends on that, since it takes the id of the first
   * notification.
   */
  canMarkAll: boolean;
  onMarkAll: () => Promise<void>;
  onMark: (notification: UserNotification) => void;
  onOpenInvitation: (invitation: TeamInvitation) => void;
  onClose: () => void;
}

function NotificationList(props: NotificationListProps) {
  const { addRouteArguments } = useContext(RouterContext);
  const { notification: colors } = useContext(UiThemeContext);
  // The popover unmounts its content when it closes, so the list is short again the next time.
  const [isExpanded, setIsExpanded] = useState(false);
  const [isMarkingAll, setIsMarkingAll] = useState(false);
  // Pairs each notification with its description and drops those without one. The length of this
  // list, not of the full one, decides about the empty text and "Load more...".
  const listed = props.notifications.flatMap((notification) => {
    const description = describeNotification(notification);
    return description ? [{ notification, description }] : [];
  });

  const markAll = async () => {
    // Disables the button and shows the spinner until the notifications have been loaded again, so
    // that the request isn't sent twice.
    setIsMarkingAll(true);
    await props.onMarkAll();
    setIsMarkingAll(false);
  };
  // Closes the popover first, whatever the notification leads to. An invitation then opens its
  // dialog, and the others go to their target, if they have one, and are marked.
  const open = ({ notification, description }: (typeof listed)[number]) => {
    props.onClose();
    if (description.invitation) {
      // It stays unseen until it is answered.
      props.onOpenInvitation(description.invitation);
      return;
    }
    if (description.target) addRouteArguments(description.target);
    // One that was seen before needs no further request.
    if (!notification.seenAt) props.onMark(notification);
  };

  return (
    <div
      role="dialog"
      aria-label={t('Notifications')}
      style={{ display: 'flex', flexDirection: 'column', width: 'min(400px, 100vw)', minHeight: 0 }}
    >
      <div style={{ display: 'flex', alignItems: 'center', gap: 8, padding: '8px 16px' }}>
        <Text size="block-title" noMargin style={{ flex: 1 }}>
          {t('Notifications')}
        </Text>
        {isMarkingAll && <CircularProgress size={20} />}
        <TextButton
          edge="end"
          label={t('Mark all as read')}
          disabled={!props.canMarkAll || isMarkingAll}
          onClick={() => markAll()}
        />
      </div>
      <div style={{ overflowY: 'auto' }}>
        <List>
          {listed.length === 0 && <ListItem primaryText={t('You have 0 notifications.')} disabled />}
          <Records>
            {listed.slice(0, isExpanded ? undefined : initiallyShown).map((entry) => {
              const { notification, description } = entry;
              // `kind` is set for whatever gets here, as entries without a description were
              // dropped from `listed`.
              const Icon = icons[description.kind];
              return (
                <ListItem
                  key={notification.id}
                  leftIcon={<Icon fontSize="small" />}
                  primaryText={description.text}
                  secondaryText={getRelativeOrAbsoluteDisplayDate({
                    i18n,
                    dateAsNumber: notification.createdAt,
                    sameDayFormat: 'timeAgo',
                    dayBeforeFormat: 'yesterday',
                    sameWeekFormat: 'timeAgo',
                    relativeLimit: 'currentWeek',
                  })}
                  secondaryTextSize="body-small"
                  isGreyed={!!notification.seenAt}
                  displayDot={!notification.seenAt}
                  dotColor={colors.badgeColor}
                  onClick={() => open(entry)}
                />
              );
            })}
          </Records>
        </List>
        {listed.length > initiallyShown && !isExpanded && (
          <div style={{ display: 'flex', justifyContent: 'center', paddingBottom: 8 }}>
            <TextButton label={t('Load more...')} onClick={() => setIsExpanded(true)} />
          </div>
        )}
      </div>
    </div>
  );
}
