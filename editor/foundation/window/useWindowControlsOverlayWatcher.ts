import { useEffect } from 'react';

/** The part of the title bar that is left to the window's own buttons, in windows that draw their title bar. */
export interface WindowControlsOverlay extends EventTarget {
  readonly visible: boolean;
  /** Where the page may draw its title bar. */
  getTitlebarAreaRect(): DOMRect;
}

declare global {
  interface Navigator {
    readonly windowControlsOverlay?: WindowControlsOverlay;
  }
}

/** One listener for each window, which stays as long as the window. */
const watchers = new WeakMap<WindowControlsOverlay, Set<() => void>>();

function watch(overlay: WindowControlsOverlay): Set<() => void> {
  const callbacks = new Set<() => void>();
  let timer: ReturnType<typeof setTimeout> | undefined;
  overlay.addEventListener('geometrychange', () => {
    clearTimeout(timer);
    timer = setTimeout(() => {
      for (const callback of [...callbacks]) callback();
    }, 20);
  });
  watchers.set(overlay, callbacks);
  return callbacks;
}

/** Calls back whenever the room for the window's own buttons changes. */
export function useWindowControlsOverlayWatcher({
  onChanged,
  targetWindow = window,
}: {
  onChanged: () => void;
  targetWindow?: Window;
}): void {
  useEffect(() => {
    const overlay = targetWindow.navigator.windowControlsOverlay;
    if (!overlay) return;
    const callbacks = watchers.get(overlay) ?? watch(overlay);
    callbacks.add(onChanged);
    return () => {
      callbacks.delete(onChanged);
    };
  }, [onChanged, targetWindow]);
}
