import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { type RefObject, useEffect, useImperativeHandle, useRef } from 'react';
import type { ParameterFieldHandle, ParameterFieldProps } from '../../ParameterFieldProps';
import { getParameterHelperMarkdownText } from '../../parameterLookups';

/** In-app tutorials point at fields through these ids. */
export const getFieldId = ({ parameterIndex }: ParameterFieldProps, suffix?: string): string | undefined =>
  parameterIndex === undefined || !suffix ? undefined : `parameter-${parameterIndex}-${suffix}`;

/** The props that all inputs of the widget kit take in the same way. */
export const getInputProps = (field: ParameterFieldProps, idSuffix?: string) => ({
  id: getFieldId(field, idSuffix),
  margin: field.isInline ? ('none' as const) : ('dense' as const),
  fullWidth: true,
  floatingLabelText: field.parameterMetadata?.getDescription(),
  helperMarkdownText: getParameterHelperMarkdownText(field.parameterMetadata),
});

/** Returns the ref for the inner control that takes the field's focus. */
export function useFocusTarget<Target extends ParameterFieldHandle>({
  ref,
}: ParameterFieldProps): RefObject<Target | null> {
  const target = useRef<Target>(null);
  useImperativeHandle(ref, () => ({ focus: (options) => target.current?.focus(options) }));
  return target;
}

/** Writes a value that the user has no choice about. Null leaves the field alone. */
export function useForcedValue({ value, onChange }: ParameterFieldProps, forcedValue: string | null): void {
  const write = useStableCallback(onChange);
  useEffect(() => {
    if (forcedValue !== null && forcedValue !== value) write(forcedValue);
  }, [forcedValue, value]);
}

/** Fills the field whenever it is empty. */
export const useDefaultValue = (field: ParameterFieldProps, defaultValue: string | undefined): void =>
  useForcedValue(field, field.value === '' ? (defaultValue ?? null) : null);
