/*
 * Renders one native option in the text and background colors of the current theme. The type of
 * the label alone decides about translation: a string is shown as it is, and a message descriptor
 * is translated. shouldNotTranslate is not read here; it makes callers state in the types that a
 * plain string is meant.
 */
import { i18n, type MessageDescriptor } from '@foundation/i18n';
import { useContext } from 'react';
import { UiThemeContext } from '../themes/UiThemeContext';

interface CommonSelectOptionProps {
  value: string | number;
  disabled?: boolean;
}

export type SelectOptionProps = CommonSelectOptionProps &
  (
    | { label: MessageDescriptor; shouldNotTranslate?: false }
    // A name that users gave, or one that is the same in every language.
    | { label: string; shouldNotTranslate: true }
  );

export function SelectOption({ value, label, disabled }: SelectOptionProps) {
  const { text, palette } = useContext(UiThemeContext);
  return (
    <option
      value={value}
      disabled={disabled}
      style={{ color: text.color.primary, backgroundColor: palette.canvasColor }}
    >
      {typeof label === 'string' ? label : i18n._(label)}
    </option>
  );
}
