import type { ReactNode } from 'react';
import { SmallSpacer } from '../layout/Spacer';

interface ButtonContentProps {
  leftIcon?: ReactNode;
  label?: ReactNode;
  rightIcon?: ReactNode;
}

/** What is inside every button: icons keep their distance from a label only when there is one. */
export const ButtonContent = ({ leftIcon, label, rightIcon }: ButtonContentProps) => (
  <>
    {leftIcon}
    {leftIcon && label && <SmallSpacer />}
    {label && <span>{label}</span>}
    {rightIcon && label && <SmallSpacer />}
    {rightIcon}
  </>
);
