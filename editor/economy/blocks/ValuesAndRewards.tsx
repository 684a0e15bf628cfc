/*
 * Shows two sections of the economy panel: the values that players collect, and the rewards that
 * give them. Both sections draw their lists from the same game object and keep only the state of
 * their own dialog. Changes go through the save function of the game, which hands a token to the
 * API call. Switching a reward on or off also runs through the shared actions, so that its button
 * can show progress without a dialog.
 */
import type { EconomyReward, EconomyValue } from '@editor/platform/economyRecords';
import { t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { InlineLoader } from '@ui/status/InlineLoader';
import { Text } from '@ui/text/Text';
import { useState } from 'react';
import type { CreatorEconomy } from '../CreatorEconomy';
import { describeValueLimits } from '../describeValueLimits';
import { EconomyRewardDialog } from '../dialogs/EconomyRewardDialog';
import { EconomyValueDialog } from '../dialogs/EconomyValueDialog';
import { describeReward, describeValueWithdrawal, findAsset } from '../economyTexts';
import { valueDisplayName } from '../nameKeys';
import { PanelSection } from '../PanelSection';
import type { Actions } from '../useActions';
import { EconomyCard } from './EconomyCard';

interface ValuesAndRewardsProps {
  /**
   * Holds the economy being shown, the API to change it and the isBusy flag that disables the
   * buttons of both sections.
   */
  game: CreatorEconomy;
  /**
   * Needed by Rewards alone, for the switch on each card; Values makes its changes through its
   * dialog.
   */
  actions: Actions;
}

/** What players earn and spend, and what the moments of the game give of it. */
export const ValuesAndRewards = ({ game, actions }: ValuesAndRewardsProps) => (
  <>
    <Values game={game} />
    <Rewards game={game} actions={actions} />
  </>
);

/** The entry that a dialog changes; null for a new one. */
type Opened<Entry> = { entry: Entry | null } | null;

/**
 * Lists the values by currency, which is also the key they are saved under. With an empty list the
 * add button becomes the primary one, because Rewards can't add anything until a value exists.
 */
function Values({ game }: { game: CreatorEconomy }) {
  // The assets are needed for the texts: findAsset looks up the token of a value, and its result
  // goes into the sentence about withdrawal.
  const { api, gameId, economy, assets, isBusy, save } = game;
  const { values } = economy;
  // The dialog is mounted only while this is set, so each opening starts with fresh component
  // state and typed text doesn't carry over from one value to the next.
  const [opened, setOpened] = useState<Opened<EconomyValue>>(null);
  return (
    <PanelSection title={t('Values')}>
      {values.length === 0 && (
        <Text noMargin id="economy-no-values">
          {t('No values yet. Add one for anything players collect: coins, gems, keys.')}
        </Text>
      )}
      {values.map((value) => (
        <EconomyCard
          key={value.currency}
          id={`economy-value-${value.currency}`}
          actions={
            <FlatButton
              id={`economy-edit-value-${value.currency}`}
              label={t('Change')}
              disabled={isBusy}
              onClick={() => setOpened({ entry: value })}
            />
          }
        >
          <Text noMargin size="sub-title">
            {valueDisplayName(value.currency)}
          </Text>
          <Text noMargin>{describeValueWithdrawal(value, findAsset(assets, value.token))}</Text>
          <Text noMargin color="secondary">
            {describeValueLimits(value, economy, assets)}
          </Text>
        </EconomyCard>
      ))}
      <div>
        <RaisedButton
          id="economy-add-value"
          primary={values.length === 0}
          label={t('Add a value')}
          disabled={isBusy}
          onClick={() => setOpened({ entry: null })}
        />
      </div>
      {opened && (
        <EconomyValueDialog
          value={opened.entry}
          takenKeys={values.map(({ currency }) => currency)}
          assets={assets}
          save={(key, body) => save((token) => api.saveValue(token, gameId, key, body))}
          onClose={() => setOpened(null)}
        />
      )}
    </PanelSection>
  );
}

/**
 * Lists the rewards by event, the key they are saved under. Adding one is disabled while there are
 * no values, since a reward has to name the currency it gives. The hint about events is hidden in
 * that case too.
 */
function Rewards({ game, actions }: ValuesAndRewardsProps) {
  // busy is compared with the name of an action, so only the card whose switch is running shows a
  // loader, while isBusy disables the buttons on all cards.
  const { busy, run } = actions;
  const { api, gameId, economy, isBusy, save } = game;
  const { values, rewards } = economy;
  const [opened, setOpened] = useState<Opened<EconomyReward>>(null);
  // Saves the whole reward again with active reversed; amount, currency and limits are sent along
  // unchanged. The event is taken out of the body because it is passed separately as the key. For
  // the event "boss", the action is named "toggle-boss", and the loader on the card compares busy
  // with that same text, so both must change together.
  const toggle = ({ event, ...body }: EconomyReward) =>
    run(`toggle-${event}`, () =>
      save((token) => api.saveReward(token, gameId, event, { ...body, active: !body.active })),
    );
  return (
    <PanelSection title={t('Rewards')}>
      {rewards.length === 0 && (
        <Text noMargin id="economy-no-rewards">
          {t(
            'No rewards yet. A reward says what a moment of your game gives: a level finished, a coin picked up, a boss beaten.',
          )}
        </Text>
      )}
      {rewards.map((reward) => (
        <EconomyCard
          key={reward.event}
          id={`economy-reward-${reward.event}`}
          actions={
            <>
              <InlineLoader isLoading={busy === `toggle-${reward.event}`}>
                <FlatButton
                  id={`economy-toggle-reward-${reward.event}`}
                  label={reward.active ? t('Switch off') : t('Switch on')}
                  disabled={isBusy}
                  onClick={() => toggle(reward)}
                />
              </InlineLoader>
              <FlatButton
                id={`economy-edit-reward-${reward.event}`}
                label={t('Change')}
                disabled={isBusy}
                onClick={() => setOpened({ entry: reward })}
              />
            </>
          }
        >
          <Text noMargin>
            <code>{reward.event}</code>
            {!reward.active && ` ${t('(switched off)')}`}
          </Text>
          <Text noMargin color="secondary">
            {describeReward(reward)}
          </Text>
        </EconomyCard>
      ))}
      <div>
        <RaisedButton
          id="economy-add-reward"
          label={t('Add a reward')}
          disabled={isBusy || values.length === 0}
          onClick={() => setOpened({ entry: null })}
        />
      </div>
      {values.length > 0 && (
        <Text noMargin color="secondary">
          {t('In your events, give it with the action "Give reward" (Blockchain › Economy).')}
        </Text>
      )}
      {opened && (
        <EconomyRewardDialog
          reward={opened.entry}
          values={values}
          takenKeys={rewards.map(({ event }) => event)}
          save={(event, body) => save((token) => api.saveReward(token, gameId, event, body))}
          onClose={() => setOpened(null)}
        />
      )}
    </PanelSection>
  );
}
