import { clamp, removeDigitGroups, toPlainNumber } from '@foundation/numbers';
import { readPlainNumber, readTypedNumber, stepTypedNumber } from '@foundation/typedNumbers';
import { type RefObject, useEffect } from 'react';
import { flushSync } from 'react-dom';
import { isValidateKey } from '../keyboard/keys';
import { useInsertedText } from './useInsertedText';

const isPhone = typeof matchMedia !== 'undefined' && matchMedia('(pointer: coarse)').matches;

/**
 * What `type="number"` is for the browser. It would drop the operators of a sum, and make 2002 of "200*2". On phones, its
 * keyboard matters more.
 */
export const numberInputProps = { type: isPhone ? 'number' : 'text', role: 'spinbutton' } as const;

/** As if the user had typed it. */
function replaceText(input: HTMLInputElement, text: string): void {
  if (text === input.value) return;
  // React overrides the setter of the element itself, and would see no change.
  Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')?.set?.call(input, text);
  flushSync(() => input.dispatchEvent(new InputEvent('input', { bubbles: true })));
}

const readLimit = (text: string, fallback: number): number => readPlainNumber(text) ?? fallback;

/**
 * Lets a text input take numbers and sums. When the field is left, or with Enter, a sum becomes its result before the
 * field's owner hears of the key; what can't be read gives way to the number from before. The arrow keys and the wheel
 * step the number.
 */
export function useNumberInput(field: RefObject<HTMLElement | null>, isNumber: boolean): void {
  useInsertedText(field, (text) => {
    if (!isNumber) return text;
    const isInFunction = /[a-z]/i.test((field.current as HTMLInputElement).value);
    return isInFunction ? text : toPlainNumber(removeDigitGroups(text));
  });

  useEffect(() => {
    const input = field.current as HTMLInputElement | null;
    if (!input || !isNumber) return;
    let textBefore = input.value;
    const remember = () => {
      textBefore = input.value;
    };
    const commit = () => {
      const { value } = input;
      if (value.trim() && readPlainNumber(value) === null)
        replaceText(input, String(readTypedNumber(value) ?? textBefore));
      remember();
    };
    const step = (event: Event, direction: number) => {
      const number = stepTypedNumber(input.value || '0', direction * readLimit(input.step, 1));
      if (number === null || direction === 0 || input.readOnly) return;
      event.preventDefault();
      replaceText(
        input,
        String(clamp(number, readLimit(input.min, -Infinity), readLimit(input.max, Infinity))),
      );
    };
    const onKeyDown = (event: KeyboardEvent) => {
      if (isValidateKey(event)) commit();
      if (event.key === 'ArrowUp') step(event, 1);
      if (event.key === 'ArrowDown') step(event, -1);
    };
    const onWheel = (event: WheelEvent) => {
      if (input.ownerDocument.activeElement === input) step(event, -Math.sign(event.deltaY));
    };

    const listening = new AbortController();
    const { signal } = listening;
    input.addEventListener('focusin', remember, { signal });
    input.addEventListener('focusout', commit, { signal });
    input.addEventListener('keydown', onKeyDown, { signal });
    input.addEventListener('wheel', onWheel, { signal, passive: false });
    return () => listening.abort();
  }, [field, isNumber]);
}
