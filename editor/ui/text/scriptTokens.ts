/** A light tokenizer for showing JavaScript, one line at a time. It parses nothing. */
export type ScriptTokenType =
  | 'keyword'
  | 'boolean'
  | 'string'
  | 'comment'
  | 'number'
  | 'operator'
  | 'punctuation'
  | 'identifier'
  | 'whitespace'
  | 'plain';

/**
 * A piece of one line, exactly as written and not empty; something that spans lines gives a token
 * in each.
 */
export interface ScriptToken {
  type: ScriptTokenType;
  text: string;
}

/** What goes on in the next line. */
interface LineState {
  isInBlockComment: boolean;
  isInTemplateString: boolean;
}

/**
 * Matched without regard to context: 'get', 'of' or 'from' count as keywords even where a script
 * uses them as names.
 */
const keywords = new Set(
  'break case catch class const continue debugger default delete do else export extends finally for function if import in instanceof let new return super switch this throw try typeof var void while with yield await async static get set of from'.split(
    ' ',
  ),
);
const literals = new Set(['true', 'false', 'null', 'undefined']);

const commentRest = /.*?\*\/|.*/y;
/**
 * An escaped character is taken as a pair, so that '\`' doesn't end the string.
 */
const templateRest = /(?:\\.|[^\\`])*`|.*/y;

/** The first that matches counts. */
const rules: [ScriptTokenType | 'word', RegExp][] = [
  ['comment', /\/\/.*/y],
  ['comment', /\/\*(?:.*?\*\/|.*)/y],
  ['string', /"(?:\\.|[^\\"])*(?:"|\\?$)/y],
  ['string', /'(?:\\.|[^\\'])*(?:'|\\?$)/y],
  ['string', /`(?:(?:\\.|[^\\`])*`|.*)/y],
  ['whitespace', /\s+/y],
  ['number', /0[xX][\da-fA-F]+|\d+(?:\.\d+)?(?:e[+-]?\d+)?/y],
  ['word', /[A-Za-z_$][\w$]*/y],
  ['operator', /[!=]==|>>>|<<=|>>=|[=!<>+\-*/%^&|]=|=>|\+\+|--|&&|\|\||[-+*/%&|^!~<>?:=]/y],
  ['punctuation', /[{}()[\].,;]/y],
  ['plain', /./suy],
];

/**
 * The patterns are shared and sticky: they match exactly at `lastIndex`, which a match moves on.
 * It must therefore be set before each use.
 */
function matchAt(pattern: RegExp, line: string, position: number): string | undefined {
  pattern.lastIndex = position;
  return pattern.exec(line)?.[0];
}

const getWordType = (word: string): ScriptTokenType => {
  if (literals.has(word)) return 'boolean';
  return keywords.has(word) ? 'keyword' : 'identifier';
};

/** The text begins after the opening backtick. */
const isTemplateOpen = (text: string): boolean => !/^(?:\\.|[^\\`])*`$/.test(text);

/**
 * First finishes what the line before left open, then applies the rules to the rest. The flags it
 * returns are the start of the next line.
 */
function tokenizeScriptLine({
  line,
  ...state
}: { line: string } & LineState): { tokens: ScriptToken[] } & LineState {
  const tokens: ScriptToken[] = [];
  let { isInBlockComment, isInTemplateString } = state;
  let position = 0;
  // The only place that moves the position, by the length of the token. Empty text, as from an
  // empty line within a comment, adds no token.
  const add = (type: ScriptTokenType, text: string): void => {
    if (text) tokens.push({ type, text });
    position += text.length;
  };
  if (isInTemplateString) {
    const text = matchAt(templateRest, line, 0) ?? '';
    isInTemplateString = isTemplateOpen(text);
    add('string', text);
  } else if (isInBlockComment) {
    const text = matchAt(commentRest, line, 0) ?? '';
    isInBlockComment = !text.endsWith('*/');
    add('comment', text);
  }
  // Comes to an end because the last rule takes any character, so each round moves on. Its `u`
  // flag keeps an emoji of two code units in one token.
  while (position < line.length)
    for (const [type, pattern] of rules) {
      const text = matchAt(pattern, line, position);
      if (!text) continue;
      if (text.startsWith('/*')) isInBlockComment = !/^\/\*.*\*\/$/.test(text);
      // Without its first backtick, as that would otherwise pass for the closing one when it
      // stands alone.
      if (text.startsWith('`')) isInTemplateString = isTemplateOpen(text.slice(1));
      add(type === 'word' ? getWordType(text) : type, text);
      break;
    }
  return { tokens, isInBlockComment, isInTemplateString };
}

/** Returns the tokens of each line. */
export function tokenizeScriptCode(code: string): ScriptToken[][] {
  // Lines depend on those before them, so they must be tokenized in order and from the first.
  let state: LineState = { isInBlockComment: false, isInTemplateString: false };
  return code.split(/\r?\n/).map((line) => {
    const { tokens, ...next } = tokenizeScriptLine({ line, ...state });
    state = next;
    return tokens;
  });
}
