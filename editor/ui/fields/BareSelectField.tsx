import { type Ref, useImperativeHandle, useRef } from 'react';
import { Surface } from '../layout/Surface';
import { SelectField, type SelectFieldHandle, type SelectFieldProps } from './SelectField';

interface BareSelectFieldProps
  extends Pick<
    SelectFieldProps,
    | 'value'
    | 'onChange'
    | 'children'
    | 'translatableHintText'
    | 'textAlign'
    | 'stopPropagationOnClick'
    | 'disabled'
    | 'fullWidth'
  > {
  ref?: Ref<SelectFieldHandle>;
}

/** A select without label or help, for places where only the choice matters. */
export function BareSelectField({ ref, ...selectProps }: BareSelectFieldProps) {
  const select = useRef<SelectFieldHandle>(null);
  useImperativeHandle(ref, () => ({ focus: () => select.current?.focus() }));
  return (
    <Surface
      background="light"
      style={{ display: 'flex', alignItems: 'center', justifyContent: 'space-between', height: 30 }}
    >
      <div style={{ display: 'flex', alignItems: 'center', width: '100%', margin: '0 8px' }}>
        <SelectField {...selectProps} ref={select} fullWidth margin="none" disableUnderline />
      </div>
    </Surface>
  );
}
