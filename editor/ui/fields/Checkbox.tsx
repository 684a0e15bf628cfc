import FormControlLabel from '@mui/material/FormControlLabel';
import FormGroup from '@mui/material/FormGroup';
import FormHelperText from '@mui/material/FormHelperText';
import type { ChangeEvent, CSSProperties, ReactElement, ReactNode } from 'react';
import { KitCheckbox } from './KitCheckbox';

export interface CommonCheckboxProps {
  checked: boolean;
  onCheck?: (event: ChangeEvent<HTMLInputElement>, checked: boolean) => void;
  label?: ReactNode;
  tooltipOrHelperText?: ReactNode;
  disabled?: boolean;
  indeterminate?: boolean;
  checkedIcon?: ReactElement;
  uncheckedIcon?: ReactElement;
  id?: string;
}

interface CheckboxProps extends CommonCheckboxProps {
  style?: CSSProperties;
  /** For a checkbox without a label. */
  'aria-label'?: string;
}

export function Checkbox({
  onCheck,
  label,
  tooltipOrHelperText,
  checkedIcon,
  uncheckedIcon,
  style,
  'aria-label': ariaLabel,
  ...checkboxProps
}: CheckboxProps) {
  const checkbox = (
    <KitCheckbox
      {...checkboxProps}
      slotProps={{ input: { 'aria-label': ariaLabel } }}
      color="default"
      onChange={onCheck}
      {...(checkedIcon && { checkedIcon })}
      {...(uncheckedIcon && { icon: uncheckedIcon })}
      style={{ margin: '0 9px', padding: 0, ...(!label && style) }}
    />
  );
  if (!label) return checkbox;
  return (
    <FormGroup>
      <FormControlLabel control={checkbox} label={label} style={{ cursor: 'default', ...style }} />
      {tooltipOrHelperText && <FormHelperText>{tooltipOrHelperText}</FormHelperText>}
    </FormGroup>
  );
}
