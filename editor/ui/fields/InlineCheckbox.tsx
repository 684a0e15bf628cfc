import FormControlLabel from '@mui/material/FormControlLabel';
import FormGroup from '@mui/material/FormGroup';
import FormHelperText from '@mui/material/FormHelperText';
import Tooltip from '@mui/material/Tooltip';
import type { CommonCheckboxProps } from './Checkbox';
import { KitCheckbox } from './KitCheckbox';

interface InlineCheckboxProps extends CommonCheckboxProps {
  paddingSize?: 'small';
  name?: string;
}

/** A checkbox for the rows of lists and tables. */
export function InlineCheckbox({
  onCheck,
  label,
  tooltipOrHelperText,
  checkedIcon,
  uncheckedIcon,
  paddingSize,
  ...checkboxProps
}: InlineCheckboxProps) {
  const checkbox = (
    <KitCheckbox
      {...checkboxProps}
      color="secondary"
      onChange={onCheck}
      {...(checkedIcon && { checkedIcon })}
      {...(uncheckedIcon && { icon: uncheckedIcon })}
      style={paddingSize === 'small' ? { padding: 3 } : undefined}
    />
  );
  if (label)
    return (
      <FormGroup>
        <FormControlLabel control={checkbox} label={label} style={{ cursor: 'default' }} />
        {tooltipOrHelperText && <FormHelperText>{tooltipOrHelperText}</FormHelperText>}
      </FormGroup>
    );
  return tooltipOrHelperText && !checkboxProps.disabled ? (
    <Tooltip title={tooltipOrHelperText}>{checkbox}</Tooltip>
  ) : (
    checkbox
  );
}
