import { styled } from '@mui/material/styles';
import type { ReactNode } from 'react';
import { CircularProgress } from '../status/CircularProgress';
import { Text } from '../text/Text';

export type StatusTone = 'neutral' | 'success' | 'error' | 'warning' | 'info' | 'progress';

interface StatusChipProps {
  label: ReactNode;
  tone?: StatusTone;
  icon?: ReactNode;
  loading?: boolean;
  details?: ReactNode;
  size?: 'small';
}

const Container = styled('span')({
  '--tone': 'var(--theme-text-secondary-color)',
  display: 'inline-flex',
  alignItems: 'center',
  gap: 6,
  minWidth: 0,
  padding: '6px 12px',
  borderRadius: 999,
  // Mixed with the text colour, to stay readable on its own tint.
  color: 'color-mix(in srgb, var(--tone) 60%, var(--theme-text-default-color))',
  backgroundColor: 'color-mix(in srgb, var(--tone) 10%, transparent)',
  '&.small': { padding: '4px 8px', gap: 4 },
  '&.success': { '--tone': 'var(--theme-message-valid-color)' },
  '&.error': { '--tone': 'var(--theme-message-error-color)' },
  '&.warning': { '--tone': 'var(--theme-message-warning-color)' },
  '&.info, &.progress': { '--tone': 'var(--theme-link-color)' },
  '& > .iconSlot': { display: 'inline-flex', flexShrink: 0 },
  '& .spinner': { display: 'inline-flex', '& .MuiCircularProgress-root': { color: 'inherit' } },
  '& .dot': { width: 8, height: 8, borderRadius: 4, backgroundColor: 'var(--tone)' },
});

/** The icon of a status chip that has no image of its own. */
export const StatusChipDot = () => <span className="dot" />;

export function StatusChip({ label, tone = 'neutral', icon, loading, details, size }: StatusChipProps) {
  const line = { lineHeight: 1, whiteSpace: 'nowrap' } as const;
  return (
    <Container className={['chip', tone, size].filter(Boolean).join(' ')}>
      {(loading || icon) && (
        <span className="iconSlot">
          {loading ? (
            <span className="spinner">
              <CircularProgress size={12} />
            </span>
          ) : (
            icon
          )}
        </span>
      )}
      <Text
        displayInlineAsSpan
        noMargin
        color="inherit"
        size={size === 'small' ? 'body-small' : 'body'}
        style={line}
      >
        {label}
      </Text>
      {details && (
        <Text
          displayInlineAsSpan
          noMargin
          color="inherit"
          size="body-small"
          // Fainter, they can't be read in every theme.
          style={{ ...line, opacity: 0.85 }}
        >
          {details}
        </Text>
      )}
    </Container>
  );
}
