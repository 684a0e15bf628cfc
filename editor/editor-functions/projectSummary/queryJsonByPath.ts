/** Reads a part of a JSON value: by path, filtered, paged, and shrunk to a budget of tokens. */
import { SafeExtractor } from '@foundation/SafeExtractor';

/**
 * An `index` keeps the raw text between the brackets. It becomes a number only in
 * `navigateJsonPath`, so that an error can quote a wrong one just as the agent wrote it.
 */
type Step = { kind: 'key'; key: string } | { kind: 'index'; index: string } | { kind: 'wildcard' };

/**
 * Without `property` there is no filtering. The other three are alternatives, tried in the order
 * `value`, `startsWith`, `contains`: the first one that is defined decides. All are compared as
 * text.
 */
export interface JsonPathFilter {
  property?: unknown;
  value?: unknown;
  startsWith?: unknown;
  contains?: unknown;
}

/**
 * The filter applies first, then `offset` and `limit` cut a page out of what remains, and
 * `maxTokens` applies to that page.
 */
interface JsonQuery {
  path: string;
  filter?: JsonPathFilter | null;
  offset?: number;
  limit?: number;
  countOnly?: boolean;
  maxDepth?: number;
  maxTokens?: number;
  maxStringLength?: number;
}

type Found = { success: true; result: unknown; truncationWarning?: string };
type Outcome = Found | { success: false; message: string };

const fail = (message: string): Outcome => ({ success: false, message });

/**
 * The quoted form must be tried first, or `["a.b"]` would be taken for an index. Closing quotes
 * and brackets are optional, so a path that is cut off at its end can still be read.
 */
const stepPattern = /\["((?:[^"\\]|\\.)*)"?\]?|\[([^\]]*)\]?|([^.[]+)/gs;

/**
 * `scenes[0]["a.b"]` becomes the key `scenes`, the index `0` and the key `a.b`. An empty path
 * gives no steps and so stands for the whole value.
 */
function parseJsonPath(path: string): Step[] {
  return [...path.matchAll(stepPattern)].flatMap(([, quoted, index, name]): Step[] => {
    if (index !== undefined) return [index === '*' ? { kind: 'wildcard' } : { kind: 'index', index }];
    // In a quoted key, a backslash stands for the character after it: `\"` gives a quote. Empty
    // keys are dropped rather than looked up.
    const key = name ?? quoted!.replace(/\\(.)/gs, '$1');
    return key ? [{ kind: 'key', key }] : [];
  });
}

const formatJsonPath = (steps: Step[]): string =>
  steps
    .map((step) => (step.kind === 'key' ? `.${step.key}` : step.kind === 'index' ? `[${step.index}]` : '[*]'))
    .join('')
    .replace(/^\./, '');

/**
 * Items that are not objects never pass an active filter. `value` must match exactly, including
 * case, while `startsWith` and `contains` ignore case. As both sides are turned into text, the
 * number 3 matches "3".
 */
function applyFilter(items: unknown[], filter: JsonPathFilter | null | undefined): unknown[] {
  if (!filter?.property) return items;
  const { property, value, startsWith, contains } = filter;
  return items.filter((item) => {
    const object = SafeExtractor.extractObject(item);
    if (!object) return false;
    const text = String(object[String(property)]);
    if (value !== undefined) return text === String(value);
    if (startsWith !== undefined) return text.toLowerCase().startsWith(String(startsWith).toLowerCase());
    return contains !== undefined && text.toLowerCase().includes(String(contains).toLowerCase());
  });
}

/** Maps the items of an array or the properties of an object. */
function mapChildren(value: unknown, map: (child: unknown) => unknown): unknown {
  if (Array.isArray(value)) return value.map((item) => map(item));
  const object = SafeExtractor.extractObject(value);
  return object ? Object.fromEntries(Object.entries(object).map(([key, child]) => [key, map(child)])) : value;
}

/**
 * Replaces what lies deeper than `depth` by a short text. With depth 1, `{ a: [1, 2], b: 3 }`
 * becomes `{ a: "[2 items]", b: 3 }`. With depth 0, even the outermost array turns into a string,
 * which callers that need an array must avoid.
 */
function limitJsonDepth(value: unknown, depth: number): unknown {
  if (typeof value !== 'object' || value === null) return value;
  if (depth <= 0) return Array.isArray(value) ? `[${value.length} items]` : '{...}';
  return mapChildren(value, (child) => limitJsonDepth(child, depth - 1));
}

/** For an agent that guessed an index: says which item that is, and how to ask for one by its name. */
function describeListItemByName(list: unknown[], index: number, listPath: string): string {
  const item = SafeExtractor.extractObject(list[index]) ?? {};
  // Takes the first string property called `name` or ending in `Name`, such as `objectName` or
  // `sceneName`. An item without one, or one that is not an object, gets no hint.
  const nameKey = Object.keys(item).find(
    (key) => /^(name|[a-z][a-zA-Z]*Name)$/.test(key) && typeof item[key] === 'string',
  );
  if (!nameKey) return '';
  // At most 20 items are listed to keep the message short: for a list of 45, it ends with "(and 25
  // more)".
  const items = list.slice(0, 20).map((each, at) => {
    const name = SafeExtractor.extractStringProperty(each, nameKey);
    return name === null ? `[${at}]` : `[${at}] "${name}"`;
  });
  const more = list.length > items.length ? ` (and ${list.length - items.length} more)` : '';
  return ` ${listPath}[${index}] is the item with ${nameKey} "${String(item[nameKey])}". The items of ${listPath} are: ${items.join(', ')}${more}. To read one by its name: { path: "${listPath}", filter: { property: "${nameKey}", value: "..." } }.`;
}

/**
 * Walks `steps` from position `first` and passes the value at the end to `finish`. A wildcard with
 * steps after it calls this function again for each item, so in `scenes[*].objects` the filter and
 * depth limit of `finish` apply to the objects of each scene separately.
 */
function navigateJsonPath(
  root: unknown,
  steps: Step[],
  first: number,
  finish: (value: unknown) => unknown,
): Outcome {
  let value = root;
  // Set by an index step and cleared by a key step, so the hint appears only when the missing key
  // comes right after an index. It is a function because the text is needed only on failure.
  let describeItem: (() => string) | undefined;
  for (let at = first; at < steps.length; at++) {
    const step = steps[at]!;
    if (value === null || value === undefined) return fail(`Cannot navigate further — value is ${value}.`);
    if (step.kind === 'key') {
      const object = SafeExtractor.extractObject(value);
      if (!object) return fail(`Cannot access property "${step.key}" on a non-object value.`);
      // Only own properties count: an inherited name such as `toString` is reported as not found.
      if (!Object.hasOwn(object, step.key)) {
        const keys = Object.keys(object).join(', ') || '(none)';
        return fail(`Key "${step.key}" not found. Available keys: ${keys}.${describeItem?.() ?? ''}`);
      }
      value = object[step.key];
      describeItem = undefined;
      continue;
    }
    const list = SafeExtractor.extractArray(value);
    if (step.kind === 'wildcard') {
      if (!list) return fail(`Expected an array for wildcard [*] access but got ${typeof value}.`);
      // A wildcard at the end leaves the array itself as the value. `finish` can then filter it as
      // a whole, so `objects[*]` reads the same as `objects`.
      if (at === steps.length - 1) break;
      const outcomes = list.map((item) => navigateJsonPath(item, steps, at + 1, finish));
      // One failing item fails the whole query, with the message of the first failure. An empty
      // list succeeds with an empty result.
      const failure = outcomes.find(({ success }) => !success);
      return failure ?? { success: true, result: outcomes.map((outcome) => (outcome as Found).result) };
    }
    if (!list) return fail(`Expected an array for index access [${step.index}] but got ${typeof value}.`);
    // `Number('')` is 0, so without this check `[]` would silently read the first item.
    const index = step.index.trim() ? Number(step.index) : Number.NaN;
    if (!Number.isInteger(index))
      return fail(`[${step.index}] is not an index: use a number, [*], or a \`filter\` to find an item.`);
    if (index < 0 || index >= list.length)
      return fail(`Index ${index} is out of bounds (array has ${list.length} items).`);
    value = list[index];
    describeItem = () => describeListItemByName(list, index, formatJsonPath(steps.slice(0, at)));
  }
  return { success: true, result: finish(value) };
}

/**
 * Counts four characters of JSON as one token, rounded up. The 2 stands for the quotes around a
 * string: 500 characters give 502 / 4, so 126 tokens.
 */
const estimateJsonTokens = (value: unknown): number =>
  value === null || value === undefined
    ? 1
    : Math.ceil((typeof value === 'string' ? value.length + 2 : JSON.stringify(value).length) / 4);

/**
 * Cuts in steps, from the mildest to the harshest, and stops once the estimate fits: long strings
 * first, then long arrays, then depth. The warning tells what was done, so that the agent can ask
 * more precisely.
 */
function shrink(original: unknown, maxTokens: number, maxDepth: number, maxStringLength: number): Found {
  let cutStrings = 0;
  const truncateStrings = (value: unknown): unknown => {
    if (typeof value !== 'string' || value.length <= maxStringLength)
      return mapChildren(value, truncateStrings);
    cutStrings++;
    return `${value.slice(0, maxStringLength)}... [truncated — ${value.length} chars total]`;
  };
  const whole = truncateStrings(original);
  let result = whole;
  const fits = () => estimateJsonTokens(result) <= maxTokens;
  if (fits()) {
    const truncationWarning = `${cutStrings} string(s) were truncated to ${maxStringLength} chars. Specify a path and maxStringLength to read full values.`;
    return { success: true, result, ...(cutStrings > 0 && { truncationWarning }) };
  }

  let cappedArrays = 0;
  // The note about the rest is added as one more item: with a `count` of 20, an array of 45
  // becomes 20 items and "... and 25 more items". Kept items are capped inside too.
  const capArrays = (value: unknown, count: number): unknown => {
    const capChild = (child: unknown) => capArrays(child, count);
    if (!Array.isArray(value) || value.length <= count) return mapChildren(value, capChild);
    cappedArrays++;
    const rest = `... and ${value.length - count} more items (use filter or a more specific path to see them)`;
    return [...value.slice(0, count).map(capChild), rest];
  };
  for (const count of [20, 10, 5, 3]) {
    // Each pass starts from the whole value, or it would count the note of the last pass as all that is left.
    result = capArrays(whole, count);
    if (fits()) break;
  }
  let depth = maxDepth;
  // Takes away one level at a time and stops at 0 at the latest, where an array or object is only
  // a short text.
  while (!fits() && depth > 0) result = limitJsonDepth(result, --depth);

  const reasons = [
    cutStrings > 0 && `${cutStrings} string(s) truncated to ${maxStringLength} chars`,
    cappedArrays > 0 && `${cappedArrays} array(s) capped`,
    depth < maxDepth && `depth reduced from ${maxDepth} to ${depth}`,
    'Use a more specific path, filter, or lower maxDepth to get the data you need',
  ];
  const truncationWarning = `Result was too large (~${estimateJsonTokens(original)} tokens) and was automatically truncated. ${reasons.filter(Boolean).join('. ')}.`;
  return { success: true, result, truncationWarning };
}

export function queryJsonByPath(
  value: unknown,
  {
    path,
    filter,
    offset = 0,
    limit,
    countOnly = false,
    maxDepth = 2,
    maxTokens = 4000,
    maxStringLength = 500,
  }: JsonQuery,
): Outcome {
  // The filter runs before the depth limit, so it can still read properties of items that the
  // limit then replaces by `{...}`. `countOnly` needs a depth of at least 1, because at 0 the
  // array would already be a string.
  const outcome = navigateJsonPath(value, parseJsonPath(path), 0, (found) =>
    limitJsonDepth(
      Array.isArray(found) ? applyFilter(found, filter) : found,
      countOnly ? Math.max(1, maxDepth) : maxDepth,
    ),
  );
  if (!outcome.success) return outcome;
  let { result } = outcome;
  // Counts after the filter but before paging: `offset` and `limit` don't change the count.
  if (countOnly)
    return Array.isArray(result)
      ? { success: true, result: { count: result.length } }
      : fail(`countOnly requires the path to resolve to an array, but got ${typeof result}.`);

  if (Array.isArray(result) && (offset > 0 || limit !== undefined)) {
    const { length } = result;
    // An empty array is let through and stays empty, rather than being reported as an offset
    // beyond its end.
    if (length > 0 && offset >= length) {
      const note = `(no items: offset ${offset} is beyond the end - the array has ${length} items)`;
      return { success: true, result: [note] };
    }
    // With 50 items, an offset of 10 and a limit of 20, `next` is 30, and the note says that 20
    // more items follow from offset 30.
    const next = Math.min(length, offset + (limit ?? length));
    const rest = next < length ? [`... and ${length - next} more items (continue with offset=${next})`] : [];
    result = [...(result as unknown[]).slice(offset, next), ...rest];
  }
  return shrink(result, maxTokens, maxDepth, maxStringLength);
}
