import { parseExpression } from '../parser/parse';
import { quote, type Span, writeChildStep } from '../parser/syntax';
import type { ProjectScopedContainers } from '../scopes/ProjectScopedContainers';
import { familyOf } from '../tables/valueTypes';
import type { NameUse, ValuePlace } from './names';
import { walkExpression } from './walkExpression';

/** Provides the scope. Only called when needed. */
interface Scope {
  readonly containers: ProjectScopedContainers;
}

/** Reports each name in a parameter's text, whatever the parameter's type. */
export function forEachName(
  text: string,
  place: ValuePlace,
  scope: Scope,
  tell: (use: NameUse) => void,
): void {
  if (text === '') return;
  const { type } = place;
  const family = familyOf(type);
  if (family === 'number' || family === 'string' || family === 'variable') {
    walkExpression(parseExpression(text), place, scope.containers, { name: tell });
    return;
  }
  // The whole text is one name, which may have characters that have a meaning in expressions.
  const whole = { name: text, start: 0, end: text.length };
  if (family === 'object') tell({ kind: 'object', ...whole });
  else if (type === 'behavior') tell({ kind: 'behavior', objectName: place.objectName, ...whole });
  else tell({ kind: 'value', place, ...whole });
}

/** Maps each name in a text through a function. */
export function renameInText(
  text: string,
  place: ValuePlace,
  scope: Scope,
  rename: (use: NameUse) => string,
): string {
  const changes: Replacement[] = [];
  forEachName(text, place, scope, (use) => {
    const name = rename(use);
    if (name === use.name) return;
    const { start, end } = use;
    if (use.isQuoted) changes.push({ start, end, written: quote(name) });
    else if (use.kind === 'variable' && use.parents.length > 0)
      changes.push({ start: text.lastIndexOf('.', start), end, written: writeChildStep(name) });
    else changes.push({ start, end, written: name });
  });
  return replaceSpans(text, changes);
}

export interface Replacement extends Span {
  readonly written: string;
}

/** Replaces ranges that don't overlap. Everything else stays as the user typed it. */
export function replaceSpans(text: string, replacements: Replacement[]): string {
  if (replacements.length === 0) return text;
  let position = 0;
  let changed = '';
  for (const { start, end, written } of replacements.sort((one, other) => one.start - other.start)) {
    changed += text.slice(position, start) + written;
    position = end;
  }
  return changed + text.slice(position);
}
