import SvgIcon, { type SvgIconProps } from '@mui/material/SvgIcon';
import type { LucideIcon } from 'lucide-react';
import { memo } from 'react';

export type IconProps = Omit<SvgIconProps, 'component'>;

/**
 * Creates an editor icon from a Lucide icon: `outlineIcon(Trash2)`. It takes the sizes and colours of the kit's icons.
 */
export const outlineIcon = (Drawing: LucideIcon) =>
  memo(function OutlineIcon({ style, ...iconProps }: IconProps) {
    return (
      <SvgIcon
        component={Drawing}
        inheritViewBox
        strokeWidth={1.75}
        {...iconProps}
        style={{ fill: 'none', ...style }}
      />
    );
  });
