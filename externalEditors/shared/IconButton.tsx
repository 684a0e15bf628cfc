import type { LucideIcon } from 'lucide-react';
import type { ButtonHTMLAttributes } from 'react';

interface Props extends ButtonHTMLAttributes<HTMLButtonElement> {
  icon: LucideIcon;
  /** The tooltip and the accessible name. */
  label: string;
}

export const IconButton = ({ icon: Icon, label, ...props }: Props) => (
  <button type="button" className="icon" title={label} aria-label={label} {...props}>
    <Icon size={16} aria-hidden />
  </button>
);
