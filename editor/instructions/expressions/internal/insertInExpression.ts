import type { EnumeratedExpression } from '../../catalogue/CatalogueEntry';
import { getOwnerParametersCount } from '../../catalogue/enumerateExpressions';
import { getParameters } from '../../parameters/parameterLookups';
import type { ExpressionAutocompletion } from '../ExpressionAutocompletion';
import { type ExpressionPlace, getExpectedType } from './analyzeExpression';

export interface TextSelection {
  text: string;
  start: number;
  end: number;
}

/** Returns the new text, with the caret where typing goes on. */
export function insertAutocompletionInExpression(
  text: string,
  item: ExpressionAutocompletion,
): TextSelection {
  const { start, end } = item.range ?? { start: 0, end: text.length };
  let [before, after] = [text.slice(0, start), text.slice(end)];
  const suffix = item.suffix && item.suffix[0] !== after[0] ? item.suffix : '';
  const word = item.completion + suffix;

  const isExpression = item.kind === 'Expression';
  // A call whose parentheses were already there ends somewhere further: it can't be wrapped.
  if (isExpression && item.shouldConvertToString && suffix) {
    // `Object.Behavior::` is wrapped along with the name.
    before = before.replace(/[\p{L}\p{M}\d_.:]*$/u, 'ToString($&');
    after = `)${after}`;
  }
  const entersBrackets =
    (isExpression && suffix && item.expression.parameters.length > 0) || word.endsWith('[]');
  const caret = before.length + word.length - (entersBrackets ? 1 : 0);
  return { text: before + word + after, start: caret, end: caret };
}

/** Fields of these types mean something when empty, but an argument has to spell it out. */
const emptyArguments = new Map([
  ['layer', '""'],
  ['yesorno', 'no'],
  ['trueorfalse', 'False'],
  ['forceMultiplier', '0'],
]);

/** `values` has one text per declared parameter. Trailing optional ones that are empty are left out. */
export function formatExpressionCall(expression: EnumeratedExpression, values: readonly string[]): string {
  const ownerCount = getOwnerParametersCount(expression.scope);
  const parameters = getParameters(expression.metadata)
    .map((parameter, index) => ({ parameter, value: values[index] ?? '' }))
    .filter(({ parameter }, index) => index >= ownerCount && !parameter.isCodeOnly());
  const last = parameters.findLastIndex(({ parameter, value }) => value !== '' || !parameter.isOptional());
  const argumentsText = parameters
    .slice(0, last + 1)
    .map(
      ({ parameter, value }) =>
        value || parameter.getDefaultValue() || emptyArguments.get(parameter.getType()),
    )
    .join(', ');
  const owner = ['', `${values[0]}.`, `${values[0]}.${values[1]}::`][ownerCount];
  return `${owner}${expression.type}(${argumentsText})`;
}

/** Replaces the selection by a call, and returns the new text with the call selected. */
export function insertExpression(
  { text, start, end }: TextSelection,
  expression: EnumeratedExpression,
  values: readonly string[],
  place: ExpressionPlace,
): TextSelection {
  const [before, after] = [text.slice(0, start), text.slice(end)];
  const call = formatExpressionCall(expression, values);
  const needsConversion =
    expression.metadata.getReturnType() === 'number' && getExpectedType(before, after, place) === 'string';
  const inserted = needsConversion ? `ToString(${call})` : call;
  return { text: before + inserted + after, start, end: start + inserted.length };
}
