import MuiChip, { type ChipProps as MuiChipProps } from '@mui/material/Chip';
import { type Ref, useImperativeHandle, useRef } from 'react';

export interface ChipHandle {
  focus: () => void;
}

interface ChipProps
  extends Pick<
    MuiChipProps,
    | 'label'
    | 'icon'
    | 'avatar'
    | 'size'
    | 'variant'
    | 'color'
    | 'style'
    | 'onClick'
    | 'onDelete'
    | 'onFocus'
    | 'onBlur'
  > {
  textColor?: 'primary' | 'secondary' | 'disabled';
  /** For names, which browsers must not translate. */
  disableAutoTranslate?: boolean;
  ref?: Ref<ChipHandle>;
}

export function Chip({ textColor, disableAutoTranslate, style, ref, ...chipProps }: ChipProps) {
  const chip = useRef<HTMLDivElement>(null);
  useImperativeHandle(ref, () => ({ focus: () => chip.current?.focus() }));
  return (
    <MuiChip
      ref={chip}
      {...chipProps}
      className={disableAutoTranslate ? 'notranslate' : undefined}
      style={{ cursor: 'default', ...style }}
      sx={{
        '& .MuiChip-deleteIcon': { cursor: 'default' },
        ...(textColor && { '& .MuiChip-label': { color: `text.${textColor}` } }),
      }}
    />
  );
}
