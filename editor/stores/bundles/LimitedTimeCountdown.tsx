import { useInterval } from '@foundation/hooks/useInterval';
import { t } from '@foundation/i18n';
import { useState } from 'react';

/** Marks limited offers. */
const offerColor = '#F03F18';

const second = 1000;
const minute = 60 * second;
const hour = 60 * minute;
const day = 24 * hour;

interface LimitedTimeCountdownProps {
  visibleUntil: string;
  /** Centred, and without minutes and seconds. */
  isBrief?: boolean;
}

export function LimitedTimeCountdown({ visibleUntil, isBrief = false }: LimitedTimeCountdownProps) {
  const [now, setNow] = useState(Date.now);
  useInterval(() => setNow(Date.now()), second);
  const left = Math.max(0, new Date(visibleUntil).getTime() - now);
  const units = [
    [t('Days'), Math.floor(left / day)],
    [t('Hours'), Math.floor((left % day) / hour)],
    [t('Minutes'), Math.floor((left % hour) / minute)],
    [t('Seconds'), Math.floor((left % minute) / second)],
  ] as const;
  const align = isBrief ? 'center' : 'start';
  return (
    <div
      style={{
        padding: '8px 16px',
        borderRadius: 8,
        color: 'white',
        backgroundColor: offerColor,
        textAlign: align,
      }}
    >
      {t('Limited time offer:')}
      <div style={{ display: 'flex', flexWrap: 'wrap', justifyContent: align, gap: 16 }}>
        {units.slice(0, isBrief ? 2 : 4).map(([label, value]) => (
          <span key={label}>
            <b style={{ fontSize: 24, fontVariantNumeric: 'tabular-nums' }}>
              {String(value).padStart(2, '0')}
            </b>{' '}
            {label}
          </span>
        ))}
      </div>
    </div>
  );
}
