/*
 * Adds a quest or changes an existing one: an event to count, a target, and the amount given when
 * it is reached. Two names are involved: the title leads to the key the quest is saved under,
 * while the event says what is counted. readQuestForm checks the typed fields on each render and
 * returns the body; the key is checked here. EconomyDialog can save once both are in order.
 */
import type { EconomyQuest, EconomyValue, QuestBody } from '@editor/platform/economyRecords';
import { isNameKey } from '@editor/platform/platformNames';
import { t } from '@foundation/i18n';
import { ResponsiveRowStack } from '@ui/layout/ResponsiveRowStack';
import { Text } from '@ui/text/Text';
import { getNameProblem, toNameKey } from '../nameKeys';
import { EconomyDialog } from './EconomyDialog';
import { Check, Choice, listValueOptions, TextInput, useForm } from './formFields';
import { longestTitle, readQuestForm } from './readForms';

interface EconomyQuestDialogProps {
  /** The one to change; null for a new one. */
  quest: EconomyQuest | null;
  values: readonly EconomyValue[];
  /**
   * The keys of the quests that exist already. They matter for a new quest only, as an existing
   * one keeps its key.
   */
  takenKeys: readonly string[];
  /**
   * Takes the key apart from the body, since the key comes from the title or from the stored quest
   * and isn't a field of the form.
   */
  save(key: string, body: QuestBody): Promise<void>;
  onClose(): void;
}

export function EconomyQuestDialog({ quest, values, takenKeys, save, onClose }: EconomyQuestDialogProps) {
  // All inputs work on text, so the stored target is turned into a string; a target of 25 shows as
  // "25". A new quest starts without a target, switched on, given once, and paid in the first
  // value of the game.
  const { fields, change } = useForm(() => ({
    title: quest?.title ?? '',
    event: quest?.event ?? '',
    target: quest ? String(quest.target) : '',
    amount: quest?.amount ?? '',
    currency: quest?.currency ?? values[0]?.currency ?? '',
    repeat: quest?.repeat ?? 'once',
    active: quest?.active ?? true,
  }));
  // Changing the title of an existing quest leaves its key as it was, so the save reaches the same
  // quest instead of making another one. A new quest takes its key from the title while it is
  // typed.
  const key = quest?.quest ?? toNameKey(fields.title);
  // False for an existing quest, whose own key would otherwise count as taken. The duplicate
  // message is passed in, because getNameProblem is shared with the other dialogs.
  const titleProblem =
    !quest && getNameProblem(fields.title, takenKeys, t('This game already has a quest with that name.'));
  // The event returned here is the one to use for the preview, not the raw text in the fields.
  // Unlike the key, it can still be changed for an existing quest.
  const { event, eventProblem, targetProblem, amountProblem, body } = readQuestForm(fields);

  // The body is held back while the key is invalid or the title has a problem, even when all other
  // fields are fine. The note at the end has its own condition: it names both the key and the
  // event, so it waits until both are valid names, but it can appear before target and amount are
  // filled in.
  return (
    <EconomyDialog
      name="quest"
      title={quest ? t('Change a quest') : t('Add a quest')}
      introduction={t(
        'A quest counts how often something happens in your game, and gives a reward when the count is reached. It counts the same event names your game reports with the action "Give reward"; the event needs no reward of its own.',
      )}
      body={isNameKey(key) && !titleProblem ? body : null}
      save={(valid) => save(key, valid)}
      onClose={onClose}
    >
      <TextInput
        id="economy-quest-title"
        label={t('What the player reads (for example "Pick up 25 coins")')}
        value={fields.title}
        maxLength={longestTitle}
        autoFocus
        problem={titleProblem}
        onChange={(text) => change({ title: text })}
      />
      <ResponsiveRowStack noMargin>
        <TextInput
          id="economy-quest-event"
          label={t('Count this event (for example "coin picked up")')}
          value={fields.event}
          maxLength={32}
          problem={eventProblem}
          onChange={(text) => change({ event: text })}
        />
        <TextInput
          id="economy-quest-target"
          label={t('How many times')}
          value={fields.target}
          maxLength={10}
          problem={targetProblem}
          onChange={(text) => change({ target: text })}
        />
      </ResponsiveRowStack>
      <ResponsiveRowStack noMargin>
        <TextInput
          id="economy-quest-amount"
          label={t('Then the player gets')}
          value={fields.amount}
          maxLength={30}
          problem={amountProblem}
          onChange={(text) => change({ amount: text })}
        />
        <Choice
          id="economy-quest-value"
          label={t('of')}
          value={fields.currency}
          options={listValueOptions(values)}
          onChange={(currency) => change({ currency })}
        />
      </ResponsiveRowStack>
      <Choice
        id="economy-quest-repeat"
        label={t('How often')}
        value={fields.repeat}
        options={[
          { value: 'once', label: t('Once per player') },
          { value: 'daily', label: t('Again every day (the count starts at midnight UTC)') },
        ]}
        onChange={(repeat) => change({ repeat })}
      />
      <Check
        id="economy-quest-active"
        label={t('Switched on')}
        checked={fields.active}
        onChange={(active) => change({ active })}
      />
      {isNameKey(key) && isNameKey(event) && (
        <Text noMargin color="secondary" id="economy-quest-how">
          {t(
            'Saved as "{key}". It moves when your game gives the reward event "{event}". The wallet button in the game lists the player\'s quests.',
            { key, event },
          )}
        </Text>
      )}
    </EconomyDialog>
  );
}
