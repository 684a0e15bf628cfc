import { makeTextFinder } from '@core/tables/textSearch';
import type { MessageDescriptor } from '@foundation/i18n';
import type { ReactNode } from 'react';

/** An entry of the list under an `AutocompleteField`. */
export interface Suggestion {
  /** What it puts into the field. */
  value?: string;
  /** Shown in place of the value. */
  translatableValue?: MessageDescriptor;
  /** What the typed text is looked for in; a suggestion without it is always offered. */
  text?: string;
  id?: string;
  type?: 'separator';
  disabled?: boolean;
  /** Runs in place of choosing a value. */
  onClick?: () => void;
  renderIcon?: () => ReactNode;
}

export const isSeparator = ({ type }: Suggestion) => type === 'separator';

/** The suggestions that match the typed text, without redundant separators. */
export function filterSuggestions(
  suggestions: Suggestion[],
  typedText: string,
  filterOptionById?: (id: string) => boolean,
): Suggestion[] {
  const isFoundIn = makeTextFinder(typedText);
  const kept = suggestions.filter((suggestion) => {
    if (isSeparator(suggestion)) return true;
    if (suggestion.text) return isFoundIn(suggestion.text);
    return !filterOptionById || !suggestion.id || filterOptionById(suggestion.id);
  });
  const first = kept.findIndex((suggestion) => !isSeparator(suggestion));
  const last = kept.findLastIndex((suggestion) => !isSeparator(suggestion));
  const offersValue = kept.some(
    (suggestion) => !isSeparator(suggestion) && (suggestion.value || suggestion.translatableValue),
  );
  return offersValue ? kept.slice(first, last + 1) : [];
}

/**
 * What a text stands for among names of which only one can be meant: the name itself, whatever its case, or else the only
 * one that starts with the text or contains it.
 */
export function findMeantName(names: Iterable<string>, typedText: string): string | undefined {
  const text = typedText.toLowerCase();
  if (!text) return undefined;
  const matching = [...names].filter((name) => name.toLowerCase().includes(text));
  const getOnly = (found: string[]) => (found.length === 1 ? found[0] : undefined);
  return (
    matching.find((name) => name === typedText) ??
    getOnly(matching.filter((name) => name.toLowerCase() === text)) ??
    getOnly(matching.filter((name) => name.toLowerCase().startsWith(text))) ??
    getOnly(matching)
  );
}

/** The suggestion that a typed text stands for. */
export function findMeantSuggestion(suggestions: Suggestion[], typedText: string): Suggestion | undefined {
  const offered = suggestions.filter(({ value, onClick, disabled }) => value && !onClick && !disabled);
  const name = findMeantName(new Set(offered.map(({ value = '' }) => value)), typedText);
  return offered.find(({ value }) => value === name);
}
