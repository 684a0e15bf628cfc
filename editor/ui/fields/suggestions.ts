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
  const wanted = typedText.toLowerCase();
  const kept = suggestions.filter((suggestion) => {
    if (isSeparator(suggestion)) return true;
    if (suggestion.text) return suggestion.text.toLowerCase().includes(wanted);
    return !filterOptionById || !suggestion.id || filterOptionById(suggestion.id);
  });
  const first = kept.findIndex((suggestion) => !isSeparator(suggestion));
  const last = kept.findLastIndex((suggestion) => !isSeparator(suggestion));
  const offersValue = kept.some(
    (suggestion) => !isSeparator(suggestion) && (suggestion.value || suggestion.translatableValue),
  );
  return offersValue ? kept.slice(first, last + 1) : [];
}

/** The suggestion of a value, if there is only one. */
export function getOnlyValue(suggestions: Suggestion[]): Suggestion | undefined {
  const [only, ...others] = suggestions.filter(({ value, onClick }) => value && !onClick);
  return others.length === 0 && !only?.disabled ? only : undefined;
}
