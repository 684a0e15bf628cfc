import { DragIndicatorIcon } from '../icons/icons';

/** The drag handle of a row. */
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
