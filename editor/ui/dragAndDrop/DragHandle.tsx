import { DragIndicatorIcon } from '../icons/icons';

/** Where a row is taken to drag it. */
export const DragHandle = ({
  disabled,
  color = 'var(--theme-text-secondary-color)',
}: {
  disabled?: boolean;
  color?: string;
}) => (
  <span
    style={{ display: 'flex', cursor: disabled ? undefined : 'move', opacity: disabled ? 0.4 : undefined }}
  >
    <DragIndicatorIcon htmlColor={color} />
  </span>
);
