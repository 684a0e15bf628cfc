import { isCancelKey, isFocusNextKey, isSubmitKey, isValidateKey } from '@ui/keyboard/keys';
import type { KeyboardEvent } from 'react';
import type { AdditionalAction, ExpressionAutocompletion } from '../ExpressionAutocompletion';

export interface AutocompletionsState {
  autocompletions: ExpressionAutocompletion[];
  additionalActions: AdditionalAction[];
  /** Counts the completions first, then the actions. */
  selectedCompletionIndex: number;
  /** Until the user scrolls or moves in the list, only its first rows are rendered, which keeps typing fast. */
  renderEverything: boolean;
}

export const noAutocompletions: AutocompletionsState = {
  autocompletions: [],
  additionalActions: [],
  selectedCompletionIndex: 0,
  renderEverything: false,
};

const initialRowsCount = 7;

export const getRemainingCompletionsCount = (state: AutocompletionsState): number =>
  state.renderEverything ? 0 : Math.max(0, state.autocompletions.length - initialRowsCount);

interface KeyEffects {
  setState: (state: AutocompletionsState) => void;
  /** Returns false when the text already reads so. */
  insert: (completion: ExpressionAutocompletion) => boolean;
}

/** Returns whether the list used the key. */
export function handleAutocompletionsKeyDown(
  state: AutocompletionsState,
  event: KeyboardEvent<{ value: string }>,
  { setState, insert }: KeyEffects,
): boolean {
  const { autocompletions, additionalActions, selectedCompletionIndex: index } = state;
  const count = autocompletions.length + additionalActions.length;
  if (count === 0 || isSubmitKey(event)) return false;

  if (event.key === 'ArrowDown' || event.key === 'ArrowUp') {
    const selectedCompletionIndex = (index + count + (event.key === 'ArrowDown' ? 1 : -1)) % count;
    setState({ ...state, selectedCompletionIndex, renderEverything: true });
  } else if (isCancelKey(event)) setState(noAutocompletions);
  else if (isValidateKey(event) || isFocusNextKey(event)) {
    const completion = autocompletions[index];
    // Until the user moves in the list, Tab only completes what was begun: it must be able to leave the field.
    const isBegun = completion && event.currentTarget.value !== '';
    if (isFocusNextKey(event) && !state.renderEverything && !isBegun) return false;
    if (completion) return insert(completion);
    additionalActions[index - autocompletions.length]?.onClick();
  } else return false;
  return true;
}
