/*
 * Draws a page of leaderboard entries as a table, with a remove button in each row and buttons to
 * move between pages. It keeps no state: the entries, the loading flag, the error of a row and the
 * page functions come from the caller, and clicks go back through onDeleteEntry and navigation.
 * The customization settings decide the title and the formatting of the score column.
 */
import type { LeaderboardCustomizationSettings, LeaderboardEntry } from '@editor/services/play';
import { type MessageDescriptor, msg, t } from '@foundation/i18n';
import { IconButton } from '@ui/buttons/IconButton';
import { DeleteIcon, ErrorIcon } from '@ui/icons/icons';
import { Column } from '@ui/layout/Column';
import { Row } from '@ui/layout/Row';
import { Table } from '@ui/lists/Table';
import { LoadingPlaceholder } from '@ui/status/LoadingPlaceholder';
import { Text } from '@ui/text/Text';
import { textEllipsisStyle } from '@ui/text/textEllipsisStyle';
import type { ReactNode } from 'react';
import { formatDate, formatTime } from './dates';
import { FirstPageIcon, NextPageIcon, PreviousPageIcon } from './icons';
import { formatScore } from './scores';

interface LeaderboardEntriesTableProps {
  /** Null while they load. */
  entries: readonly LeaderboardEntry[] | null;
  /**
   * With null, scores are shown unformatted under the default title.
   */
  customizationSettings: LeaderboardCustomizationSettings | null;
  onDeleteEntry(entry: LeaderboardEntry): void;
  /**
   * Disables the remove buttons. The page buttons depend on navigation alone.
   */
  isLoading: boolean;
  /**
   * Matched to a row by the entry's id, so nothing shows if that entry isn't among the ones
   * displayed.
   */
  erroredEntry?: { entryId: string; message: string };
  /** Null for a page that isn't there. */
  navigation: Record<'goToFirstPage' | 'goToPreviousPage' | 'goToNextPage', (() => void) | null>;
}

export function LeaderboardEntriesTable(props: LeaderboardEntriesTableProps) {
  const { entries, customizationSettings: settings, isLoading, erroredEntry, navigation } = props;
  // Null and an empty list differ: null shows the placeholder alone, while [] shows the column
  // titles with 'No entries' and no page buttons.
  if (!entries) return <LoadingPlaceholder />;

  // A name is not a text to translate, so the browser's translation is turned off for it. Long
  // names are cut, and the tooltip gives them in full.
  const renderPlayer = ({ playerName }: LeaderboardEntry) => (
    <Text
      noMargin
      size="body2"
      style={textEllipsisStyle}
      tooltip={playerName}
      allowBrowserAutoTranslate={false}
    >
      {playerName}
    </Text>
  );
  const renderActions = (entry: LeaderboardEntry) => (
    <Row noMargin alignItems="center">
      <IconButton
        size="small"
        // Cells are aligned at their top: the icon would be lower than the texts.
        style={{ marginBlock: -3 }}
        tooltip={msg('Remove entry')}
        disabled={isLoading}
        onClick={() => props.onDeleteEntry(entry)}
      >
        <DeleteIcon fontSize="small" />
      </IconButton>
      {erroredEntry?.entryId === entry.id && (
        <span title={erroredEntry.message} role="img" aria-label={erroredEntry.message}>
          <ErrorIcon color="error" fontSize="small" />
        </span>
      )}
    </Row>
  );
  // A null function disables the button, and the optional call covers the same case for the
  // handler.
  const renderPageButton = (tooltip: MessageDescriptor, icon: ReactNode, go: (() => void) | null) => (
    <IconButton size="small" tooltip={tooltip} disabled={!go} onClick={() => go?.()}>
      {icon}
    </IconButton>
  );

  // The title uses || rather than ??, so an empty scoreTitle also falls back to 'Score'.
  return (
    <Column noMargin>
      <Table
        columns={[settings?.scoreTitle || t('Score'), t('Player'), t('Date'), t('Action')]}
        columnWidths={['20%', '50%', '15%', '15%']}
        rows={entries.map((entry) => [
          settings ? formatScore(entry.score, settings.scoreFormatting) : entry.score,
          renderPlayer(entry),
          <span key="date" title={formatTime(entry.createdAt)}>
            {formatDate(entry.createdAt)}
          </span>,
          renderActions(entry),
        ])}
      />
      {entries.length === 0 ? (
        <Text align="center" color="secondary">
          {t('No entries')}
        </Text>
      ) : (
        <Row justifyContent="flex-end">
          {renderPageButton(msg('Go to first page'), <FirstPageIcon />, navigation.goToFirstPage)}
          {renderPageButton(msg('Previous page'), <PreviousPageIcon />, navigation.goToPreviousPage)}
          {renderPageButton(msg('Next page'), <NextPageIcon />, navigation.goToNextPage)}
        </Row>
      )}
    </Column>
  );
}
