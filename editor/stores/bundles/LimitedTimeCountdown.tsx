import { useInterval } from '@foundation/hooks/useInterval';
import { t } from '@foundation/i18n';
import { useState } from 'react';

/** Marks limited offers. */
const offerColor = '#F03F18';

const second = 1000;
const minute = 60 * second;
const hour = 60 * minute;
const day = 24 * hour;

export function LimitedTimeCountdown({ visibleUntil }: { visibleUntil: string }) {
  const [now, setNow] = useState(Date.now);
  useInterval(() => setNow(Date.now()), second);
  const left = Math.max(0, new Date(visibleUntil).getTime() - now);
  const units = [
    [t('Days'), Math.floor(left / day)],
    [t('Hours'), Math.floor((left % day) / hour)],
    [t('Minutes'), Math.floor((left % hour) / minute)],
    [t('Seconds'), Math.floor((left % minute) / second)],
  ] as const;
  return (
    <div style={{ padding: '8px 16px', borderRadius: 8, color: 'white', backgroundColor: offerColor }}>
      {t('Limited time offer:')}
      <div style={{ display: 'flex', flexWrap: 'wrap', gap: 16 }}>
        {units.map(([label, value]) => (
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
