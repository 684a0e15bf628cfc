/*
 * Adds a leaderboard or changes an existing one. The typed fields are the only state; key,
 * problems, preview and body are worked out from them on each render, most of them by
 * readLeaderboardForm. EconomyDialog receives the body only when the key is valid and the title
 * has no problem, and passes it back to be saved under that key. Prizes unlock the choice of
 * currency and bring up a warning about made-up scores.
 */
import type { EconomyLeaderboard, EconomyValue, LeaderboardBody } from '@editor/platform/economyRecords';
import { isNameKey } from '@editor/platform/platformNames';
import { t } from '@foundation/i18n';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { Text } from '@ui/text/Text';
import { describeLeaderboard } from '../economyTexts';
import { getNameProblem, toNameKey } from '../nameKeys';
import { EconomyDialog } from './EconomyDialog';
import { Check, Choice, listValueOptions, TextInput, useForm } from './formFields';
import { type LeaderboardForm, longestTitle, readLeaderboardForm } from './readForms';

interface EconomyLeaderboardDialogProps {
  /** The one to change; null for a new one. */
  board: EconomyLeaderboard | null;
  /**
   * The currencies that prizes can be given in; the first one is preselected for a new board.
   */
  values: readonly EconomyValue[];
  /**
   * The keys of the existing boards, used to refuse a second board under the same name.
   */
  takenKeys: readonly string[];
  save(key: string, body: LeaderboardBody): Promise<void>;
  onClose(): void;
}

export function EconomyLeaderboardDialog(props: EconomyLeaderboardDialogProps) {
  const { board, values, takenKeys, save, onClose } = props;
  // Turns the stored board into form fields. Only higherIsBetter being false selects "lower", so a
  // new board starts with "higher". A maxScore of null or 0 becomes an empty field, and prizes of
  // 100, 50, 25 become the text "100, 50, 25".
  const { fields, change } = useForm(
    (): LeaderboardForm => ({
      title: board?.title ?? '',
      period: board?.period ?? 'daily',
      order: board?.higherIsBetter === false ? 'lower' : 'higher',
      maxScore: board?.maxScore ? String(board.maxScore) : '',
      prizes: board?.prizes.join(', ') ?? '',
      currency: board?.prizeCurrency ?? values[0]?.currency ?? '',
      active: board?.active ?? true,
    }),
  );
  // An existing board keeps its key when its title changes, so the edit is saved to the same board
  // and the name used in "Submit score" stays valid. For a new board the key follows the title as
  // it is typed.
  const key = board?.board ?? toNameKey(fields.title);
  // Checked for new boards only. The key of an existing board is itself among the taken keys, and
  // its title no longer decides the key.
  const titleProblem =
    !board &&
    getNameProblem(fields.title, takenKeys, t('This game already has a leaderboard with that name.'));

  // The board in this result is the one described in the preview, renamed because the prop already
  // has that name. It is tested apart from the body, so the preview doesn't depend on the title
  // check.
  const { hasPrizes, scoreProblem, prizesProblem, board: described, body } = readLeaderboardForm(fields);

  // The period can be chosen for a new board only; the other fields stay open for change. The
  // choice of currency is disabled until there are prizes. The warning also waits until the prizes
  // are free of problems, so it doesn't appear next to an error about the same field.
  return (
    <EconomyDialog
      name="board"
      title={board ? t('Change a leaderboard') : t('Add a leaderboard')}
      introduction={t(
        'A leaderboard keeps every player\'s best score of a period. Your game sends scores with the action "Submit score" (Blockchain › Leaderboards); the wallet button in the game shows the board.',
      )}
      body={isNameKey(key) && !titleProblem ? body : null}
      save={(valid) => save(key, valid)}
      onClose={onClose}
    >
      <TextInput
        id="economy-board-title"
        label={t('What the player reads (for example "High score")')}
        value={fields.title}
        maxLength={longestTitle}
        autoFocus
        problem={titleProblem}
        onChange={(text) => change({ title: text })}
      />
      <Choice
        id="economy-board-period"
        label={t('It starts again')}
        value={fields.period}
        disabled={board !== null}
        options={[
          { value: 'daily', label: t('Every day (midnight UTC)') },
          { value: 'weekly', label: t('Every week (Monday, midnight UTC)') },
          { value: 'all_time', label: t('Never') },
        ]}
        onChange={(chosen) => change({ period: chosen })}
      />
      <Choice
        id="economy-board-order"
        label={t('Who is first')}
        value={fields.order}
        options={[
          { value: 'higher', label: t('The highest score') },
          { value: 'lower', label: t('The lowest score (a time)') },
        ]}
        onChange={(order) => change({ order })}
      />
      <TextInput
        id="economy-board-max"
        label={t('The highest score your game can really give (optional)')}
        value={fields.maxScore}
        maxLength={16}
        problem={scoreProblem}
        onChange={(text) => change({ maxScore: text })}
      />
      <TextInput
        id="economy-board-prizes"
        label={t('Prizes for place 1, 2, … (for example "100, 50, 25"; empty = none)')}
        value={fields.prizes}
        maxLength={400}
        problem={prizesProblem}
        onChange={(text) => change({ prizes: text })}
      />
      <Choice
        id="economy-board-value"
        label={t('given in')}
        value={fields.currency}
        disabled={!hasPrizes}
        options={listValueOptions(values)}
        onChange={(chosen) => change({ currency: chosen })}
      />
      <Check
        id="economy-board-active"
        label={t('Switched on')}
        checked={fields.active}
        onChange={(isChecked) => change({ active: isChecked })}
      />
      {isNameKey(key) && described && (
        <Text noMargin color="secondary" id="economy-board-how">
          {t('Saved as "{key}": use this name in "Submit score".', { key })} {describeLeaderboard(described)}.
        </Text>
      )}
      {hasPrizes && !prizesProblem && (
        <NoticeMessage kind="warning">
          <span id="economy-board-warning">
            {t(
              "A score comes from the player's own device and can be made up. The prizes are a fixed amount for each period, so a made-up score changes who wins, never how much you give. Set the highest score your game can really give, and keep prizes small until you trust the board. Prizes are given when the period ends.",
            )}
          </span>
        </NoticeMessage>
      )}
    </EconomyDialog>
  );
}
