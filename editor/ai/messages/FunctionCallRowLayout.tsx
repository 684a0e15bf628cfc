/*
 * Draws the one-line summary of a function call, with an icon, a label, an optional toggle and
 * details underneath, and supplies the icons for the states a call can be in. The layout keeps no
 * state: the component that renders it owns isExpanded, and the toggle just calls back. The icon
 * comes in as a ready node, so rows can pass the status icon from here or a mark of their own.
 */
import { t } from '@foundation/i18n';
import { styled } from '@mui/material/styles';
import { CollapsedIcon, ErrorIcon, ExpandedIcon, ValidIcon } from '@ui/icons/icons';
import { CircularProgress } from '@ui/status/CircularProgress';
import type { ReactNode } from 'react';

export type FunctionCallStatus = 'pending' | 'working' | 'finished' | 'errored' | 'aborted';

const iconStyle = { fontSize: 16 };

/**
 * Failed and stopped calls share the same icon and differ in colour and title, so the title
 * matters to those who can't tell the colours apart. A pending call gets a full ring that stands
 * still, a working one a ring that spins. There is no default case, so a new status needs its own
 * case or nothing is drawn for it.
 */
export function FunctionCallStatusIcon({ status }: { status: FunctionCallStatus }) {
  switch (status) {
    case 'finished':
      return (
        <ValidIcon
          titleAccess={t('Done')}
          style={{ ...iconStyle, color: 'var(--theme-message-valid-color)' }}
        />
      );
    case 'errored':
      return (
        <ErrorIcon
          titleAccess={t('Failed')}
          style={{ ...iconStyle, color: 'var(--theme-message-error-color)' }}
        />
      );
    case 'aborted':
      return (
        <ErrorIcon
          titleAccess={t('Stopped')}
          style={{ ...iconStyle, color: 'var(--theme-text-disabled-color)' }}
        />
      );
    case 'working':
      return <CircularProgress size={14} />;
    case 'pending':
      return <CircularProgress size={14} variant="determinate" value={100} />;
  }
}

/**
 * The toggle's ::after fills the nearest positioned ancestor, which is the label, and so makes the
 * whole line a click target. Giving .toggle a position of its own would shrink that target to the
 * chevron. Links get a z-index to lie above this layer, otherwise a click on them would toggle the
 * row. The minWidth of 0 lets the content become narrower than a long label.
 */
const Row = styled('div')({
  display: 'flex',
  gap: 8,
  padding: '3px 0',
  fontSize: 13,
  lineHeight: '20px',
  '& > .icon': { display: 'flex', alignItems: 'center', height: 20, flexShrink: 0 },
  '& > .content': { flex: 1, minWidth: 0 },
  '& .label': {
    position: 'relative',
    display: 'flex',
    alignItems: 'center',
    gap: 4,
    color: 'var(--theme-text-secondary-color)',
    overflowWrap: 'anywhere',
    '& a': { position: 'relative', zIndex: 1 },
  },
  '& .label:has(button):hover': { color: 'var(--theme-text-default-color)' },
  // The whole line can be clicked. Its links can't be inside of a button.
  '& .toggle': {
    display: 'flex',
    flexShrink: 0,
    padding: 0,
    border: 'none',
    background: 'none',
    color: 'inherit',
    cursor: 'pointer',
    '&::after': { content: '""', position: 'absolute', inset: 0 },
  },
  '& .oneLine': { overflow: 'hidden', whiteSpace: 'nowrap', textOverflow: 'ellipsis' },
  '& .details': { padding: '4px 0 6px', color: 'var(--theme-text-secondary-color)', whiteSpace: 'pre-wrap' },
});

interface FunctionCallRowLayoutProps {
  icon: ReactNode;
  label: ReactNode;
  secondaryLabel?: ReactNode;
  /**
   * Cuts a label that is too wide with an ellipsis instead of wrapping it.
   */
  labelOnOneLine?: boolean;
  /** Null when there is nothing to expand. */
  onToggleExpanded: (() => void) | null;
  /**
   * Decides by itself whether the details are shown, even when there is no toggle.
   */
  isExpanded: boolean;
  tooltip?: string;
  /** The details. */
  children?: ReactNode;
}

/** What a call does in one line, and more of it below. */
export function FunctionCallRowLayout({
  icon,
  label,
  secondaryLabel,
  labelOnOneLine,
  onToggleExpanded,
  isExpanded,
  tooltip,
  children,
}: FunctionCallRowLayoutProps) {
  const Chevron = isExpanded ? ExpandedIcon : CollapsedIcon;
  return (
    <Row>
      <span className="icon">{icon}</span>
      <div className="content">
        <div className="label" title={tooltip}>
          <span className={labelOnOneLine ? 'oneLine' : undefined}>{label}</span>
          {secondaryLabel && <span style={{ opacity: 0.75, flexShrink: 0 }}>· {secondaryLabel}</span>}
          {onToggleExpanded && (
            <button
              type="button"
              className="toggle"
              aria-label={t('Details')}
              aria-expanded={isExpanded}
              onClick={onToggleExpanded}
            >
              <Chevron style={{ fontSize: 14 }} />
            </button>
          )}
        </div>
        {isExpanded && children && <div className="details">{children}</div>}
      </div>
    </Row>
  );
}
