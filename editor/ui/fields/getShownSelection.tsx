import { i18n, type MessageDescriptor, msg } from '@foundation/i18n';
import { Children, isValidElement, type ReactNode } from 'react';

function getOptionValues(children: ReactNode): unknown[] | null {
  if (!children) {
    console.error(
      'SelectField has been passed no or invalid children. Only SelectOption and null are supported.',
    );
    return null;
  }
  return Children.toArray(children).map((child) =>
    isValidElement<{ value?: unknown }>(child) ? child.props.value : null,
  );
}

/** What a select shows: its value, or a hint while the value is none of the options. */
export function getShownSelection(
  value: string | number,
  children: ReactNode,
  hint: MessageDescriptor = msg('Choose an option'),
) {
  const isKnown = getOptionValues(children)?.includes(value) ?? true;
  const hintText = i18n._(hint);
  return {
    hint: hintText,
    value: isKnown ? value : '',
    options: isKnown ? (
      children
    ) : (
      <>
        <option value="" disabled>
          {hintText}
        </option>
        {children}
      </>
    ),
  };
}
