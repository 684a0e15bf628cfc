/*
 * Turns the text of an expression into a syntax tree and a list of problems, going on after an
 * error instead of stopping. A Reader moves one position through the text by recursive descent:
 * readCalculation collects values and the operators between them, readValue reads one value, and
 * names lead on to paths or calls, whose indexes and arguments are calculations again. Precedence
 * is not resolved here: operators stay in a flat list in the order of the text. The terminators of
 * outer parts are passed down, so that an unclosed inner part stops where an outer one goes on.
 */
import type {
  CallSyntax,
  Name,
  OperatorSyntax,
  ParsedExpression,
  PathStep,
  Span,
  Syntax,
  SyntaxProblem,
  TextSyntax,
} from './syntax';

/**
 * The sticky flag makes a pattern match at lastIndex or not at all, which is why match sets it
 * first. Both "12." and ".5" are numbers; a sign is not part of one.
 */
const number = /\d+(\.\d*)?|\.\d+/y;
const blanks = /\s*/y;

/** The nesting limit: more than anyone writes, and low enough to avoid a stack overflow. */
const maxDepth = 200;

const strayMessage = "This can't stand here.";
const comparison = 'Values are only calculated here. To compare them, use a condition.';
const straightQuotes = 'Texts stand in straight double quotes: "like this".';
/** Characters that users know from other languages or from maths. */
const strayMessages = new Map([
  [',', 'There is no comma here. Decimals are written with a point, such as 1.5.'],
  ['%', 'There is no sign for this. Mod(5, 3) gives what remains after a division.'],
  ['^', 'There is no sign for this. Pow(2, 3) gives 2 * 2 * 2.'],
  ...Array.from('−–—', (sign) => [sign, 'This is another sign than the minus: -'] as const),
  ...Array.from('×·', (sign) => [sign, 'The sign to multiply is *'] as const),
  ['÷', 'The sign to divide is /'],
  [':', 'The sign to divide is / and texts stand in double quotes.'],
  ...Array.from('=<>!&|', (sign) => [sign, comparison] as const),
]);
/** The closing quotes, by the opening quotes of word processors and other languages. */
const foreignQuotes = new Map([
  ["'", "'"],
  ['‘', '’'],
  ['“', '”'],
  ['„', '“'],
  ['«', '»'],
]);
const unclosedMessages = {
  ')': 'A closing parenthesis is missing.',
  ']': 'A closing bracket is missing.',
};

/** Parses any text with error recovery: returns the problems, and as much of a tree as possible. */
export const parseExpression = (text: string): ParsedExpression => new Reader(text).read();

/**
 * Good for one reading: nothing resets the position or the problems.
 */
class Reader {
  private position = 0;
  /**
   * Counts the open calculations and nested signs together. Each increase is undone on the way
   * out, so parts side by side don't add up.
   */
  private depth = 0;
  private readonly problems: SyntaxProblem[] = [];

  constructor(private readonly text: string) {}

  read(): ParsedExpression {
    // Without terminators a ")" at the top level is reported as a stray character and reading goes
    // on.
    const root = this.readCalculation('');
    // Problems are recorded when they are noticed: an unclosed parenthesis comes after those
    // inside it, though it starts earlier. Hence the sorting.
    return { text: this.text, root, problems: this.problems.sort((one, other) => one.start - other.start) };
  }

  /** Parses up to one of the terminators, or the end of the text. */
  private readCalculation(ends: string): Syntax {
    if (this.depth >= maxDepth) return this.giveUp();
    this.depth++;
    // There is one more value than there are operators throughout: "1 + 2 * 3" gives the values 1,
    // 2, 3 and the operators + and *.
    const values = [this.readValue(ends)];
    const operators: OperatorSyntax[] = [];
    let isAfterStray = false;
    for (let next = this.peek(); next && !ends.includes(next); next = this.peek()) {
      const start = this.position;
      if (isOperator(next)) {
        this.position++;
        operators.push({ sign: next, start, end: this.position });
        values.push(this.readValue(ends));
      } else if (this.isValueNext()) {
        // An operator without a sign and without width keeps the lists in step when two values
        // meet, as in "1 2".
        operators.push({ sign: '', start, end: start });
        const value = this.readValue(ends);
        // An unexpected token in place of the operator was already reported.
        if (!isAfterStray) this.complain('An operator is missing before this: +, -, * or /.', value);
        values.push(value);
      } else {
        // In "1 % 2" the % is reported here, and the flag then keeps the 2 from being reported for
        // a missing operator as well.
        this.skipStray();
        isAfterStray = true;
        continue;
      }
      isAfterStray = false;
    }
    this.depth--;
    const [first] = values as [Syntax];
    return operators.length === 0
      ? first
      : { kind: 'calculation', values, operators, start: first.start, end: values.at(-1)?.end ?? first.end };
  }

  private readValue(ends: string): Syntax {
    let next = this.peek();
    // Stray characters before a value are skipped, but an operator is left alone: "* 2" gives an
    // empty value, then the operator.
    while (next && !ends.includes(next) && !isOperator(next) && !this.isValueNext()) {
      this.skipStray();
      next = this.peek();
    }
    const start = this.position;
    if (next === '"') return this.readText();
    if (next && foreignQuotes.has(next)) return this.readForeignText(next);
    if (next === '(') {
      this.position++;
      // The outer terminators count too: in "f((1, 2)" the group ends at the comma with one
      // problem, and 2 still becomes the second argument.
      const value = this.readCalculation(`)${ends}`);
      this.close(')', start);
      return { kind: 'group', value, start, end: this.position };
    }
    if (next === '-' || next === '+') {
      // Signs recurse without passing through readCalculation, so a long row of them needs its own
      // check of the limit.
      if (this.depth >= maxDepth) return this.giveUp();
      this.depth++;
      this.position++;
      const value = this.readValue(ends);
      this.depth--;
      return { kind: 'signed', value, start, end: value.end };
    }
    if (endOfName(this.text, start) > start) return this.readNamed(ends);
    this.match(number);
    // If no number matched, the position hasn't moved, and the missing value becomes an empty node
    // without a problem.
    return { kind: this.position > start ? 'number' : 'empty', start, end: this.position };
  }

  private readText(): TextSyntax {
    const start = this.position++;
    let value = '';
    for (;;) {
      const character = this.text[this.position++];
      if (character === '"') break;
      if (character === undefined) {
        // Reading beyond the last character moved the position one too far.
        this.position = this.text.length;
        this.complain('The text has no end: a double quote (") is missing.', { start, end: this.position });
        break;
      }
      // A backslash before any other character stays in the text as it is.
      const escaped = character === '\\' ? escapes.get(this.text[this.position] ?? '') : undefined;
      if (escaped) this.position++;
      value += escaped ?? character;
    }
    return { kind: 'text', value, start, end: this.position };
  }

  /** The user means a string, and only has to retype the quotes. */
  private readForeignText(openingQuote: string): TextSyntax {
    const start = this.position++;
    // There are no escapes here: the first fitting closing quote ends the text, and without one it
    // takes all that is left.
    const found = this.text.indexOf(foreignQuotes.get(openingQuote) ?? '', this.position);
    const end = found < 0 ? this.text.length : found;
    this.position = found < 0 ? end : end + 1;
    this.complain(straightQuotes, { start, end: this.position });
    return { kind: 'text', value: this.text.slice(start + 1, end), start, end: this.position };
  }

  /** What starts with a name: a variable, a function, or something of an object. */
  private readNamed(ends: string): Syntax {
    // What follows the name decides: "A::B" is one function name, "A(" a call, "A.B(" a call on an
    // object, "A.B::C(" one on its behavior. Anything else is a path.
    const first = this.readName();
    if (this.skip('::')) {
      const last = this.readName();
      const whole = { name: `${first.name}::${last.name}`, start: first.start, end: last.end };
      return this.readCall(ends, whole);
    }
    if (this.peek() === '(') return this.readCall(ends, first);

    const steps: PathStep[] = [];
    for (;;) {
      const next = this.peek();
      const start = this.position;
      if (next === '.') {
        this.position++;
        const child = this.readName();
        // Just the first step can turn into a call. In "a.b.c(1)" the path ends after c, and the
        // parenthesis counts as a value with no operator before it.
        if (steps.length === 0) {
          if (this.skip('::')) return this.readCall(ends, this.readName(), first, child);
          if (this.peek() === '(') return this.readCall(ends, child, first);
        }
        steps.push({ kind: 'child', name: child, start, end: child.end });
      } else if (next === '[') {
        this.position++;
        const value = this.readCalculation(`]${ends}`);
        this.close(']', start);
        steps.push({ kind: 'index', value, start, end: this.position });
      } else {
        // The end comes from the last part, not from the position, which peek has already moved
        // past any blanks.
        const end = steps.at(-1)?.end ?? first.end;
        return { kind: 'path', name: first, steps, start: first.start, end };
      }
    }
  }

  private readCall(ends: string, name: Name, object?: Name, behavior?: Name): CallSyntax {
    const start = (object ?? name).start;
    const opening = this.position;
    let values: Syntax[] | undefined;
    let end = name.end;
    if (this.skip('(')) {
      const first = this.readCalculation(`,)${ends}`);
      // "f()" has no arguments, but "f(,2)" has two, the first of them empty. Without parentheses
      // the list stays undefined, which tells "f" from "f()".
      values = first.kind === 'empty' && this.peek() !== ',' ? [] : [first];
      while (this.skip(',')) values.push(this.readCalculation(`,)${ends}`));
      this.close(')', opening);
      end = this.position;
    } else this.complain('Parentheses are missing after the name.', { start, end });
    return { kind: 'call', object, behavior, name, arguments: values, start, end };
  }

  /** The name that comes next, or an empty one right here. */
  private readName(): Name {
    // Without a name, the position goes back to before the blanks: in "Obj. + 1" the empty name
    // sits right after the point.
    const here = this.position;
    this.peek();
    const start = this.position;
    const end = endOfName(this.text, start);
    this.position = end > start ? end : here;
    return { name: this.text.slice(start, end), start: Math.min(start, this.position), end: this.position };
  }

  // --- Characters

  /** The next non-whitespace character. */
  private peek(): string | undefined {
    // The blanks are consumed for good, so callers that need the start of a token take the
    // position after this call. Codes from 128 up are tried too, because some blanks, such as the
    // no-break space, lie there.
    const before = this.position;
    // Most names are followed by something at once.
    if (this.text.charCodeAt(before) <= 32 || this.text.charCodeAt(before) >= 128) this.match(blanks);
    return this.text[this.position];
  }
  private match(pattern: RegExp): string | undefined {
    pattern.lastIndex = this.position;
    const found = pattern.exec(this.text)?.[0];
    if (found) this.position += found.length;
    return found;
  }
  private skip(signs: string): boolean {
    // Blanks are consumed even if the signs don't follow.
    this.peek();
    if (!this.text.startsWith(signs, this.position)) return false;
    this.position += signs.length;
    return true;
  }
  /**
   * Expects blanks to be skipped already. It must accept nothing that readValue can't consume, or
   * the loop in readCalculation would stop advancing. A point counts just when a digit follows.
   */
  private isValueNext(): boolean {
    const { text, position } = this;
    const next = text.charCodeAt(position);
    return (
      next === doubleQuote ||
      ((next === apostrophe || next >= 128) && foreignQuotes.has(text[position] ?? '')) ||
      next === openingParenthesis ||
      isDigit(next === fullStop ? text.charCodeAt(position + 1) : next) ||
      endOfName(text, position) > position
    );
  }

  // --- Problems

  private complain(message: string, { start, end }: Span): void {
    this.problems.push({ message, start, end });
  }
  private close(sign: ')' | ']', opening: number): void {
    if (!this.skip(sign)) this.complain(unclosedMessages[sign], { start: opening, end: this.position });
  }
  /** Skips an unexpected character. Consecutive ones are one problem. */
  private skipStray(): void {
    const start = this.position++;
    const message = strayMessages.get(this.text[start] ?? '') ?? strayMessage;
    // In "1 >= 2" both signs have the same message and touch, so the first problem is replaced by
    // one that spans both.
    const last = this.problems.at(-1);
    const goesOn = last?.message === message && last.end === start;
    if (goesOn) this.problems.pop();
    this.complain(message, { start: goesOn ? last.start : start, end: this.position });
  }
  private giveUp(): Syntax {
    const start = this.position;
    // At the end of the text, every loop that is still open finds nothing more to read.
    this.position = this.text.length;
    this.complain('There is too much inside each other.', { start, end: this.position });
    return { kind: 'empty', start: this.position, end: this.position };
  }
}

const escapes = new Map([
  ['"', '"'],
  ['\\', '\\'],
  ['n', '\n'],
]);

/** Names are made of letters, digits and underscores, as everywhere in projects. */
const foreignName = /[\p{L}_][\p{L}\p{M}\d_]*/uy;

/** The end of the name that starts at a position; the position itself if there is none. */
function endOfName(text: string, start: number): number {
  let end = start;
  for (;;) {
    const code = text.charCodeAt(end);
    if (code >= 128) {
      // The quick scan handles ASCII; at the first other character the pattern reads the name
      // again from its start. For "a×b" it matches just the a.
      foreignName.lastIndex = start;
      return start + (foreignName.exec(text)?.[0].length ?? 0);
    }
    const isLetter = (code >= 97 && code <= 122) || (code >= 65 && code <= 90) || code === 95;
    // A digit may continue a name but not begin it: "x2" is one name, while "2x" gives the start
    // itself, meaning none.
    if (!isLetter && (end === start || !isDigit(code))) return end;
    end++;
  }
}

const isDigit = (code: number): boolean => code >= 48 && code <= 57;
const [doubleQuote, apostrophe, openingParenthesis, fullStop] = [34, 39, 40, 46];

const isOperator = (character: string): character is '+' | '-' | '*' | '/' =>
  character === '+' || character === '-' || character === '*' || character === '/';
