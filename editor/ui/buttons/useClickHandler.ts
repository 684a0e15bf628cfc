import { getControlName } from '@runtime/pages/strayClicks';
import { type MouseEventHandler, useRef } from 'react';

/** Returns a function that makes a call, unless the promise of the last one with the same name is still pending. */
export function useOneAtATime(): (name: string, call: () => unknown) => void {
  const pending = useRef<string | null>(null);
  return (name, call) => {
    if (pending.current === name) return;
    const answer = call();
    if (!(answer instanceof Promise)) return;
    pending.current = name;
    // What it rejects with is reported, as it would be without this.
    void answer.finally(() => {
      if (pending.current === name) pending.current = null;
    });
  };
}

/** A button ignores clicks while the promise of `onClick` is pending. When it is called "Stop" by then, it is another. */
export function useClickHandler(
  onClick: MouseEventHandler<HTMLButtonElement> | undefined,
): MouseEventHandler<HTMLButtonElement> | undefined {
  const callOnce = useOneAtATime();
  return onClick && ((event) => callOnce(getControlName(event.currentTarget), () => onClick(event)));
}
