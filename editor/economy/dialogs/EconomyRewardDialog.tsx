/*
 * Adds a reward or changes an existing one: which event gives how much of a value, and what limits
 * apply per player. The event is the key of the reward, so it is fixed once the reward exists.
 * readRewardForm works out the problems, the body and whether a limit is required from the fields
 * and the values of the game. EconomyDialog then saves the body under the key.
 */
import type { EconomyReward, EconomyValue, RewardBody } from '@editor/platform/economyRecords';
import { isNameKey } from '@editor/platform/platformNames';
import { t } from '@foundation/i18n';
import { ResponsiveRowStack } from '@ui/layout/ResponsiveRowStack';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { Text } from '@ui/text/Text';
import { getNameProblem, toNameKey, valueNameInText } from '../nameKeys';
import { EconomyDialog } from './EconomyDialog';
import { Check, Choice, listValueOptions, TextInput, useForm } from './formFields';
import { readRewardForm } from './readForms';

interface EconomyRewardDialogProps {
  /** The one to change; null for a new one. */
  reward: EconomyReward | null;
  /**
   * Also passed to readRewardForm, as the chosen value decides whether the reward needs a limit.
   */
  values: readonly EconomyValue[];
  takenKeys: readonly string[];
  /**
   * The event is passed apart from the body because it is the key that the reward is stored under.
   */
  save(event: string, body: RewardBody): Promise<void>;
  onClose(): void;
}

/**
 * Turns a reward into form fields, or gives the defaults for a new one. Only the first value is
 * taken from the list; when the list is empty, the currency becomes an empty text. A cooldown of 0
 * means no waiting and shows as an empty field, while 60 shows as "60". A dailyCap of null is
 * shown as empty too.
 */
const readFields = (reward: EconomyReward | null, [value]: readonly EconomyValue[]) => ({
  event: reward?.event ?? '',
  amount: reward?.amount ?? '',
  currency: reward?.currency ?? value?.currency ?? '',
  cap: reward?.dailyCap ?? '',
  cooldown: reward?.cooldownSeconds ? String(reward.cooldownSeconds) : '',
  once: reward?.once ?? false,
  active: reward?.active ?? true,
});

export function EconomyRewardDialog({ reward, values, takenKeys, save, onClose }: EconomyRewardDialogProps) {
  const { fields, change } = useForm(() => readFields(reward, values));
  const { event, currency, once, active } = fields;
  // The stored event wins over the typed one, so an edit can't move the reward to another key. For
  // a new reward the key is made from the text in the event field.
  const key = reward?.event ?? toNameKey(event);
  // Skipped for an existing reward, since its own event is in the list of taken keys.
  const eventProblem =
    !reward && getNameProblem(event, takenKeys, t('This game already has a reward for that event.'));

  // A value that players can withdraw makes the cap lose its "(optional)" label. needsLimit brings
  // up the warning that names the two ways out: a daily cap, or giving the reward only once.
  const { amountProblem, capProblem, cooldownProblem, isWithdrawable, needsLimit, body } = readRewardForm(
    fields,
    values,
  );

  // The event field is disabled for an existing reward, so the focus goes to the amount instead.
  // The hint with the event name appears as soon as the key is valid, even if that name is already
  // taken; saving also waits for the name problem to be gone and for a body without errors.
  return (
    <EconomyDialog
      name="reward"
      title={reward ? t('Change a reward') : t('Add a reward')}
      introduction={t(
        'A reward says what a moment of your game gives a player. The game only tells the platform that the moment happened; the amount and the limits are the ones you set here.',
      )}
      body={isNameKey(key) && !eventProblem ? body : null}
      save={(valid) => save(key, valid)}
      onClose={onClose}
    >
      <TextInput
        id="economy-reward-event"
        label={t('When this happens (a name, for example "level done")')}
        value={event}
        maxLength={32}
        autoFocus={!reward}
        disabled={reward !== null}
        problem={eventProblem}
        onChange={(text) => change({ event: text })}
      />
      {isNameKey(key) && (
        <Text noMargin color="secondary" id="economy-reward-how">
          {t('In your events: action "Give reward" (Blockchain › Economy) with the event name "{key}"', {
            key,
          })}
        </Text>
      )}
      <ResponsiveRowStack noMargin>
        <TextInput
          id="economy-reward-amount"
          label={t('The player gets')}
          value={fields.amount}
          maxLength={30}
          autoFocus={reward !== null}
          problem={amountProblem}
          onChange={(text) => change({ amount: text })}
        />
        <Choice
          id="economy-reward-value"
          label={t('of')}
          value={currency}
          options={listValueOptions(values)}
          onChange={(chosen) => change({ currency: chosen })}
        />
      </ResponsiveRowStack>
      <TextInput
        id="economy-reward-cap"
        label={isWithdrawable ? t('Most per player a day') : t('Most per player a day (optional)')}
        value={fields.cap}
        maxLength={30}
        problem={capProblem}
        onChange={(text) => change({ cap: text })}
      />
      <TextInput
        id="economy-reward-cooldown"
        label={t('Seconds to wait between two (optional)')}
        value={fields.cooldown}
        maxLength={7}
        problem={cooldownProblem}
        onChange={(text) => change({ cooldown: text })}
      />
      <Check
        id="economy-reward-once"
        label={t('Only once per player (a quest, an achievement)')}
        checked={once}
        onChange={(isChecked) => change({ once: isChecked })}
      />
      <Check
        id="economy-reward-active"
        label={t('Switched on')}
        checked={active}
        onChange={(isChecked) => change({ active: isChecked })}
      />
      {needsLimit && (
        <NoticeMessage kind="warning">
          <span id="economy-reward-needs-limit">
            {t(
              'Players can withdraw {name}, so this reward needs a limit: set "Most per player a day", or tick "Only once per player".',
              { name: valueNameInText(currency) },
            )}
          </span>
        </NoticeMessage>
      )}
    </EconomyDialog>
  );
}
