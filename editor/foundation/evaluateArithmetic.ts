/** Evaluates what can be typed into a number field, such as `2*(3+4)` or `max(10, pi/2)`. */

interface Operator {
  precedence: number;
  apply(left: number, right: number): number;
}

/**
 * A higher precedence binds tighter. The lowest must stay 1, since readExpression starts from it
 * and recognises a leading sign by it.
 */
const operators = new Map<string, Operator>([
  ['+', { precedence: 1, apply: (left, right) => left + right }],
  ['-', { precedence: 1, apply: (left, right) => left - right }],
  ['*', { precedence: 2, apply: (left, right) => left * right }],
  ['/', { precedence: 2, apply: (left, right) => left / right }],
  ['%', { precedence: 2, apply: (left, right) => left % right }],
  ['^', { precedence: 3, apply: (left, right) => left ** right }],
]);

/** Each takes as many arguments as it declares. */
const functions = new Map<string, (...values: number[]) => number>([
  ['min', (one, other) => Math.min(one, other)],
  ['max', (one, other) => Math.max(one, other)],
  ['sin', Math.sin],
  ['cos', Math.cos],
  ['tan', Math.tan],
  ['exp', Math.exp],
  ['log', Math.log],
  ['pi', () => Math.PI],
  ['todeg', (radians) => (radians * 180) / Math.PI],
  ['torad', (degrees) => (degrees * Math.PI) / 180],
]);

/**
 * Also true for a number that tokenize has joined with its sign, such as "-2", but not for a sign
 * alone.
 */
const isNumber = (token: string) => /^[+-]?[\d.]/.test(token);

function tokenize(text: string): string[] {
  // This must look at the whole text, because the tokens below no longer show the spaces: "12 3"
  // would just become two numbers.
  const spaced = /[\d.]*\d\s+\d/.exec(text);
  if (spaced) throw new Error(`Space in number: '${spaced[0]}'`);
  const tokens: string[] = [];
  for (const [token] of text.toLowerCase().matchAll(/[\d.]+|[a-z]+|\S/g)) {
    // The defaults stand for the start of the text: no previous token, and before it an opening
    // bracket, so a sign that comes first counts as one where a value must start.
    const [previous = '', beforePrevious = '('] = [tokens.at(-1), tokens.at(-2)];
    const doublePoint = /^\d*\.\d*\./.exec(token);
    if (doublePoint) throw new Error(`Double '.' in number: '${doublePoint[0]}'`);
    if (!isNumber(token) && !operators.has(token) && !functions.has(token) && !'(),'.includes(token))
      throw new Error(`Invalid characters: '${token}'`);
    // A sign where a value must start belongs to the number: -2^2 is 4.
    const isSigned =
      isNumber(token) &&
      /^[+-]$/.test(previous) &&
      (operators.has(beforePrevious) || '(,'.includes(beforePrevious));
    // For "3--2" the tokens are 3, - and - when 2 arrives. The last sign is taken back and joined,
    // which leaves 3, - and -2.
    tokens.push(isSigned ? `${tokens.pop()}${token}` : token);
  }
  return tokens;
}

/** Throws for a text that is no expression. The result may be NaN or infinite. */
export function evaluateArithmetic(text: string): number {
  const tokens = tokenize(text);
  let position = 0;
  // Moves past the token only if it is the next one; the comparison with 0 just makes the result
  // true.
  const accept = (token: string) => tokens[position] === token && ++position > 0;

  function readExpression(lowestPrecedence = 1): number {
    // A sign still on its own here stands before a bracket or a function, so 0 becomes the left
    // operand: -(2+3) is 0-5. This holds only where a whole expression starts, not for a right
    // operand.
    const startsWithSign = lowestPrecedence === 1 && /^[+-]$/.test(tokens[position] ?? '');
    let value = startsWithSign ? 0 : readValue();
    for (;;) {
      const symbol = tokens[position] ?? '';
      const operator = operators.get(symbol);
      if (!operator || operator.precedence < lowestPrecedence) return value;
      const next = tokens[++position] ?? '';
      if (operators.has(next)) throw new Error(`Consecutive operators: '${symbol}${next}'`);
      // Asking for one level more on the right groups from the left: 10-3-2 is (10-3)-2. A power
      // keeps its own level and groups from the right: 2^3^2 is 2^9, or 512.
      value = operator.apply(value, readExpression(operator.precedence + (symbol === '^' ? 0 : 1)));
    }
  }

  function readValue(): number {
    if (accept('(')) return closing(readExpression());
    const token = tokens[position] ?? '';
    const run = functions.get(token);
    // A missing value gives NaN without moving on, so "2*" ends as NaN, while an unexpected token
    // stays in place for the check at the end.
    if (!run && !isNumber(token)) return Number.NaN;
    position++;
    if (!run) return Number(token);
    const values: number[] = [];
    // Brackets are optional, so both "pi" and "pi()" work.
    if (accept('(') && !accept(')')) {
      do values.push(readExpression());
      while (accept(','));
      closing(0);
    }
    if (values.length > run.length) throw new Error('Insufficient operators');
    return values.length < run.length ? Number.NaN : run(...values);
  }

  function closing(value: number): number {
    if (!accept(')')) fail();
    return value;
  }

  function fail(): never {
    // The end of the text counts as a bracket mismatch, as in "(2".
    const token = tokens[position] ?? ')';
    if (token === ',') throw new Error("Misplaced ','");
    throw new Error(token === ')' ? 'Parentheses mismatch' : 'Insufficient operators');
  }

  const result = readExpression();
  // Tokens left over mean that the expression ended early: "(2)(3)" stops at the second opening
  // bracket.
  return position < tokens.length ? fail() : result;
}
