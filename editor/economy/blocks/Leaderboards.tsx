/*
 * Shows a game's leaderboards as cards, with buttons to read the places of a board, change it or
 * add a new one. The boards come from the economy in the game prop; local state only holds which
 * dialog is open, which board is loading and the places read so far. Places are fetched on a
 * click, kept under the key of their board and drawn by PlacesList in that card.
 */
import type { EconomyLeaderboard, EconomyLeaderboardPlaces } from '@editor/platform/economyRecords';
import { useIsMounted } from '@foundation/hooks/useIsMounted';
import { t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { InlineLoader } from '@ui/status/InlineLoader';
import { Text } from '@ui/text/Text';
import { useState } from 'react';
import { formatWholeNumber } from '../amounts';
import type { CreatorEconomy } from '../CreatorEconomy';
import { EconomyLeaderboardDialog } from '../dialogs/EconomyLeaderboardDialog';
import { describeLeaderboard } from '../economyTexts';
import { PanelSection } from '../PanelSection';
import { EconomyCard } from './EconomyCard';

/** The places of a leaderboard, or why they could not be read. */
type Places = EconomyLeaderboardPlaces['top'] | string;

export function Leaderboards({ game }: { game: CreatorEconomy }) {
  const { api, gameId, economy, isBusy, save } = game;
  const { values, leaderboards } = economy;
  // Null means no dialog, an entry of null a dialog for a new board, and a filled entry a dialog
  // that changes that board. The wrapping object keeps "closed" and "new" apart.
  const [opened, setOpened] = useState<{ entry: EconomyLeaderboard | null } | null>(null);
  // A board without a key here has not been read, so its card shows no list; an empty array was
  // read and has no scores.
  const [places, setPlaces] = useState<Readonly<Record<string, Places>>>({});
  // The key of the board being read. While it is set, the places button of every card is disabled,
  // so one key is enough.
  const [loading, setLoading] = useState<string | null>(null);
  const isMounted = useIsMounted();

  const readPlaces = async (board: string) => {
    setLoading(board);
    // A rejected request is turned into a text, so the lines below run for both outcomes and the
    // loading state gets cleared.
    const read: Places = await api.getLeaderboard(gameId, board, 'current').then(
      ({ top }) => top,
      (error) => (error as Error).message || t('The places could not be read.'),
    );
    // The panel can be gone before the answer arrives; its state is then left alone.
    if (!isMounted.current) return;
    // Spreading the current record keeps the places of other boards, while a repeated read
    // replaces the earlier result of this one.
    setPlaces((current) => ({ ...current, [board]: read }));
    setLoading(null);
  };

  return (
    <PanelSection title={t('Leaderboards')}>
      {leaderboards.length === 0 && (
        <Text noMargin id="economy-no-boards">
          {t(
            'No leaderboards yet. A leaderboard ranks players by their best score of the day or the week, and can give prizes to the first places.',
          )}
        </Text>
      )}
      {leaderboards.map((board) => (
        <EconomyCard
          key={board.board}
          id={`economy-board-${board.board}`}
          actions={
            <>
              <InlineLoader isLoading={loading === board.board}>
                <FlatButton
                  id={`economy-places-${board.board}`}
                  label={t('See the places')}
                  disabled={isBusy || loading !== null || !board.active}
                  onClick={() => readPlaces(board.board)}
                />
              </InlineLoader>
              <FlatButton
                id={`economy-edit-board-${board.board}`}
                label={t('Change')}
                disabled={isBusy}
                onClick={() => setOpened({ entry: board })}
              />
            </>
          }
        >
          <Text noMargin size="sub-title">
            {board.title} (<code>{board.board}</code>){!board.active && ` ${t('(switched off)')}`}
          </Text>
          <Text noMargin color="secondary">
            {describeLeaderboard(board)}
            {board.maxScore !== null &&
              ` · ${t('scores up to {maxScore}', { maxScore: formatWholeNumber(board.maxScore) })}`}
          </Text>
          {places[board.board] !== undefined && (
            <PlacesList id={`economy-places-list-${board.board}`} places={places[board.board]!} />
          )}
        </EconomyCard>
      ))}
      <div>
        <RaisedButton
          id="economy-add-board"
          label={t('Add a leaderboard')}
          disabled={isBusy}
          onClick={() => setOpened({ entry: null })}
        />
      </div>
      {opened && (
        <EconomyLeaderboardDialog
          board={opened.entry}
          values={values}
          takenKeys={leaderboards.map(({ board }) => board)}
          save={(key, body) => save((token) => api.saveLeaderboard(token, gameId, key, body))}
          onClose={() => setOpened(null)}
        />
      )}
    </PanelSection>
  );
}

/**
 * A text is the reason for a failed read, an array holds the rows. The length check at the end is
 * meant for an empty array; readPlaces replaces an empty error message with a fixed sentence.
 */
const PlacesList = ({ id, places }: { id: string; places: Places }) => (
  <div id={id} style={{ marginTop: 8 }}>
    {typeof places === 'string' ? (
      <Text noMargin color="error">
        {places}
      </Text>
    ) : (
      places.map(({ place, player, score }) => (
        <Text noMargin key={place} style={{ whiteSpace: 'pre-wrap' }}>
          {place}. <code>{player}</code>
          {'  '}
          {formatWholeNumber(score)}
        </Text>
      ))
    )}
    {places.length === 0 && <Text noMargin>{t('No scores in this period yet.')}</Text>}
  </div>
);
