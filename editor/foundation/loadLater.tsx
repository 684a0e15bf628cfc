/** Code that the first screen does without: it is loaded while the editor has nothing else to do, or when it is shown. */
import { type ComponentType, use } from 'react';

const loads: (() => Promise<unknown>)[] = [];

/**
 * A component whose module comes along later: `loadLater(async () => (await import('./About')).About)`. Shown before
 * that, it waits within the next `Suspense`.
 */
export function loadLater<Props extends {}>(load: () => Promise<ComponentType<Props>>): ComponentType<Props> {
  let loading: Promise<ComponentType<Props>> | undefined;
  const loadOnce = () => {
    if (loading) return loading;
    const started = load();
    loading = started;
    started.then(
      // So marked, it is there at once for those who show it.
      (value) => Object.assign(started, { status: 'fulfilled', value }),
      // The next one to show it tries again.
      () => {
        loading = undefined;
      },
    );
    return started;
  };
  loads.push(loadOnce);

  return (props) => {
    const Component = use(loadOnce());
    return <Component {...props} />;
  };
}

/** Loads everything that hasn't come yet. */
export async function loadAllLater(): Promise<void> {
  // A file that can't be had now is asked for again by whoever shows it.
  await Promise.allSettled(loads.map((load) => load()));
}

/** Safari has no idle callbacks. */
const whenIdle = globalThis.requestIdleCallback ?? ((callback: () => void) => setTimeout(callback, 200));

export const loadAllWhenIdle = (): void => void whenIdle(() => void loadAllLater());
