import { useSyncExternalStore } from 'react';

/** The kind of the last pointer that was pressed anywhere in the page. */
export type ScreenType = 'touch' | 'normal';

let screenType: ScreenType = 'normal';
const listeners = new Set<() => void>();

if (typeof window !== 'undefined')
  window.addEventListener(
    'pointerdown',
    ({ pointerType }) => {
      const newType = pointerType === 'touch' ? 'touch' : 'normal';
      if (newType === screenType) return;
      console.info(
        `Screen type changed from "${screenType}" to "${newType}" (pointerType: "${pointerType}").`,
      );
      screenType = newType;
      for (const listener of [...listeners]) listener();
    },
    // Capture phase, to also get events whose propagation is stopped.
    { capture: true },
  );

const subscribe = (listener: () => void) => {
  listeners.add(listener);
  return () => listeners.delete(listener);
};

export const getScreenType = (): ScreenType => screenType;

export const useScreenType = (): ScreenType => useSyncExternalStore(subscribe, getScreenType);

/** Taking the focus on a touch screen would open the on-screen keyboard unasked. */
export const useAutofocusAllowed = (): boolean => useScreenType() !== 'touch';
