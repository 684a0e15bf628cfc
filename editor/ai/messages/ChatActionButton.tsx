/*
 * Picks one of three button components by emphasis, and wraps it in a tooltip if there is a text
 * for one.
 */
import Tooltip from '@mui/material/Tooltip';
import { FlatButton } from '@ui/buttons/FlatButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { TextButton } from '@ui/buttons/TextButton';
import type { ReactNode } from 'react';

interface ChatActionButtonProps {
  label: string;
  onClick: () => void;
  icon?: ReactNode;
  /** "quiet" yields to another one. */
  emphasis?: 'default' | 'primary' | 'quiet';
  disabled?: boolean;
  tooltip?: string;
}

/** A button of the rows in which the chat asks or offers something. */
export function ChatActionButton({ emphasis = 'default', icon, tooltip, ...props }: ChatActionButtonProps) {
  const button =
    emphasis === 'primary' ? (
      <RaisedButton primary icon={icon} {...props} />
    ) : emphasis === 'quiet' ? (
      <TextButton icon={icon} {...props} />
    ) : (
      <FlatButton leftIcon={icon} {...props} />
    );
  // A disabled button fires no pointer events, so the tooltip listens on the span instead. Without
  // it, the tooltip would not show on a disabled button.
  return tooltip ? (
    <Tooltip title={tooltip} placement="top" enterDelay={400}>
      <span>{button}</span>
    </Tooltip>
  ) : (
    button
  );
}
