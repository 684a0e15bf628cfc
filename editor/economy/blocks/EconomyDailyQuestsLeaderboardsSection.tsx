/*
 * Shows the daily reward, the quests and the leaderboards of a game's economy, each in its own
 * section. The sections read from the one `game` object they are given and keep only the state of
 * their dialogs. Changes go from a dialog through `game.save`, which supplies the token for the
 * API call, and `isBusy` disables the buttons that open the dialogs.
 */
import type { EconomyQuest } from '@editor/platform/economyRecords';
import { t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { Text } from '@ui/text/Text';
import { useState } from 'react';
import type { CreatorEconomy } from '../CreatorEconomy';
import { EconomyDailyRewardDialog } from '../dialogs/EconomyDailyRewardDialog';
import { EconomyQuestDialog } from '../dialogs/EconomyQuestDialog';
import { describeDailyReward, describeQuest } from '../economyTexts';
import { PanelSection } from '../PanelSection';
import { EconomyCard } from './EconomyCard';
import { Leaderboards } from './Leaderboards';

/** What brings players back: every day, for goals, and for places. */
export const EconomyDailyQuestsLeaderboardsSection = ({ game }: { game: CreatorEconomy }) => (
  <>
    <DailyReward game={game} />
    <Quests game={game} />
    <Leaderboards game={game} />
  </>
);

/**
 * A game has at most one daily reward, so the same dialog sets and changes it: `daily` tells it
 * which, and is empty for a first one.
 */
function DailyReward({ game }: { game: CreatorEconomy }) {
  const { api, gameId, economy, isBusy, save } = game;
  // `values` is what the dialog has to work with. While it is empty, a first reward cannot be set
  // up, but an existing one can still be opened for changes.
  const { values, daily } = economy;
  // The dialog is mounted only while this is true, so it starts with fresh state each time it
  // opens and drops unsaved input when closed.
  const [isOpen, setIsOpen] = useState(false);
  return (
    <PanelSection title={t('Daily reward')}>
      {daily ? (
        <EconomyCard
          actions={
            <FlatButton
              id="economy-edit-daily"
              label={t('Change')}
              disabled={isBusy}
              onClick={() => setIsOpen(true)}
            />
          }
        >
          <Text noMargin id="economy-daily">
            {describeDailyReward(daily)}.{!daily.active && ` ${t('(switched off)')}`}
          </Text>
          <Text noMargin color="secondary">
            {t('Once a day per player; a missed day starts the row again.')}
          </Text>
        </EconomyCard>
      ) : (
        <>
          <Text noMargin id="economy-no-daily">
            {t('No daily reward yet. It brings players back: a little every day, more for days in a row.')}
          </Text>
          <div>
            <RaisedButton
              id="economy-add-daily"
              label={t('Set a daily reward')}
              disabled={isBusy || values.length === 0}
              onClick={() => setIsOpen(true)}
            />
          </div>
        </>
      )}
      {isOpen && (
        <EconomyDailyRewardDialog
          daily={daily}
          values={values}
          save={(body) => save((token) => api.saveDaily(token, gameId, body))}
          onClose={() => setIsOpen(false)}
        />
      )}
    </PanelSection>
  );
}

/**
 * Each quest is identified by its key, `quest.quest`, which serves as React key, as part of the
 * element ids and as the address for saving. It therefore has to be unique within the game, which
 * is why the dialog is told the keys already taken.
 */
function Quests({ game }: { game: CreatorEconomy }) {
  const { api, gameId, economy, isBusy, save } = game;
  const { values, quests } = economy;
  // Has three states: null is closed, `{ entry: null }` is open for a new quest, and `{ entry:
  // quest }` is open for an existing one. The wrapping object is needed because a bare null could
  // not tell a new quest from a closed dialog.
  const [opened, setOpened] = useState<{ entry: EconomyQuest | null } | null>(null);
  // `takenKeys` includes the key of the quest being edited: with quests `a` and `b`, opening `a`
  // passes both. The dialog can tell its own key by the `quest` prop. Saving takes the key as a
  // separate argument, since a new quest has no entry to read it from.
  return (
    <PanelSection title={t('Quests')}>
      {quests.length === 0 && (
        <Text noMargin id="economy-no-quests">
          {t(
            'No quests yet. A quest is a goal with a reward: "pick up 25 coins", "finish three laps today".',
          )}
        </Text>
      )}
      {quests.map((quest) => (
        <EconomyCard
          key={quest.quest}
          id={`economy-quest-${quest.quest}`}
          actions={
            <FlatButton
              id={`economy-edit-quest-${quest.quest}`}
              label={t('Change')}
              disabled={isBusy}
              onClick={() => setOpened({ entry: quest })}
            />
          }
        >
          <Text noMargin size="sub-title">
            {quest.title}
            {!quest.active && ` ${t('(switched off)')}`}
          </Text>
          <Text noMargin color="secondary">
            {describeQuest(quest)}
          </Text>
        </EconomyCard>
      ))}
      <div>
        <RaisedButton
          id="economy-add-quest"
          label={t('Add a quest')}
          disabled={isBusy || values.length === 0}
          onClick={() => setOpened({ entry: null })}
        />
      </div>
      {opened && (
        <EconomyQuestDialog
          quest={opened.entry}
          values={values}
          takenKeys={quests.map(({ quest }) => quest)}
          save={(key, body) => save((token) => api.saveQuest(token, gameId, key, body))}
          onClose={() => setOpened(null)}
        />
      )}
    </PanelSection>
  );
}
