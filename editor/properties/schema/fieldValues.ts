/** What a field shows for several instances at once. */
import { toPlainNumber } from '@foundation/numbers';
import type { ValueField } from './PropertiesEditorField';

interface Reading<Instance, Value = unknown> {
  instances: readonly Instance[];
  field: { getValue?(instance: Instance): Value | null; defaultValue?: Value | null };
}

/**
 * Raw values are compared with `!==` before a default applies, so null beside 0 counts as mixed
 * even when `defaultValue` is 0. No instances, or a field without `getValue`, is never mixed.
 */
export function hasMixedValues<Instance>({ instances, field }: Reading<Instance>): boolean {
  const [first] = instances;
  if (!field.getValue || first === undefined) return false;
  const value = field.getValue(first);
  return instances.some((instance, index) => index > 0 && field.getValue?.(instance) !== value);
}

/** The first instance's value. */
export function getFieldValue<Instance, Value>({
  instances: [first],
  field,
}: Reading<Instance, Value>): Value | '' {
  // `??` lets a stored 0, false or empty text through; only null or undefined falls back to the
  // default, then to ''.
  return (first === undefined ? null : field.getValue?.(first)) ?? field.defaultValue ?? '';
}

export function isFieldDisabled<Instance>({
  instances,
  field,
  mixedValues,
}: {
  instances: readonly Instance[];
  field: ValueField<Instance>;
  mixedValues: boolean;
}): boolean {
  const rule = field.disabled?.(instances);
  return !field.setValue || rule === 'always' || (rule === 'onValuesDifferent' && mixedValues);
}

/** The leading number of a text, if it has a finite one. */
export function parseFiniteNumber(text: string): number | null {
  const number = Number.parseFloat(toPlainNumber(text));
  // `parseFloat` gives NaN when no number leads the text, and Infinity for "1e999". Both become
  // null, so that callers choose their own fallback with `??`.
  return Number.isFinite(number) ? number : null;
}
