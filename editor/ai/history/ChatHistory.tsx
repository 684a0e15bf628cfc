/*
 * Shows the list of chats with its filter, its sections and the actions on each chat. What is
 * listed comes from the shared chat state: the operations fetch, rename, archive or delete, and
 * the list is worked out again from the summaries on each render. Opening a chat or starting a new
 * one is left to the parent through onStartOrOpenChat, whose answer also decides whether the
 * selected chat may be deleted. Each row keeps only its renaming state for itself.
 */
import type { AiRequestSummary } from '@editor/services/generation';
import { useLongTouch } from '@foundation/hooks/useLongTouch';
import { i18n, type MessageDescriptor, msg, t } from '@foundation/i18n';
import Skeleton from '@mui/material/Skeleton';
import { styled } from '@mui/material/styles';
import { FlatButton } from '@ui/buttons/FlatButton';
import { IconButton } from '@ui/buttons/IconButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { Records } from '@ui/errors/RecordBoundary';
import { InlineRenameInput } from '@ui/fields/InlineRenameInput';
import { AddIcon, FilterIcon, MoreIcon, ReloadIcon } from '@ui/icons/icons';
import { ScrollView } from '@ui/layout/ScrollView';
import { ContextMenu, type ContextMenuHandle } from '@ui/menus/ContextMenu';
import { ElementWithContextMenu } from '@ui/menus/ElementWithContextMenu';
import { CenteredEmptyMessage } from '@ui/status/EmptyMessage';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { RetryPlaceholder } from '@ui/status/RetryPlaceholder';
import { Text } from '@ui/text/Text';
import { useWindowSize } from '@ui/window/useWindowSize';
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { useAiChats, useAiChatsState } from '../AiChats';
import type { AiRequestFilter } from '../ChatService';
import { isSameGame } from '../gameVersions';
import { getAiRequestTitle } from '../model/aiRequest';
import {
  deleteAiRequest,
  fetchAiRequestSummaries,
  onLoadMoreAiRequestSummaries,
  onLoadMoreGameAiRequestSummaries,
  renameAiRequest,
  setAiRequestArchived,
  setAiRequestSummariesFilter,
} from '../operations/aiRequestStorage';

const noChats = msg('Your chats with the AI will be listed here. Start by asking anything!');
/**
 * For each filter: its name in the menu, the heading above the list, and what is said when no chat
 * passes it.
 */
const filters: Record<
  AiRequestFilter,
  { label: MessageDescriptor; title: MessageDescriptor; empty: MessageDescriptor }
> = {
  active: { label: msg('Active'), title: msg('Recents'), empty: noChats },
  archived: { label: msg('Archived'), title: msg('Archived'), empty: msg('No archived chat.') },
  all: { label: msg('All'), title: msg('All chats'), empty: noChats },
};

/**
 * The status of the summary, except that 'waiting-for-user' takes its place while an edit of the
 * selected chat waits for approval.
 */
type ItemStatus = 'working' | 'waiting-for-user' | 'error' | 'suspended' | 'ready';

/**
 * A chat that is 'ready' has no entry, as its row shows no dot.
 */
const statuses: Record<Exclude<ItemStatus, 'ready'>, { label: MessageDescriptor; color: string }> = {
  working: { label: msg('Working'), color: 'var(--theme-secondary-color)' },
  'waiting-for-user': { label: msg('Waiting for you'), color: 'var(--theme-message-warning-color)' },
  error: { label: msg('Stopped on an error'), color: 'var(--theme-message-error-color)' },
  suspended: { label: msg('Paused'), color: 'var(--theme-text-disabled-color)' },
};

/**
 * The button takes the width that is left. Its minWidth of 0 lets it become narrower than its
 * text, without which a long title would push the menu button out instead of ending in an
 * ellipsis.
 */
const Item = styled('div')({
  display: 'flex',
  alignItems: 'center',
  borderRadius: 6,
  '&:hover': { backgroundColor: 'var(--theme-list-item-hover-background-color)' },
  '&.selected': {
    backgroundColor: 'var(--theme-selection-background-color)',
    color: 'var(--theme-selection-color)',
  },
  '& .open': {
    display: 'flex',
    flex: 1,
    alignItems: 'center',
    gap: 6,
    minWidth: 0,
    padding: '6px 8px',
    border: 'none',
    background: 'none',
    color: 'inherit',
    font: 'inherit',
    textAlign: 'left',
    cursor: 'pointer',
  },
  '& .title': { flex: 1, overflow: 'hidden', whiteSpace: 'nowrap', textOverflow: 'ellipsis' },
  '& .archived': { opacity: 0.7 },
});

/**
 * Deleting is left to the list, because it asks for confirmation and may first have to leave the
 * chat.
 */
interface AskAiHistoryItemProps {
  summary: AiRequestSummary;
  onOpen: () => void;
  onDelete: () => void;
}

/** One chat of the list. */
function AskAiHistoryItem({ summary, onOpen, onDelete }: AskAiHistoryItemProps) {
  const chats = useAiChats();
  const { id, archivedAt } = summary;
  const isSelected = useAiChatsState((state) => state.selectedAiRequestId === id);
  // The state holds a pending approval without regard to the row, so it is shown on the selected
  // chat and on no other.
  const isWaiting = useAiChatsState(
    (state) => state.selectedAiRequestId === id && !!state.pendingEditApproval,
  );
  const [isRenaming, setIsRenaming] = useState(false);
  const { isMobile } = useWindowSize();
  const menu = useRef<ContextMenuHandle>(null);
  // Right click and long touch both pass their own position. The button for the actions, which is
  // left out on mobile, opens the same menu at its own corner.
  const openMenu = ({ clientX, clientY }: { clientX: number; clientY: number }) =>
    menu.current?.open(clientX, clientY);
  const { contextMenuProps } = useLongTouch(openMenu, { context: 'chat' });
  const title = getAiRequestTitle(summary);
  // The wait for the user goes first: a selected chat that is 'working' but needs an approval
  // shows as 'waiting-for-user'.
  const itemStatus: ItemStatus = isWaiting ? 'waiting-for-user' : summary.status;
  const status = itemStatus === 'ready' ? null : statuses[itemStatus];
  if (isRenaming)
    return (
      <Item>
        <InlineRenameInput
          initialValue={title}
          onEndRenaming={(newTitle) => {
            // The row comes back at once, without waiting for the new title to be stored.
            setIsRenaming(false);
            void renameAiRequest(chats, id, newTitle);
          }}
        />
      </Item>
    );
  // The dot has no text of its own, so its label is given both to screen readers and as a tooltip.
  // An empty title is replaced for display only: renaming still starts from the empty one.
  return (
    <Item
      className={isSelected ? 'selected' : undefined}
      {...contextMenuProps}
      onContextMenu={(event) => {
        // Keeps the browser's own menu from opening together with this one.
        event.preventDefault();
        openMenu(event);
      }}
    >
      <button type="button" className="open" aria-current={isSelected} title={title} onClick={onOpen}>
        <span className={archivedAt ? 'title archived' : 'title'}>{title || t('Untitled chat')}</span>
        {status && (
          <span
            role="img"
            aria-label={i18n._(status.label)}
            title={i18n._(status.label)}
            style={{ width: 7, height: 7, borderRadius: 4, backgroundColor: status.color }}
          />
        )}
      </button>
      {!isMobile && (
        <IconButton
          size="small"
          color="inherit"
          tooltip={msg('Chat actions')}
          onClick={({ currentTarget }) => {
            // Opens the menu below the button, at its left edge, wherever in the button the click
            // was.
            const { left, bottom } = currentTarget.getBoundingClientRect();
            menu.current?.open(left, bottom);
          }}
        >
          <MoreIcon style={{ fontSize: 16 }} />
        </IconButton>
      )}
      <ContextMenu
        ref={menu}
        buildMenuTemplate={() => [
          { label: t('Rename'), click: () => setIsRenaming(true) },
          {
            label: archivedAt ? t('Unarchive') : t('Archive'),
            // Turns the present state around. Delete appears in the menu only once archivedAt is
            // set, so a chat has to be archived before it can be deleted.
            click: () => void setAiRequestArchived(chats, id, !archivedAt),
          },
          { label: t('Delete'), visible: !!archivedAt, click: onDelete },
        ]}
      />
    </Item>
  );
}

interface ChatHistoryProps {
  /** Null for a new chat. Returns false if the user stays with the present one. */
  onStartOrOpenChat: (aiRequestId: string | null) => Promise<boolean>;
}

/** The chats so far, the latest first. Those of the open project come before the others. */
export function ChatHistory({ onStartOrOpenChat }: ChatHistoryProps) {
  const chats = useAiChats();
  const { showConfirmation } = useAlertDialogs();
  const allSummaries = useAiChatsState((state) => state.aiRequestSummaries);
  const filter = useAiChatsState((state) => state.aiRequestSummariesFilter);
  const gameId = useAiChatsState((state) => state.aiRequestSummariesGameId);
  const isLoading = useAiChatsState((state) => state.isLoadingSummaries);
  const hasFailed = useAiChatsState((state) => !!state.summariesError);
  const canLoadMore = useAiChatsState((state) => !!state.nextPage);
  const canLoadMoreOfGame = useAiChatsState((state) => !!state.gameNextPage);
  const selectedAiRequestId = useAiChatsState((state) => state.selectedAiRequestId);
  const userId = useAiChatsState((state) => state.userId);
  // Fetches again when another user logs in or the user logs out. The void matters: React would
  // take a returned promise for a cleanup function.
  useEffect(() => void fetchAiRequestSummaries(chats), [chats, userId]);

  // Filtered here too, so a chat leaves the list as soon as its archivedAt changes in the state.
  // With 'active', a chat without archivedAt compares false to false and stays, while an archived
  // one compares true to false and goes. The order is by creation, so a chat that goes on does not
  // move up. Sorting works on a copy and leaves the map as it is.
  const summaries = [...allSummaries.values()]
    .filter(({ archivedAt }) => filter === 'all' || !!archivedAt === (filter === 'archived'))
    .sort((a, b) => Date.parse(b.createdAt) - Date.parse(a.createdAt));
  // Chats about any version of the open game belong here, not just those with the very same id.
  // Without an open game, or for a chat without one, the test is false and the chat goes to the
  // others.
  const ofGame = summaries.filter(
    (summary) => !!gameId && !!summary.gameId && isSameGame(chats.preferences, summary.gameId, gameId),
  );
  const others = summaries.filter((summary) => !ofGame.includes(summary));
  // The section is also there when none of its chats is loaded or passes the filter but more can
  // be fetched. Otherwise its button to load more would be missing.
  const hasGameSection = ofGame.length > 0 || canLoadMoreOfGame;
  const filterTitle = i18n._(filters[filter].title);

  // The order matters: first the confirmation, then leaving the chat if it is the selected one,
  // and only then the deletion. If onStartOrOpenChat(null) returns false, the user has stayed in
  // the chat and it is kept. A chat that is not selected is deleted right after the confirmation.
  const deleteChat = async (id: string) => {
    const isConfirmed = await showConfirmation({
      title: msg('Delete this chat?'),
      message: msg('The chat and its history will be removed. This cannot be undone.'),
      confirmButtonLabel: msg('Delete'),
      dismissButtonLabel: msg('Cancel'),
    });
    // The AI may be at work in it: the user can still change their mind.
    if (!isConfirmed || (id === selectedAiRequestId && !(await onStartOrOpenChat(null)))) return;
    await deleteAiRequest(chats, id);
  };
  // Keyed by id, so that a row keeps its renaming state when chats are added above it.
  const renderItems = (items: AiRequestSummary[]): ReactNode => (
    <Records>
      {items.map((summary) => (
        <AskAiHistoryItem
          key={summary.id}
          summary={summary}
          onOpen={() => void onStartOrOpenChat(summary.id)}
          onDelete={() => void deleteChat(summary.id)}
        />
      ))}
    </Records>
  );
  // Both sections share isLoading: while one of them loads, the buttons of both are disabled.
  const renderLoadMore = (loadMore: () => Promise<void>): ReactNode => (
    <FlatButton
      label={isLoading ? t('Loading...') : t('Load more')}
      disabled={isLoading}
      onClick={() => loadMore()}
    />
  );

  // Chats that are already there win over a failure or a loading state. With 20 chats listed and a
  // failed request for more, the 20 stay and the notice comes below them. Only an empty list gives
  // way to the retry button, the skeletons or the message for the filter, in this order.
  let content: ReactNode;
  if (summaries.length > 0)
    content = (
      <ScrollView>
        {hasGameSection && (
          <>
            {renderItems(ofGame)}
            {canLoadMoreOfGame && renderLoadMore(() => onLoadMoreGameAiRequestSummaries(chats))}
            {others.length > 0 && (
              <Text size="body-small" color="secondary">
                {filterTitle}
              </Text>
            )}
          </>
        )}
        {renderItems(others)}
        {canLoadMore && renderLoadMore(() => onLoadMoreAiRequestSummaries(chats))}
        {hasFailed && <NoticeMessage kind="error">{t('Your chats could not be loaded.')}</NoticeMessage>}
      </ScrollView>
    );
  else if (hasFailed)
    content = (
      <RetryPlaceholder onRetry={() => void fetchAiRequestSummaries(chats)}>
        {t('Your chats could not be loaded.')}
      </RetryPlaceholder>
    );
  else if (isLoading)
    content = ['80%', '55%', '70%', '40%', '65%'].map((width) => (
      <Skeleton key={width} width={width} height={30} />
    ));
  else content = <CenteredEmptyMessage>{i18n._(filters[filter].empty)}</CenteredEmptyMessage>;

  // The button for a new chat is disabled while selectedAiRequestId is null, as a new chat is then
  // already open. The heading beside the filter names the first section: the project if it has
  // one, else the filter, whose title then moves down between the two sections.
  return (
    <div
      style={{
        display: 'flex',
        flex: 1,
        flexDirection: 'column',
        gap: 6,
        padding: 8,
        // Otherwise the longest title sets the width.
        minWidth: 0,
        minHeight: 0,
      }}
    >
      <RaisedButton
        id="ask-ai-new-chat-button"
        primary
        fullWidth
        icon={<AddIcon fontSize="small" />}
        label={t('New chat')}
        disabled={selectedAiRequestId === null}
        onClick={() => onStartOrOpenChat(null)}
      />
      <div style={{ display: 'flex', alignItems: 'center' }}>
        <Text noMargin size="body-small" color="secondary" style={{ flex: 1 }}>
          {hasGameSection ? t('This project') : filterTitle}
        </Text>
        <IconButton
          size="small"
          tooltip={msg('Refresh the chats')}
          disabled={isLoading}
          onClick={() => fetchAiRequestSummaries(chats)}
        >
          <ReloadIcon style={{ fontSize: 16 }} />
        </IconButton>
        <ElementWithContextMenu
          element={
            <IconButton
              size="small"
              tooltip={msg('Choose which chats to show')}
              selected={filter !== 'active'}
            >
              <FilterIcon style={{ fontSize: 16 }} />
            </IconButton>
          }
          buildMenuTemplate={() =>
            (['active', 'archived', 'all'] as const).map((value) => ({
              label: i18n._(filters[value].label),
              type: 'checkbox',
              checked: value === filter,
              // The entries look like checkboxes, but choosing one replaces the former filter, so
              // exactly one is checked.
              click: () => void setAiRequestSummariesFilter(chats, value),
            }))
          }
        />
      </div>
      {content}
    </div>
  );
}
