import { useLayoutEffect } from 'react';

type Listener = (state: { openedDialogsCount: number }) => void;

let openedDialogsCount = 0;
const listeners: Listener[] = [];

function changeCount(difference: number) {
  openedDialogsCount += difference;
  for (const listener of [...listeners]) listener({ openedDialogsCount });
}

/** Calls the listener immediately and on every change, so that overlays can make way for dialogs. */
export function subscribeToOpenedDialogsCount(listener: Listener): () => void {
  listeners.push(listener);
  listener({ openedDialogsCount });
  return () => {
    const index = listeners.indexOf(listener);
    if (index >= 0) listeners.splice(index, 1);
  };
}

export function useCountAsOpenedDialog(open: boolean): void {
  useLayoutEffect(() => {
    if (!open) return;
    changeCount(1);
    return () => changeCount(-1);
  }, [open]);
}
