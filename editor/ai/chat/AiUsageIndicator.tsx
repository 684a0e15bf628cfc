import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import type { Quota } from '@editor/services/usage';
import { getHelpLink } from '@foundation/helpLinks';
import { i18n, t } from '@foundation/i18n';
import { EditorWindow } from '@foundation/window/EditorWindow';
import Popover from '@mui/material/Popover';
import { FlatButton } from '@ui/buttons/FlatButton';
import { TextButton } from '@ui/buttons/TextButton';
import { CoinIcon } from '@ui/icons/icons';
import { LinearProgress } from '@ui/status/LinearProgress';
import { Text } from '@ui/text/Text';
import { UiThemeContext } from '@ui/themes/UiThemeContext';
import { useWindowSize } from '@ui/window/useWindowSize';
import { useContext, useState } from 'react';
import { useAiChatsState } from '../AiChats';
import { getAiLimits, useUsesCredits } from '../operations/payment';

const getPercentage = ({ current, max }: Quota): number =>
  max > 0 ? Math.round((Math.max(0, max - current) / max) * 100) : 0;

function formatFutureDate(time: number | string | undefined): { date: string; time: string } | null {
  const moment = time ? new Date(time) : null;
  if (!moment || !(moment.getTime() > Date.now())) return null;
  return {
    date: i18n.date(moment, { month: 'short', day: 'numeric' }),
    time: i18n.date(moment, { hour: '2-digit', minute: '2-digit', hourCycle: 'h23' }),
  };
}

function getAiCreditsQuotaCaption(quota: Quota): string {
  const { period, limitReached } = quota;
  const reset = formatFutureDate(quota.resetsAt);
  if (period === '30days' && !quota.resetsAt) {
    const available = limitReached ? formatFutureDate(quota.availableAgainAt) : null;
    if (available)
      return t(
        'You can use AI credits again on {dateString} at {timeString}. The credits of each request come back 30 days after it.',
        { dateString: available.date, timeString: available.time },
      );
    const first = formatFutureDate(quota.nextCreditsBackAt)?.date;
    const last = formatFutureDate(quota.fullyRestoredAt)?.date;
    if (!first || !last) return t('The credits of each request come back 30 days after it.');
    return first === last
      ? t('The credits of each request come back 30 days after it: yours are all back on {lastDate}.', {
          lastDate: last,
        })
      : t(
          'The credits of each request come back 30 days after it: the first ones on {firstDate}, all of them on {lastDate}.',
          { firstDate: first, lastDate: last },
        );
  }
  const when = reset && { dateString: reset.date, timeString: reset.time };
  if (period === '7days')
    return when
      ? t('Your weekly AI credits reset on {dateString} at {timeString}.', when)
      : t('Your AI credits for the week.');
  if (period === '30days')
    return when
      ? t('Your monthly AI credits reset on {dateString} at {timeString}.', when)
      : t('Your AI credits for the month.');
  return when
    ? t('Your daily AI credits reset on {dateString} at {timeString}.', when)
    : t('Your AI credits for the day.');
}

const getContextLevel = (ratio: number) => {
  if (ratio >= 1) return 'error';
  return ratio >= 0.8 ? 'warning' : undefined;
};

function getContextCaption(ratio: number): string {
  if (ratio >= 1) return t('This chat is full: the AI wraps up. Start a new chat to continue.');
  return ratio >= 0.8
    ? t('This chat is getting long: a new chat will be faster and cheaper.')
    : t('The memory of this chat used so far.');
}

interface UsageSectionProps {
  title: string;
  value: string;
  /** From 0 to 100. */
  percentage?: number;
  caption: string;
  level?: 'warning' | 'error' | undefined;
}

function UsageSection({ title, value, percentage, caption, level }: UsageSectionProps) {
  const { message } = useContext(UiThemeContext);
  const color = level && message[level];
  return (
    <div style={{ padding: '8px 0' }}>
      <div style={{ display: 'flex', justifyContent: 'space-between', gap: 16 }}>
        <b>{title}</b>
        <span style={{ color }}>{value}</span>
      </div>
      {percentage !== undefined && (
        <LinearProgress variant="determinate" value={percentage} barColor={color} />
      )}
      <Text noMargin size="body-small" color="secondary">
        {caption}
      </Text>
    </div>
  );
}

/** How much the user may still ask of the online service. `contextUsedRatio` is from 0 to 1. */
export function AiUsageIndicator({ contextUsedRatio }: { contextUsedRatio?: number }) {
  const { quota, price, availableCredits } = getAiLimits(useAuthenticatedUser((user) => user.limits));
  const usesCredits = useUsesCredits();
  const isRefreshing = useAiChatsState(({ isRefreshingLimits }) => isRefreshingLimits);
  const { isMobile } = useWindowSize();
  const [anchor, setAnchor] = useState<HTMLElement | null>(null);
  if (!quota || price === null)
    return (
      <div aria-busy={isRefreshing} style={{ display: 'flex', alignItems: 'center', width: 60, height: 30 }}>
        {isRefreshing && <LinearProgress />}
      </div>
    );
  const percentage = getPercentage(quota);
  const credits = Math.max(0, availableCredits);
  const helpLink = getHelpLink('/interface/ai/', 'cost-of-ai-requests');
  const isPaidWithCredits = quota.limitReached && usesCredits;
  const text = isPaidWithCredits ? t('{0} credits', { 0: credits }) : t('{percentage}% left', { percentage });
  return (
    <>
      <TextButton
        id="ai-usage-indicator"
        edge="start"
        aria-label={text}
        aria-haspopup="dialog"
        aria-expanded={!!anchor}
        {...(isPaidWithCredits
          ? {
              label: isMobile ? String(credits) : text,
              rightIcon: <CoinIcon fontSize="small" />,
            }
          : {
              label: isMobile ? undefined : text,
              rightIcon: (
                <span aria-hidden style={{ display: 'flex', width: 40 }}>
                  <LinearProgress
                    variant={isRefreshing ? 'indeterminate' : 'determinate'}
                    value={percentage}
                  />
                </span>
              ),
            })}
        onClick={({ currentTarget }) => setAnchor(currentTarget)}
      />
      <Popover
        open={!!anchor}
        anchorEl={anchor}
        onClose={() => setAnchor(null)}
        anchorOrigin={{ vertical: 'top', horizontal: 'right' }}
        transformOrigin={{ vertical: 'bottom', horizontal: 'right' }}
      >
        <div style={{ width: 280, padding: 12 }}>
          <UsageSection
            title={t('AI credits')}
            value={quota.limitReached ? t('All used') : t('{percentage}% left', { percentage })}
            percentage={percentage}
            caption={getAiCreditsQuotaCaption(quota)}
            level={quota.limitReached ? 'warning' : undefined}
          />
          <UsageSection
            title={t('Varnoth credits')}
            value={String(credits)}
            caption={
              usesCredits
                ? t('Used for the AI once your AI credits are all consumed.')
                : t('Can be used for the AI once your AI credits are all consumed.')
            }
          />
          {contextUsedRatio !== undefined && (
            <UsageSection
              title={t('Chat context')}
              value={t('{0}% used', { 0: Math.min(100, Math.round(contextUsedRatio * 100)) })}
              percentage={Math.min(100, Math.round(contextUsedRatio * 100))}
              caption={getContextCaption(contextUsedRatio)}
              level={getContextLevel(contextUsedRatio)}
            />
          )}
          {helpLink && (
            <FlatButton
              label={t('Learn more about the cost of AI requests')}
              onClick={() => EditorWindow.openExternalURL(helpLink)}
            />
          )}
        </div>
      </Popover>
    </>
  );
}
