/** The `changed_settings` argument: each kind of item has a table of its settings. */
import * as z from 'zod';
import { quoteNames, refuse } from '../model/results';

type Value = string | number | boolean;

/**
 * `parse` and `set` work as a pair: `parse` turns what was sent into the value to store, and `set`
 * takes that result without checking it again.
 */
export interface Setting<Item> {
  /** Throws if the value doesn't suit the setting. */
  parse(value: Value, name: string): Value;
  get(item: Item): Value;
  set(item: Item, value: Value): void;
}

export type Settings<Item> = Readonly<Record<string, Setting<Item>>>;

const formatValue = (value: Value): string => (typeof value === 'string' ? `"${value}"` : String(value));

/**
 * Any value that isn't the text true or false comes back unchanged, so the caller's own check can
 * refuse it and show what was sent. " TRUE " becomes true, while "yes" stays "yes". For a value
 * that isn't a string, `text` is false and matches neither word.
 */
function toBoolean(value: unknown): unknown {
  const text = typeof value === 'string' && value.trim().toLowerCase();
  return text === 'true' || text === 'false' ? text === 'true' : value;
}

/** Agents may send it as "true" or "false", too. */
export const optionalFlag = z.preprocess(toBoolean, z.boolean()).optional();

/**
 * Takes its arguments in two calls: the first fixes how values are parsed, the second binds the
 * getter and setter. This lets one parser serve settings of different item types, as `Item` is
 * only inferred in the second call.
 */
const makeSetting =
  <Parsed extends Value>(parse: (value: Value, name: string) => Parsed) =>
  <Item>(get: (item: Item) => Parsed, set: (item: Item, value: Parsed) => unknown): Setting<Item> => ({
    parse,
    get,
    // The cast holds only for a value that `parse` returned, or one that already has the parsed
    // type. `void` drops whatever the setter returns.
    set: (item, value) => void set(item, value as Parsed),
  });

export const textSetting = makeSetting((value, name) =>
  typeof value === 'string'
    ? value
    : refuse(`\`new_value\` of "${name}" must be a string (use "" to clear it).`),
);

export const flagSetting = makeSetting((value, name) => {
  const flag = toBoolean(value);
  return typeof flag === 'boolean'
    ? flag
    : refuse(`\`${name}\` must be true or false (got ${formatValue(value)}).`);
});

export const numberSetting = makeSetting((value, name) => {
  // Blank text is left as it is, because `Number('')` is 0 and would pass as a number. " 12 "
  // becomes 12; "abc" becomes NaN, which the finite check refuses along with blank text and
  // booleans.
  const number = typeof value === 'string' && value.trim() ? Number(value) : value;
  return Number.isFinite(number)
    ? (number as number)
    : refuse(`\`${name}\` must be a number (got ${formatValue(value)}).`);
});

export const choiceSetting = (choices: readonly string[]) =>
  makeSetting((value, name) => {
    // A number or boolean is compared by its text, so 2 matches the choice "2". Spaces around it
    // are ignored, but upper and lower case must match.
    const choice = String(value).trim();
    return choices.includes(choice)
      ? choice
      : refuse(`\`${name}\` must be one of ${quoteNames(choices)} (got ${formatValue(value)}).`);
  });

/**
 * The enum is built from the keys of the table, so an unknown name fails validation here and
 * `planSettings` can look settings up without a check.
 */
export const changedSettingsArgument = <Item>(settings: Settings<Item>) =>
  z
    .array(
      z.strictObject({
        setting_name: z.enum(Object.keys(settings)),
        new_value: z.union([z.string(), z.number(), z.boolean()]),
      }),
    )
    .max(100)
    .optional();

export interface PlannedSetting<Item> {
  name: string;
  value: Value;
  isSet(item: Item): boolean;
  apply(item: Item): void;
  formattedValue: string;
}

/** Checks all values. */
export const planSettings = <Item>(
  settings: Settings<Item>,
  entries: readonly { setting_name: string; new_value: Value }[] = [],
): PlannedSetting<Item>[] =>
  entries.map(({ setting_name: name, new_value }) => {
    // Relies on the name being a key of the table, as `changedSettingsArgument` ensures.
    const setting = settings[name]!;
    const value = setting.parse(new_value, name);
    return {
      name,
      value,
      formattedValue: formatValue(value),
      // Compares with the parsed value, so "true" sent for a flag that is already true counts as
      // set. The item is read at the time of the call, not when the plan is made.
      isSet: (item) => setting.get(item) === value,
      apply: (item) => setting.set(item, value),
    };
  });

/** For a new item: sets those that were given. */
export function applyInitialSettings<Item>(
  settings: Settings<Item>,
  item: Item,
  values: Record<string, Value | undefined>,
): void {
  // Nothing is parsed here, so the values must already have the type that their setting stores. An
  // empty string, 0 or false is set; only undefined is skipped.
  for (const [name, value] of Object.entries(values))
    if (value !== undefined) settings[name]!.set(item, value);
}

/** Only the editor shows these, so changing them generates no code. */
export const isDescriptiveSetting = (name: string): boolean =>
  ['fullName', 'description', 'defaultName', 'sentence', 'group', 'helpUrl', 'deprecationMessage'].includes(
    name,
  );

/** `set` applies a field of an entry if it was given, and notes that for the answer. */
export function makeFieldNotes() {
  const notes: string[] = [];
  function set<Field>(value: Field | undefined, apply: (value: Field) => unknown, note: string): void {
    // Only undefined means "not given": false, 0, an empty string and null are applied and noted.
    if (value === undefined) return;
    apply(value);
    // Comes after `apply`, so a change that throws leaves no note. The array is the one that was
    // returned as `notes`, so callers see it grow.
    notes.push(note);
  }
  return { notes, set };
}
