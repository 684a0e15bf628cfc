/*
 * Draws an icon button whose tooltip also serves as its accessible name. The descriptor is
 * translated on each render, the accelerator is formatted for display, and the tooltip is wrapped
 * around the button only if it has a name and is enabled.
 */
import { i18n, type MessageDescriptor } from '@foundation/i18n';
import MuiIconButton, { type IconButtonProps as MuiIconButtonProps } from '@mui/material/IconButton';
import { styled } from '@mui/material/styles';
import Tooltip from '@mui/material/Tooltip';
import type { Ref } from 'react';
import { tooltipEnterDelay } from '../constants';
import { formatAcceleratorForDisplay } from '../menus/formatAcceleratorForDisplay';
import { useClickHandler } from './useClickHandler';

export interface IconButtonProps extends Omit<MuiIconButtonProps, 'ref'> {
  /** Drawn as switched on. */
  selected?: boolean;
  tooltip?: MessageDescriptor;
  /** Shown after the tooltip. */
  acceleratorString?: string;
  /**
   * Removes only the background on hover; a tooltip still appears.
   */
  disableHover?: boolean;
  ref?: Ref<HTMLButtonElement>;
}

const KitIconButton = styled(MuiIconButton)({
  '&.MuiIconButton-sizeSmall': { padding: 5 },
  '&.selected': {
    color: 'var(--theme-icon-button-selected-color)',
    '&, &:hover': { backgroundColor: 'transparent' },
    // The box around the icon itself, not the round area that can be pressed.
    '& > .MuiSvgIcon-root, & > img': {
      borderRadius: 4,
      backgroundColor: 'var(--theme-icon-button-selected-background-color)',
      boxShadow: '0 0 0 3px var(--theme-icon-button-selected-background-color)',
    },
  },
  '&.disableHover:hover': { backgroundColor: 'transparent' },
});

export function IconButton({
  selected,
  tooltip,
  acceleratorString,
  disableHover,
  color = 'secondary',
  className,
  ...buttonProps
}: IconButtonProps) {
  // Appears only inside the tooltip, so it has no effect without one.
  const accelerator = acceleratorString && formatAcceleratorForDisplay(acceleratorString);
  const name = tooltip && i18n._(tooltip);
  // Built before the early return, so that the hook `useClickHandler` runs on every render, even
  // when `disabled` changes. An `aria-label` among the caller's props replaces the name from the
  // tooltip.
  const button = (
    <KitIconButton
      color={selected ? 'inherit' : color}
      aria-label={name}
      aria-pressed={selected}
      className={[className, selected && 'selected', disableHover && 'disableHover']
        .filter(Boolean)
        .join(' ')}
      {...buttonProps}
      onClick={useClickHandler(buttonProps.onClick)}
    />
  );
  // A disabled button gets no pointer events, so that a tooltip could stay forever.
  if (!name || buttonProps.disabled) return button;
  // With the name "Save" and the accelerator "Ctrl+S", the title is "Save (Ctrl+S)".
  return (
    <Tooltip
      title={accelerator ? `${name} (${accelerator})` : name}
      placement="bottom"
      enterDelay={tooltipEnterDelay}
    >
      {button}
    </Tooltip>
  );
}
