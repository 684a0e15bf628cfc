/*
 * Edits the one daily reward of a game, which is why save takes a body and no key. The amounts are
 * typed as a single text and parsed again on each render; the result feeds the error under the
 * field, the preview and the body. EconomyDialog does the saving and blocks it while the body is
 * null.
 */
import type { EconomyDailyReward, EconomyValue } from '@editor/platform/economyRecords';
import { t } from '@foundation/i18n';
import { Text } from '@ui/text/Text';
import { parseWholeNumberList } from '../amounts';
import { describeDailyReward } from '../economyTexts';
import { EconomyDialog } from './EconomyDialog';
import { Check, Choice, listValueOptions, TextInput, useForm } from './formFields';

interface EconomyDailyRewardDialogProps {
  daily: EconomyDailyReward | null;
  values: readonly EconomyValue[];
  save(body: EconomyDailyReward): Promise<void>;
  onClose(): void;
}

/**
 * Limits how many amounts the parser accepts. The error text and the maximum length of the input
 * are written out separately, so a change here has to be made there too.
 */
const mostDays = 30;

export function EconomyDailyRewardDialog({ daily, values, save, onClose }: EconomyDailyRewardDialogProps) {
  // A stored list such as 10, 20, 50 becomes the text "10, 20, 50" for editing. A new reward
  // starts with the first value of the game, or with an empty currency when there is none.
  const { fields, change } = useForm(() => ({
    currency: daily?.currency ?? values[0]?.currency ?? '',
    amounts: daily?.amounts.join(', ') ?? '',
    afterLast: daily?.afterLast ?? 'repeat_last',
    active: daily?.active ?? true,
  }));
  // Falsy when the text can't be read as a list. The error is held back while the field is blank,
  // so a new form doesn't open with a complaint.
  const amounts = parseWholeNumberList(fields.amounts, mostDays);
  // The parsed list must come after the spread to replace the text of the same name. Without a
  // currency there is no body, so neither the preview nor an enabled save button appears.
  const body: EconomyDailyReward | null = amounts && fields.currency ? { ...fields, amounts } : null;

  return (
    <EconomyDialog
      name="daily"
      title={t('Daily reward')}
      introduction={t(
        'A player can take it once a day (the day changes at midnight UTC). It grows for days in a row; a missed day starts the row again. The wallet button in the game offers it with one click, so it needs no events.',
      )}
      body={body}
      save={save}
      onClose={onClose}
    >
      <Choice
        id="economy-daily-value"
        label={t('The player gets')}
        value={fields.currency}
        options={listValueOptions(values)}
        onChange={(currency) => change({ currency })}
      />
      <TextInput
        id="economy-daily-amounts"
        label={t('How much on day 1, day 2, … in a row (for example "10, 20, 50")')}
        value={fields.amounts}
        maxLength={400}
        autoFocus
        problem={
          fields.amounts.trim() !== '' &&
          !amounts &&
          t('Write whole numbers above zero, separated by commas (at most 30).')
        }
        onChange={(text) => change({ amounts: text })}
      />
      <Choice
        id="economy-daily-after"
        label={t('After the last day of the list')}
        value={fields.afterLast}
        options={[
          { value: 'repeat_last', label: t('Keep giving the last amount') },
          { value: 'restart', label: t('Start again from day 1') },
        ]}
        onChange={(afterLast) => change({ afterLast })}
      />
      <Check
        id="economy-daily-active"
        label={t('Switched on')}
        checked={fields.active}
        onChange={(active) => change({ active })}
      />
      {body && (
        <Text noMargin color="secondary" id="economy-daily-preview">
          {describeDailyReward(body)}.
        </Text>
      )}
    </EconomyDialog>
  );
}
