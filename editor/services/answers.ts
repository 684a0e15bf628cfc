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

const isRecord = (data: unknown): data is Record<string, unknown> =>
  typeof data === 'object' && data !== null && !Array.isArray(data);

/**
 * The name of a field with a mark for its type, as in `tags[]`: a screen would break on another one, even on a number in place
 * of a text. Texts have no mark.
 */
type Field<Item> = {
  [Name in KnownName<Item>]-?: `${Name}${Mark<NonNullable<Item[Name]>>}`;
}[KnownName<Item>];
/** Without an index signature, which would swallow them. */
type KnownName<Item> = keyof Item &
  keyof { [Name in keyof Item as string extends Name ? never : Name & string]: never } &
  string;
type Mark<Value> = [Value] extends [string]
  ? ''
  : [Value] extends [LocalizedText]
    ? '~'
    : Value extends number
      ? '#'
      : Value extends boolean
        ? '?'
        : Value extends readonly unknown[]
          ? '[]'
          : '{}';

/** Names, ids and URLs are far shorter. One of megabytes would block the page that shows it. */
const mostCharacters = 20_000;
const checksByMark: Record<string, (value: unknown) => boolean> = {
  '': (value) => typeof value === 'string' && value.length <= mostCharacters,
  '~': (value) => typeof value === 'string' || isRecord(value),
  '#': (value) => typeof value === 'number',
  '?': (value) => typeof value === 'boolean',
  '[]': Array.isArray,
  '{}': isRecord,
};

/** The function returns the name of a field that is missing, or has another type. */
function makeFinder(fields: readonly string[]): (data: Record<string, unknown>) => string | undefined {
  const checks = fields.map((field) => {
    const [, name = '', mark = ''] = /^(\w+)(.*)$/.exec(field)!;
    return { name, isRight: checksByMark[mark]! };
  });
  return (data) => checks.find(({ name, isRight }) => !isRight(data[name]))?.name;
}

/** An object which has at least these fields. Name those without which a screen would break. */
export const record = <Answer extends object>(...fields: Field<Answer>[]): Check<Answer> => {
  const findMissing = makeFinder(fields);
  return (data) => {
    if (!isRecord(data)) throw new UnexpectedAnswer('an object');
    const missing = findMissing(data);
    if (missing) throw new UnexpectedAnswer(`an object with a ${missing} field`);
    return data as Answer;
  };
};

/** A list of such objects. Entries that lack a field are left out, so that one of them doesn't hide all others. */
export const list = <Item extends object>(...fields: Field<Item>[]): Check<Item[]> => {
  const findMissing = makeFinder(fields);
  return (data) => {
    if (!Array.isArray(data)) throw new UnexpectedAnswer('an array');
    return data.filter((item) => isRecord(item) && !findMissing(item)) as Item[];
  };
};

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
    data === null ? null : check(data, nextPage);

/** Whatever comes is dropped. */
export const nothing: Check<void> = () => {};
