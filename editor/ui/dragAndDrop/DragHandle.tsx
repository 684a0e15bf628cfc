import { afterFrame } from '@foundation/afterFrame';
import { t } from '@foundation/i18n';
import type { KeyboardEvent } from 'react';
import { DragIndicatorIcon } from '../icons/icons';

interface DragHandleProps {
  disabled?: boolean;
  color?: string;
  /** Moves the row by one place, with Alt and an arrow key. */
  onMove?: (step: -1 | 1) => void;
}

/** The drag handle of a row. */
export function DragHandle({
  disabled,
  color = 'var(--theme-text-secondary-color)',
  onMove,
}: DragHandleProps) {
  const onKeyDown = (event: KeyboardEvent<HTMLElement>) => {
    const step = ({ ArrowUp: -1, ArrowDown: 1 } as const)[event.key];
    if (!step || !event.altKey) return;
    event.preventDefault();
    const handle = event.currentTarget;
    onMove?.(step);
    // An element that changes its place in the page loses the focus.
    afterFrame(() => handle.focus());
  };
  const keyboardProps = onMove &&
    !disabled && {
      role: 'button',
      tabIndex: 0,
      'aria-label': t('Move with Alt and the arrow keys'),
      onKeyDown,
    };
  return (
    <span
      style={{ display: 'flex', cursor: disabled ? undefined : 'move', opacity: disabled ? 0.4 : undefined }}
      {...keyboardProps}
    >
      <DragIndicatorIcon htmlColor={color} />
    </span>
  );
}
