/*
 * Compares the placeholders in a function's sentence with its parameters and returns a message for
 * the user, or null when they agree. The expected placeholders and the check for wrong ones both
 * add the same index offset, so they have to number parameters alike.
 */
import { mapFor } from '@editor/project/mapFor';
import type { EventsScope } from '@editor/project/scope/EventsScope';
import { t } from '@foundation/i18n';
import { getFixedParametersCount, getFunction, getParameterIndexOffset } from './parameters';

/** The placeholders that the sentence of the scope's function should show. */
export function getSentencePlaceholders(scope: EventsScope): string[] {
  const eventsFunction = getFunction(scope);
  const parameters = eventsFunction.getParameters();
  // Such a sentence is suffixed by "of _PARAM0_".
  const isFirstImplied =
    getFixedParametersCount(scope) > 0 &&
    eventsFunction.getFunctionType() === vn.EventsFunction.ExpressionAndCondition;
  // Behaviors are filtered out by index, so the others keep their numbers: an object, a behavior
  // and a number with an offset of 0 give _PARAM0_ and _PARAM2_.
  return mapFor(isFirstImplied ? 1 : 0, parameters.getParametersCount(), (index) => index)
    .filter((index) => !parameters.getParameterAt(index).getValueTypeMetadata().isBehavior())
    .map((index) => `_PARAM${index + getParameterIndexOffset(scope)}_`);
}

/** Checks that the sentence of the scope's function shows its parameters, and no others. */
export function getSentenceErrorText(scope: EventsScope): string | null {
  const eventsFunction = getFunction(scope);
  const sentence = eventsFunction.getSentence();
  if (!sentence) return t('Enter the sentence that will be displayed in the events sheet');
  const count = eventsFunction.getParameters().getParametersCount();
  const offset = getParameterIndexOffset(scope);
  const missing = getSentencePlaceholders(scope).filter((placeholder) => !sentence.includes(placeholder));
  // With two parameters and an offset of 1, _PARAM1_ and _PARAM2_ are in range, while _PARAM0_ and
  // _PARAM3_ are wrong. The placeholder of a behavior is accepted, though never required.
  const wrong = [...sentence.matchAll(/_PARAM(\d+)_/g)]
    .filter(([, digits]) => Number(digits) < offset || Number(digits) >= count + offset)
    .map(([placeholder]) => placeholder);
  const errors = [
    missing.length > 0 &&
      `${t('The sentence is probably missing this/these parameter(s):')} ${missing.join(', ')}`,
    wrong.length > 0 && `${t('The sentence displays one or more wrongs parameters:')} ${wrong.join(', ')}`,
  ];
  // Drops the `false` left by a check that found nothing; with no errors the joined text is empty
  // and becomes null.
  return errors.filter(Boolean).join(' - ') || null;
}
