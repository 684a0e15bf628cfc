import { type RefObject, useEffect } from 'react';

/** How long browsers take keys for the start of one text. */
const pause = 1000;

/**
 * Lets users type the value of an option, such as "<=". A browser finds options by their labels only, and no keyboard has
 * the "≤" of this one.
 */
export function useTypedValues(field: RefObject<HTMLSelectElement | null>, isOn: boolean): void {
  useEffect(() => {
    const select = field.current;
    if (!select || !isOn) return;
    let typed = '';
    let lastTime = -Infinity;
    const onKeyDown = ({ key, timeStamp }: KeyboardEvent) => {
      if (key.length !== 1) return;
      typed = timeStamp - lastTime < pause ? typed + key : key;
      lastTime = timeStamp;
      // A single character is the browser's: it may go on to a longer label.
      if (typed.length === 1 || typed === select.value) return;
      if (![...select.options].some(({ value }) => value === typed)) return;
      select.value = typed;
      select.dispatchEvent(new Event('change', { bubbles: true }));
    };
    select.addEventListener('keydown', onKeyDown);
    return () => select.removeEventListener('keydown', onKeyDown);
  }, [field, isOn]);
}
