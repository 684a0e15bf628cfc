/** Parses one line of EventScript: the header of an event, an action or a local variable. */
import { eventTypes } from '@core/tables/eventTypes';
import { logicConditionTypes } from '../../docs/signatures';
import { LineError, maxNesting, splitArguments, splitWords } from './scanLine';

/**
 * A call as the script has it, not yet compared with any metadata. `subInstructions` is filled for
 * conditions that join others, and `args` is then empty.
 */
export interface InstructionNode {
  type: string;
  /** As written: without code-only parameters, and with line breaks still escaped. */
  args: string[];
  inverted?: boolean;
  awaited?: boolean;
  subInstructions?: InstructionNode[];
}

export interface Header {
  type: string;
  /** Named as in a serialized event. */
  fields: Record<string, string>;
  /**
   * Left undefined where the header states no conditions, as in `always:` or a loop without `if`.
   */
  conditions?: InstructionNode[];
  whileConditions?: InstructionNode[];
}

/**
 * Numbers, strings and booleans have a `value`, structures and arrays have `children`. The
 * elements of an array have no `name`.
 */
export interface SerializedVariable {
  name?: string;
  type: string;
  value?: string | number | boolean;
  children?: SerializedVariable[];
}

const excerpt = (text: string) => `\`${text.length > 60 ? `${text.slice(0, 60)}…` : text}\``;
/**
 * Words can still carry the blanks that followed them, so a keyword is compared without its
 * trailing blanks.
 */
const isWord = (word: string | undefined, keyword: string) => word?.trimEnd() === keyword;
const join = (words: readonly string[]) => words.join(' ').trim();

/** Some names of extensions' instructions have a blank, such as `Physics2::Remove joint`. */
const callName = /^(?:[^\s"=,]+::[^"=,]+|[^\s"=,]*)$/;

/** Null unless the whole text is one name, which may be empty, and one pair of parentheses. */
function splitCall(text: string): { name: string; content: string } | null {
  // The first parenthesis ends the name. For `(A() and B())` it is at 0, which gives the empty
  // name that `parsePositiveCondition` reads as a group.
  const opening = text.indexOf('(');
  const name = text.slice(0, Math.max(opening, 0)).trim();
  if (opening < 0 || !text.endsWith(')') || !callName.test(name)) return null;
  const content = text.slice(opening + 1, -1);
  try {
    splitArguments(content);
  } catch {
    // As in `A() B()`: the first parenthesis isn't closed by the last.
    return null;
  }
  return { name, content };
}

function parseCondition(words: readonly string[]): InstructionNode {
  // Counts the leading `not` words. The result is -1 both for no words at all and for nothing but
  // `not`, and either way there is no condition.
  const notCount = words.findIndex((word) => !isWord(word, 'not'));
  if (notCount < 0) throw new LineError('A condition is missing. An event without conditions is `always:`.');
  if (notCount > maxNesting) throw new LineError('`not` is repeated too often.');
  const text = join(words.slice(notCount));
  let condition = parsePositiveCondition(text);
  // Applies the `not`s from the inside out. For `not not A()`, the first inverts `A`, and the
  // second wraps the inverted `A` in a `Not`, because an instruction has a single `inverted` flag.
  // `not (A() and B())` becomes one `Not` that holds both, in place of an inverted `And`. The
  // copies leave the parsed condition unchanged.
  for (let count = 0; count < notCount; count++) {
    const { type, inverted, subInstructions = [] } = condition;
    if (inverted) condition = { type: logicConditionTypes.not, args: [], subInstructions: [condition] };
    else if (type === logicConditionTypes.and && subInstructions.length > 1 && text.startsWith('('))
      condition = { ...condition, type: logicConditionTypes.not };
    else condition = { ...condition, inverted: true };
  }
  return condition;
}

const joiningConditions = new Map([
  ['Or', logicConditionTypes.or],
  ['And', logicConditionTypes.and],
  ['Not', logicConditionTypes.not],
]);

function parsePositiveCondition(text: string): InstructionNode {
  if (text === 'once') return { type: logicConditionTypes.once, args: [] };
  const call = splitCall(text);
  if (!call)
    throw new LineError(
      `${excerpt(text)} is not a condition. A condition is \`once\` or a call such as \`NumberVariable(Score, >=, 10)\`; compare expressions with \`BuiltinCommonInstructions::CompareNumbers(a, <, b)\`, and join conditions with \`and\`.`,
    );
  const { name, content } = call;
  // Parentheses without a name become an `And`, even around a single condition.
  if (!name)
    return { type: logicConditionTypes.and, args: [], subInstructions: parseConditions(splitWords(content)) };
  const type = joiningConditions.get(name);
  if (!type) return { type: name, args: splitArguments(content) };
  // Each argument of `Or`, `And` or `Not` is a list of conditions in its own right. `Or(A() and
  // B(), C())` gives an `Or` of two: an `And` of `A` and `B`, and `C` itself, which needs no
  // wrapper.
  const subInstructions = splitArguments(content).map((argument): InstructionNode => {
    const all = parseConditions(splitWords(argument));
    return all.length === 1 ? all[0]! : { type: logicConditionTypes.and, args: [], subInstructions: all };
  });
  return { type, args: [], subInstructions };
}

function parseConditions(words: readonly string[]): InstructionNode[] {
  if (words.some((word) => /^(or|\|\|)\s*$/i.test(word)))
    throw new LineError('There is no `or` operator: write `Or(FirstCondition(), SecondCondition())`.');
  // Starts with one empty group, and each `and` opens another. A group that stays empty, as in
  // `A() and and B()` or with no words at all, makes `parseCondition` report a missing condition.
  const groups: string[][] = [[]];
  for (const word of words)
    if (/^(and|&&)\s*$/i.test(word)) groups.push([]);
    else groups.at(-1)!.push(word);
  return groups.map(parseCondition);
}

function parseQuoted(keyword: string, text: string): string {
  const content = text.slice(1, -1);
  // Once the escaped pairs are gone, any quote left inside would end the text early, so `"a" "b"`
  // is refused while `"a \"b\""` is accepted.
  if (!/^".*"$/s.test(text) || content.replace(/\\./gs, '').includes('"'))
    throw new LineError(`\`${keyword}\` takes one text in double quotes: \`${keyword} "..."\`.`);
  // Reads all escapes in one pass, so an escaped backslash followed by `n` gives a backslash and
  // an `n`, not a line break.
  return content.replace(/\\([\\"n])/g, (_, character: string) => (character === 'n' ? '\n' : character));
}

/** An escaped backslash stays as it is: it belongs to the expression. */
export const restoreLineBreaks = (text: string): string =>
  text.replace(/\\[\\n]/g, (sequence) => (sequence === '\\n' ? '\n' : sequence));

/** Removes a trailing "keyword name" from the words, and returns the name. */
const takeName = (words: string[], keyword: string): string =>
  isWord(words.at(-2), keyword) ? words.splice(-2)[1]!.trim() : '';

/** Removes the words from a keyword on, and returns those after it. */
function takeClause(words: string[], keyword: string): string[] | undefined {
  // A keyword in last place has nothing after it and is left alone, so an object called `limit`
  // still works in `for each limit:`. The words are cut in place, and the caller goes on with what
  // stands before the clause.
  const at = words.findIndex((word, index) => isWord(word, keyword) && index < words.length - 1);
  return at < 0 ? undefined : words.splice(at).slice(1);
}

function parseForEach(words: string[]): Header {
  if (!isWord(words.shift(), 'each'))
    throw new LineError('Write `for each Object:` or `for each child in Variable value Item key Name:`.');
  // Both words are needed, so an object that is called `child` can still be looped over.
  if (isWord(words[0], 'child') && isWord(words[1], 'in')) {
    const rest = words.slice(2);
    // Names are taken from the end, so `key` must go before `value`. From `Items value Item key
    // Name`, first `Name` and then `Item` are removed, which leaves `Items`.
    const keyIteratorVariable = takeName(rest, 'key');
    const valueIteratorVariable = takeName(rest, 'value');
    return {
      type: eventTypes.forEachChildVariable,
      fields: { iterableVariable: restoreLineBreaks(join(rest)), valueIteratorVariable, keyIteratorVariable },
    };
  }
  // A clause takes everything after its keyword, so the last one must be cut first. `Enemy order
  // by Enemy.X() desc limit 3` gives the limit `3`, then the ordering `Enemy.X() desc`, and leaves
  // `Enemy`.
  const limit = restoreLineBreaks(join(takeClause(words, 'limit') ?? []));
  // The default lets a header without `order` pass the test for `by`. More than one word left over
  // means that something stands after the object's name that isn't a known clause.
  const [by = 'by', ...ordering] = takeClause(words, 'order') ?? [];
  if (!isWord(by, 'by') || words.length > 1)
    throw new LineError(
      'Write `for each Object [order by Expression asc|desc] [limit Count] [index Name]:`.',
    );
  // Removes the direction from the end of the ordering, so that it doesn't become part of the
  // expression. Without one, the order is ascending.
  const order = /^(asc|desc) *$/.test(ordering.at(-1) ?? '') ? ordering.pop()!.trim() : 'asc';
  const orderBy = restoreLineBreaks(join(ordering));
  return { type: eventTypes.forEach, fields: { object: join(words), orderBy, order, limit } };
}

function parseRepeat(words: string[]): Header {
  if (!isWord(words.pop(), 'times')) throw new LineError('Write `repeat Count times [index Name]:`.');
  return { type: eventTypes.repeat, fields: { repeatExpression: restoreLineBreaks(join(words)) } };
}

/**
 * `parseConditions` would throw for no words. An empty list is returned instead, and the missing
 * condition can be reported later by `findEventProblems`.
 */
const parseWhile = (words: string[]): Header => ({
  type: eventTypes.while,
  fields: {},
  whileConditions: words.length > 0 ? parseConditions(words) : [],
});

/**
 * Adds to a loop's parser what the loops share. The `if` clause comes off first and the index name
 * next, as both stand at the end. `repeat 3 times index i if Ready()` yields the condition
 * `Ready()`, then the index `i`, and `parseRepeat` gets `3 times`.
 */
const loop = (parseHead: (words: string[]) => Header) => (words: string[]) => {
  const conditionWords = takeClause(words, 'if');
  // In `repeat index times`, "index" is a variable.
  const loopIndexVariable = /^(times|asc|desc) *$/.test(words.at(-1) ?? '') ? '' : takeName(words, 'index');
  const header = parseHead(words);
  return {
    ...header,
    fields: { ...header.fields, loopIndexVariable },
    conditions: conditionWords && parseConditions(conditionWords),
  };
};

/** By keyword. Each gets the words between the keyword and the colon. */
const blockParsers: Record<string, (words: string[]) => Header> = {
  always(words) {
    if (words.length > 0) throw new LineError('`always:` takes no conditions. Write `if Condition():`.');
    return { type: eventTypes.standard, fields: {} };
  },
  if: (words) => ({ type: eventTypes.standard, fields: {}, conditions: parseConditions(words) }),
  // A plain `else:` has an empty list of conditions. `else if:` with nothing after it goes through
  // `parseConditions`, which reports the missing condition.
  else([first, ...words]) {
    if (first && !isWord(first, 'if')) throw new LineError('Write `else:` or `else if Condition():`.');
    return { type: eventTypes.else, fields: {}, conditions: first ? parseConditions(words) : [] };
  },
  while: loop(parseWhile),
  repeat: loop(parseRepeat),
  for: loop(parseForEach),
  group: (words) => ({ type: eventTypes.group, fields: { name: parseQuoted('group', join(words)) } }),
};

/** Null for a line that isn't the header of an event. */
export function parseHeader(text: string): Header | null {
  // A keyword is in lower case and isn't followed by a word character or `::`, so calls such as
  // `group::Run()` or `ifReady()` don't start an event.
  const keyword = /^[a-z]+(?![\w]|::)/.exec(text)?.[0] ?? '';
  const rest = text.slice(keyword.length).trim();
  if (keyword === 'comment')
    return { type: eventTypes.comment, fields: { comment: parseQuoted(keyword, rest) } };
  if (keyword === 'link') return { type: eventTypes.link, fields: { target: parseQuoted(keyword, rest) } };
  // `readStatement` handles well-formed openings of code before it gets here, so this line has a
  // mistake in its opening.
  if (keyword === 'js')
    throw new LineError(
      'Write `js """` or `js(Object) """`, then the code, then `"""` on a line of its own.',
    );
  // Asks for own properties, as a word like `constructor` would otherwise find an inherited one.
  if (Object.hasOwn(blockParsers, keyword)) {
    if (!rest.endsWith(':'))
      throw new LineError(
        `The line of \`${keyword}\` must end with a colon. Its actions go on the next lines, indented.`,
      );
    return blockParsers[keyword]!(splitWords(rest.slice(0, -1)));
  }
  // Without a colon the line may be an action or a local variable, which the caller tries next.
  if (!text.endsWith(':')) return null;
  throw new LineError(
    keyword === 'elif'
      ? 'Write `else if`, not `elif`.'
      : `${excerpt(text)} starts no event. An event starts with \`if\`, \`always\`, \`else\`, \`repeat\`, \`while\`, \`for each\` or \`group\`.`,
  );
}

export function parseAction(text: string): InstructionNode {
  // Remembers `await` by comparing the texts at the end: if removing the prefix changed anything,
  // the action is awaited. One semicolon after the call is tolerated.
  const callText = text.replace(/^await\s+/, '');
  const call = splitCall(callText.replace(/\s*;$/, ''));
  if (!call && /(^|\))\s*\/\//.test(text)) throw new LineError('A comment starts with `#`, not with `//`.');
  if (!call)
    throw new LineError(
      `${excerpt(text)} is not an action. Write one call on each line, such as \`SetNumberVariable(Score, +, 1)\`.`,
    );
  return { type: call.name, args: splitArguments(call.content), awaited: callText !== text };
}

/** The keys of `value` start with one extra character. */
function serializeVariable(value: unknown): SerializedVariable {
  if (Array.isArray(value)) return { type: 'array', children: value.map(serializeVariable) };
  if (typeof value === 'object' && value !== null) {
    // `Object.entries` keeps the order of the script, thanks to the prefix that `slice` removes
    // here.
    const children = Object.entries(value).map(([key, child]) => ({
      name: key.slice(1),
      ...serializeVariable(child),
    }));
    return { type: 'structure', children };
  }
  // A number that is too large, such as `1e999`, is read by `JSON.parse` as infinity. It falls
  // through to the error below, as `null` does.
  if (typeof value === 'string' || typeof value === 'boolean' || Number.isFinite(value))
    return { type: typeof value, value: value as string | number | boolean };
  throw new LineError(`A variable can't hold ${String(value)}.`);
}

function parseVariableValue(json: string): SerializedVariable {
  try {
    // Tries the text as it was written, so that the error shows it without prefixes. The result is
    // dropped.
    JSON.parse(json);
  } catch {
    throw new LineError(
      `The initial value ${excerpt(json)} is not JSON. To start from an expression, set the variable with an action.`,
    );
  }
  // Keys get a prefix, or JSON.parse would move numeric ones to the front.
  const prefixed = json.replace(/"([^"\\]*(?:\\.[^"\\]*)*"(\s*:)?)/g, (match, rest, colon) =>
    colon ? `"_${rest}` : match,
  );
  // `{"b": 1, "2": 3}` is read as `{"_b": 1, "_2": 3}`, which keeps `b` first. `serializeVariable`
  // must be given the prefixed form, since it cuts one character off each key.
  return serializeVariable(JSON.parse(prefixed));
}

export function parseLocalVariable(text: string): SerializedVariable {
  // The first `=` ends the name, so the value may contain others.
  const [, type, name, json] = /^local\s+(\w+)\s([^=]+)=(.+)$/s.exec(text) ?? [];
  if (
    !type ||
    !name?.trim() ||
    !json ||
    !['number', 'string', 'boolean', 'structure', 'array'].includes(type)
  )
    throw new LineError(
      'Write `local number Name = 0`. The types are number, string, boolean, structure and array.',
    );
  const value = json.trim();
  // `True` and `False` are accepted as the whole value, and put in lower case for JSON. Inside an
  // array or structure they must be written the JSON way.
  const variable = parseVariableValue(/^(True|False)$/.test(value) ? value.toLowerCase() : value);
  // The declared type has to agree with what the JSON holds: `local string Name = 5` is refused,
  // because 5 is a number.
  if (variable.type !== type)
    throw new LineError(`The type is ${type}, but the initial value is of type ${variable.type}.`);
  return { name: name.trim(), ...variable };
}
