/*
 * Parses an expression, collects the calls that the caller means, then rebuilds the text from the
 * syntax tree with their arguments mapped. Collecting comes first, because the walk resolves names
 * by scope while the writing only looks at syntax.
 */
import type { NameUse, ValuePlace } from '../expressions/names';
import { replaceSpans } from '../expressions/namesInText';
import { walkExpression } from '../expressions/walkExpression';
import { parseExpression } from '../parser/parse';
import { type Syntax, valuesIn } from '../parser/syntax';
import type { ProjectScopedContainers } from '../scopes/ProjectScopedContainers';

/** Maps the arguments of certain calls through a function, which also gets the name of the object that is called, if any. */
export function rewriteCalls(
  text: string,
  place: ValuePlace,
  scope: { readonly containers: ProjectScopedContainers },
  isMeant: (use: NameUse) => boolean,
  rewrite: (values: string[], objectName: string) => string[],
): string {
  const expression = parseExpression(text);
  // Holds nodes by identity, so the walk and the writing must share one parse.
  const calls = new Set<Syntax>();
  walkExpression(expression, place, scope.containers, {
    name: (use) => {
      if (use.kind === 'expression' && use.call.arguments && isMeant(use)) calls.add(use.call);
    },
  });
  // Innermost first: the arguments of a call may have changed too.
  const write = (syntax: Syntax): string => {
    const { start, end } = syntax;
    const values = valuesIn(syntax);
    const written = values.map(write);
    if (syntax.kind === 'call' && calls.has(syntax)) {
      const opening = text.indexOf('(', syntax.name.end) + 1;
      // Without arguments, both ends fall just after the parenthesis: `f()` with `1` returned
      // becomes `f(1)`.
      const [from, to] = [values[0]?.start ?? opening, values.at(-1)?.end ?? opening];
      const rewritten = rewrite(written, syntax.object?.name ?? '').join(', ');
      return text.slice(start, from) + rewritten + text.slice(to, end);
    }
    // Offsets become relative to this node's slice: in a node starting at 4, a value at 7 moves to
    // 3.
    const replacements = values.map((value, index) => ({
      start: value.start - start,
      end: value.end - start,
      written: written[index] ?? '',
    }));
    return replaceSpans(text.slice(start, end), replacements);
  };
  const { root } = expression;
  // Without a meant call, the text comes back untouched.
  return calls.size === 0 ? text : replaceSpans(text, [{ ...root, written: write(root) }]);
}
