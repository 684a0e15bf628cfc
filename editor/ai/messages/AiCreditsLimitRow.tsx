/*
 * Tells the user that the AI usage is used up, when it comes back, and offers to go on with
 * credits if that is possible. The date sentence is chosen from the quota alone. The offer and its
 * button appear together, and both depend on the callback being there.
 */
import type { Quota } from '@editor/services/usage';
import { i18n, t } from '@foundation/i18n';
import { CoinIcon } from '@ui/icons/icons';
import { Text } from '@ui/text/Text';
import { ChatActionButton } from './ChatActionButton';

/** "Jan 3", or null for a time that has passed. */
const formatAiUsageDate = (time: number | string | undefined): string | null => {
  // A missing time, 0 or an empty string gives null. So does a text that is no date, because its
  // NaN is not greater than the present time.
  const date = time ? new Date(time) : null;
  return date && date.getTime() > Date.now() ? i18n.date(date, { month: 'short', day: 'numeric' }) : null;
};

/**
 * The time when the AI is available again goes before the reset of the period. If it has passed
 * and a '7days' quota resets in three days, the weekly sentence is used. With neither time ahead
 * the result is empty, and any period but '1day' and '7days' is called monthly.
 */
function getUsageDateSentence({ availableAgainAt, resetsAt, period }: Quota): string {
  const availableAgainDateString = formatAiUsageDate(availableAgainAt);
  if (availableAgainDateString)
    return t('You can use the AI again on {availableAgainDateString}.', { availableAgainDateString });
  const resetDateString = formatAiUsageDate(resetsAt);
  if (!resetDateString) return '';
  if (period === '1day') return t('Your free AI usage comes back on {resetDateString}.', { resetDateString });
  return period === '7days'
    ? t('Your weekly AI usage resets on {resetDateString}.', { resetDateString })
    : t('Your monthly AI usage resets on {resetDateString}.', { resetDateString });
}

interface AiCreditsLimitRowProps {
  quota: Quota;
  /**
   * Only shown in the texts: whether the offer appears does not depend on this number.
   */
  availableCredits: number;
  /** Null when credits wouldn't help. */
  onSwitchToVarnothCredits: (() => void) | null;
}

/** The user's AI usage has reached its limit. */
export const AiCreditsLimitRow = ({
  quota,
  availableCredits,
  onSwitchToVarnothCredits,
}: AiCreditsLimitRowProps) => (
  <div role="alert">
    <div style={{ display: 'flex', alignItems: 'center', gap: 8 }}>
      <CoinIcon style={{ color: 'var(--theme-message-warning-color)' }} />
      <div>
        <Text noMargin size="body-small" color="secondary">
          {t('AI usage limit reached')}
        </Text>
        <Text noMargin size="sub-title">
          {t("You're out of AI credits for now")}
        </Text>
      </div>
    </div>
    <Text size="body-small" color="secondary">
      {onSwitchToVarnothCredits &&
        `${t('Switch to Varnoth credits to continue this conversation right away - you have {availableCredits} credits left.', { availableCredits })} `}
      {getUsageDateSentence(quota)}
    </Text>
    {onSwitchToVarnothCredits && (
      <div style={{ marginTop: 6 }}>
        <ChatActionButton
          emphasis="primary"
          icon={<CoinIcon fontSize="small" />}
          label={t('Use my {availableCredits} credits', { availableCredits })}
          onClick={onSwitchToVarnothCredits}
        />
      </div>
    )}
  </div>
);
