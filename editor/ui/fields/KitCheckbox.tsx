import MuiCheckbox, { type CheckboxProps as MuiCheckboxProps } from '@mui/material/Checkbox';
import type { ComponentProps, CSSProperties } from 'react';

const inputStyle: CSSProperties = {
  position: 'absolute',
  inset: 0,
  width: '100%',
  height: '100%',
  margin: 0,
  padding: 0,
  opacity: 0,
  zIndex: 1,
  cursor: 'inherit',
};

/** In-app tutorials read the state of a checkbox from the grandparent of its input: hence the element between. */
const CheckboxInput = ({
  ownerState: _,
  ...inputProps
}: ComponentProps<'input'> & { ownerState?: object }) => (
  <span>
    <input {...inputProps} style={inputStyle} />
  </span>
);

/** The checkbox itself, without a label. */
export const KitCheckbox = (props: MuiCheckboxProps) => (
  <MuiCheckbox {...props} slots={{ input: CheckboxInput }} />
);
