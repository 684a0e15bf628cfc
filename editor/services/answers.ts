import { isRecord } from '@core/tables/isRecord';
import { UnexpectedAnswer } from '@foundation/services/WebApiError';
import type { LocalizedText } from '@foundation/text/selectLocalizedText';

/**
 * What an endpoint answers, declared as a check of what really arrives: real services are outside input. The checks are
 * tolerant, so that a service may be newer than the editor: fields that aren't known are kept.
 */
export type Check<Answer> = (data: unknown, nextPage: string | null) => Answer;

/** One page of a long list. */
export interface Page<Item> {
  items: Item[];
  /** Pass it to the next call of the same endpoint. Null at the end of the list. */
  nextPage: string | null;
}

/**
 * The name of a field with a mark for its type, as in `seats#`: a screen would break on another one, even on a number in place
 * of a text. Texts have no mark, but for amounts: `price$` is a whole number in decimal digits. `tags[]` is a list of texts,
 * `prices$[]` of amounts, and `members{}[]` of objects. `?price$` may also be null or absent.
 */
type Field<Item> = {
  [Name in KnownName<Item>]-?: `${'' | OptionalMark<Item[Name]>}${Name}${Mark<NonNullable<Item[Name]>>}`;
}[KnownName<Item>];
type OptionalMark<Value> = null extends Value ? '?' : undefined extends Value ? '?' : '';
/** Checks of what is in a field. */
type Inside<Item> = { [Name in KnownName<Item>]?: Check<Item[Name]> };
/** Without an index signature, which would swallow them. */
type KnownName<Item> = keyof Item &
  keyof { [Name in keyof Item as string extends Name ? never : Name & string]: never } &
  string;
type Mark<Value> = [Value] extends [string]
  ? '' | '$'
  : [LocalizedText, Value] extends [Value, LocalizedText]
    ? '~'
    : Value extends number
      ? '#'
      : Value extends boolean
        ? '?'
        : Value extends readonly (infer Entry)[]
          ? `${Mark<NonNullable<Entry>>}[]`
          : '{}';

/** Names, ids and URLs are far shorter. One of megabytes would block the page that shows it. */
const mostCharacters = 20_000;
const isAmount = (value: unknown): boolean =>
  typeof value === 'string' && value.length <= 100 && /^\d+$/.test(value);
const isShort = (value: unknown): boolean => typeof value !== 'string' || value.length <= mostCharacters;
const isRecordOfShort = (value: unknown): boolean => isRecord(value) && Object.values(value).every(isShort);
const checksByMark: Record<string, (value: unknown) => boolean> = {
  '': (value) => typeof value === 'string' && isShort(value),
  '~': (value) => (typeof value === 'string' ? isShort(value) : isRecordOfShort(value)),
  '#': (value) => typeof value === 'number',
  '?': (value) => typeof value === 'boolean',
  $: isAmount,
  '{}': isRecordOfShort,
};

function getCheck(mark: string): (value: unknown) => boolean {
  if (!mark.endsWith('[]')) return checksByMark[mark]!;
  const isRight = getCheck(mark.slice(0, -2));
  return (value) => Array.isArray(value) && value.every(isRight);
}

function readField(field: string): { name: string; isList: boolean; isRight(value: unknown): boolean } {
  const [, isOptional, name = '', mark = ''] = /^(\??)(\w+)(.*)$/.exec(field)!;
  const isRight = getCheck(mark);
  return {
    name,
    isList: mark.endsWith('[]'),
    isRight: isOptional ? (value) => value == null || isRight(value) : isRight,
  };
}

/** Returns a function that says which field is missing or has another type, and one that checks what is inside of fields. */
function makeChecks<Item extends object>(given: readonly (Field<Item> | Inside<Item>)[]) {
  const checks = given.filter((field) => typeof field === 'string').map(readField);
  const inside = Object.entries<Check<unknown>>(
    Object.assign({}, ...given.filter((field) => typeof field === 'object')),
  );
  return {
    findMissing: (data: Record<string, unknown>) =>
      checks.find(({ name, isRight }) => !isRight(data[name]))?.name,
    readInside(data: Record<string, unknown>): Item {
      const read = inside.map(([name, check]) => [name, check(data[name], null)]);
      // Some services answer null for a list that is absent.
      for (const { name, isList } of checks) if (isList && data[name] === null) read.push([name, undefined]);
      return (read.length > 0 ? { ...data, ...Object.fromEntries(read) } : data) as Item;
    },
  };
}

/** An object which has at least these fields. Name those without which a screen would break. */
export const record = <Answer extends object>(
  ...fields: (Field<Answer> | Inside<Answer>)[]
): Check<Answer> => {
  const { findMissing, readInside } = makeChecks(fields);
  return (data) => {
    if (!isRecord(data)) throw new UnexpectedAnswer('an object');
    const missing = findMissing(data);
    if (missing) throw new UnexpectedAnswer(`an object with a ${missing} field`);
    return readInside(data);
  };
};

/** A list of such objects. Entries that lack a field are left out, so that one of them doesn't hide all others. */
export const list = <Item extends object>(...fields: (Field<Item> | Inside<Item>)[]): Check<Item[]> => {
  const { findMissing, readInside } = makeChecks<Item>(fields);
  const read = (item: Record<string, unknown>): Item[] => {
    try {
      return [readInside(item)];
    } catch {
      return [];
    }
  };
  return (data) => {
    if (!Array.isArray(data)) throw new UnexpectedAnswer('an array');
    return data.filter((item) => isRecord(item) && !findMissing(item)).flatMap(read);
  };
};

/** For what users can't do without: fields that have another type count as absent, and the rest stays usable. */
export function leaveOutWrong<Answer extends object>(
  check: Check<Answer>,
  ...fields: Field<Answer>[]
): Check<Answer> {
  const checks = fields.map(readField);
  return (data, nextPage) => {
    const answer = check(data, nextPage);
    const wrong = checks.filter(({ name, isRight }) => !isRight(answer[name as keyof Answer]));
    return { ...answer, ...Object.fromEntries(wrong.map(({ name }) => [name, undefined])) };
  };
}

/** What is missing, or has another type, becomes as in these defaults. What they don't have is kept. */
export function fillIn<Defaults>(defaults: Defaults, data: unknown): Defaults {
  if (isRecord(defaults)) {
    const given = isRecord(data) ? data : {};
    const filled = Object.entries(defaults).map(([name, value]) => [name, fillIn(value, given[name])]);
    return { ...given, ...Object.fromEntries(filled) } as Defaults;
  }
  const isRight = typeof data === typeof defaults && Array.isArray(data) === Array.isArray(defaults);
  return isRight ? (data as Defaults) : defaults;
}

/** Refuses a list that is longer than its screen, which shows all of it at once, can take. */
export const atMost =
  <Item>(count: number, check: Check<Item[]>): Check<Item[]> =>
  (data, nextPage) => {
    const items = check(data, nextPage);
    if (items.length > count) throw new UnexpectedAnswer(`at most ${count} entries`);
    return items;
  };

/** A list that comes in pages. */
export const pages = <Item extends object>(...fields: Field<Item>[]): Check<Page<Item>> => {
  const checkItems = list<Item>(...fields);
  return (data, nextPage) => ({ items: checkItems(data, null), nextPage });
};

export const text: Check<string> = (data) => {
  if (typeof data !== 'string') throw new UnexpectedAnswer('a string');
  return data;
};

export const texts: Check<string[]> = (data) => {
  if (!Array.isArray(data) || data.some((item) => typeof item !== 'string'))
    throw new UnexpectedAnswer('an array of strings');
  return data;
};

export const file: Check<Blob> = (data) => {
  if (!(data instanceof Blob)) throw new UnexpectedAnswer('a file');
  return data;
};

export const orNull =
  <Answer>(check: Check<Answer>): Check<Answer | null> =>
  (data, nextPage) =>
    data === null || data === undefined ? null : check(data, nextPage);

/** For what may be absent. */
export const ifGiven =
  <Answer>(check: Check<Answer>): Check<Answer | undefined> =>
  (data, nextPage) =>
    orNull(check)(data, nextPage) ?? undefined;

/** A list for which some services answer null where it is empty. */
export const orEmpty =
  <Item>(check: Check<Item[]>): Check<Item[]> =>
  (data, nextPage) =>
    data === null ? [] : check(data, nextPage);

/** Whatever comes is dropped. */
export const nothing: Check<void> = () => {};
