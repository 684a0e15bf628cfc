import { UnexpectedAnswer } from '@foundation/services/WebApiError';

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

/** The name of a field. That of a list ends with "[]", as in `tags[]`: a screen would break if it were none. */
type Field<Item> = {
  [Name in keyof Item & string]-?: NonNullable<Item[Name]> extends readonly unknown[] ? `${Name}[]` : Name;
}[keyof Item & string];

const findMissing = (data: Record<string, unknown>, fields: readonly string[]): string | undefined =>
  fields.find((field) =>
    field.endsWith('[]') ? !Array.isArray(data[field.slice(0, -2)]) : (data[field] ?? null) === null,
  );

/** An object which has at least these fields. Name those without which a screen would break. */
export const record =
  <Answer extends object>(...fields: Field<Answer>[]): Check<Answer> =>
  (data) => {
    if (!isRecord(data)) throw new UnexpectedAnswer('an object');
    const missing = findMissing(data, fields);
    if (missing) throw new UnexpectedAnswer(`an object with a ${missing} field`);
    return data as Answer;
  };

/** A list of such objects. Entries that lack a field are left out, so that one of them doesn't hide all others. */
export const list =
  <Item extends object>(...fields: Field<Item>[]): Check<Item[]> =>
  (data) => {
    if (!Array.isArray(data)) throw new UnexpectedAnswer('an array');
    return data.filter((item) => isRecord(item) && !findMissing(item, fields)) as Item[];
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
export const pages =
  <Item extends object>(...fields: Field<Item>[]): Check<Page<Item>> =>
  (data, nextPage) => ({ items: list<Item>(...fields)(data, null), nextPage });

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
