import { isRecord } from '@core/tables/isRecord';
import type { MessageDescriptor } from '../i18n';

/** The control of a preference in the preferences dialog: a toggle, or a list of choices. */
export interface PreferenceControl<Value> {
  section: string;
  id: string;
  label: MessageDescriptor;
  note?: MessageDescriptor;
  choices?: readonly (readonly [Value, MessageDescriptor])[];
  /** For a toggle whose values aren't booleans: what off and on store. */
  toggledValues?: readonly [off: Value, on: Value];
  isShown?: () => boolean;
  isDisabled?: () => boolean;
}

interface Declaration<Value> {
  getDefault: () => Value;
  /** Reads what is stored, also by earlier versions. Undefined stands for the default. */
  read: (stored: unknown) => Value | undefined;
  control?: PreferenceControl<Value>;
}

export interface Preference<Value> extends Declaration<Value> {
  /** The key in the stored record. */
  readonly name: string;
}

/** Whether a stored value has the type of its default. */
export function isUsable(stored: unknown, byDefault: unknown): boolean {
  if (byDefault === null) return stored !== undefined;
  if (Array.isArray(byDefault)) return Array.isArray(stored);
  if (typeof byDefault === 'object') return isRecord(stored);
  return stored === null || typeof stored === typeof byDefault;
}

/** Declares one preference, for `definePreferences`. A default that takes time to compute is given as a function. */
export function preference<Value>(
  byDefault: Value | (() => Value),
  control?: PreferenceControl<NoInfer<Value>>,
  read?: (stored: unknown) => Value | undefined,
): Declaration<Value> {
  let value: { current: Value } | undefined;
  const getDefault = () => {
    value ??= { current: typeof byDefault === 'function' ? (byDefault as () => Value)() : byDefault };
    return value.current;
  };
  const parse = read ?? ((stored) => (isUsable(stored, getDefault()) ? (stored as Value) : undefined));
  // Components render again when they get another object.
  const parsedObjects = new WeakMap<object, Value | undefined>();
  return {
    getDefault,
    read(stored) {
      if (typeof stored !== 'object' || !stored) return parse(stored);
      if (!parsedObjects.has(stored)) parsedObjects.set(stored, parse(stored));
      return parsedObjects.get(stored);
    },
    control,
  };
}

/** One of a few texts. Any other, as a newer version may have stored it, counts as the default. */
export const choice = <Value extends string>(
  byDefault: Value,
  ...others: NoInfer<Value>[]
): Declaration<Value> =>
  preference<Value>(byDefault, undefined, (stored) =>
    [byDefault, ...others].find((value) => value === stored),
  );

/** The preferences of a subsystem, which stand in its `preferences.ts`. They are stored under their names here. */
export function definePreferences<Declarations extends Record<string, Declaration<unknown>>>(
  declarations: Declarations,
): {
  [Name in keyof Declarations]: Declarations[Name] extends Declaration<infer Value>
    ? Preference<Value>
    : never;
} {
  const named = Object.entries(declarations).map(([name, declaration]) => [name, { ...declaration, name }]);
  return Object.fromEntries(named);
}

export const readPreference = <Value>(record: object, { name, read, getDefault }: Preference<Value>): Value =>
  read((record as Record<string, unknown>)[name]) ?? getDefault();
