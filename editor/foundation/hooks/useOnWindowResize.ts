/*
 * Tells the mounted components that use the hook about a resize once the events have paused for
 * 200 ms. A single window listener restarts the shared timer, and the hook only adds its callback
 * to the set that the timer goes through, and removes it again.
 */
import { useEffect } from 'react';
import { getPageWidth } from '../window/pageWidth';
import { useStableCallback } from './useStableCallback';

/** One listener and one debounce timer, shared by all components. */
const callbacks = new Set<() => void>();
let timer: ReturnType<typeof setTimeout> | undefined;

const inputsWithoutText = ['button', 'checkbox', 'color', 'file', 'radio', 'range', 'reset', 'submit'];
const textField = `textarea, input:not(${inputsWithoutText.map((type) => `[type="${type}"]`).join(', ')})`;

let width = typeof window === 'undefined' ? 0 : getPageWidth();

function onResize() {
  // An on-screen keyboard takes some of the window's height when it opens.
  if (getPageWidth() === width && document.activeElement?.matches(textField)) return;
  width = getPageWidth();
  clearTimeout(timer);
  timer = setTimeout(() => {
    // A copy, since a callback may mount or unmount components, which changes the set during the
    // loop.
    for (const callback of [...callbacks]) callback();
  }, 200);
}

if (typeof window !== 'undefined') window.addEventListener('resize', onResize);

export function useOnWindowResize(callback: () => void): void {
  const call = useStableCallback(callback);
  useEffect(() => {
    callbacks.add(call);
    return () => {
      callbacks.delete(call);
    };
  }, [call]);
}
