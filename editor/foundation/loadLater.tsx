/**
 * Lazy loading of code that the first screen doesn't need: it is loaded when the editor is idle, or when first
 * rendered.
 */
import { type ComponentType, use } from 'react';
import { whenIdle } from './async/whenIdle';

const retryDelay = 1000;
/** While a project opens, for example, the browser is idle again and again. */
const pauseAfterInput = 1000;

declare global {
  /** Tests set it to false: see `withoutPreloading.ts`. */
  var kelvaroPreloads: boolean | undefined;
}

interface Options {
  /** Users need it as soon as they open a project: it is loaded before all others. */
  isNeededSoon?: boolean;
}

const loads: (Options & { load: () => Promise<unknown> })[] = [];

/**
 * A lazily loaded component: `loadLater(async () => (await import('./About')).About)`. Until it has loaded, it suspends
 * to the nearest `Suspense`.
 */
export function loadLater<Props extends {}>(
  load: () => Promise<ComponentType<Props>>,
  options?: Options,
): ComponentType<Props> {
  let loading: Promise<ComponentType<Props>> | undefined;
  const loadOnce = () => {
    if (loading) return loading;
    const started = load();
    loading = started;
    started.then(
      // Marked as resolved, so that it renders without suspending.
      (value) => Object.assign(started, { status: 'fulfilled', value }),
      // The render that waits for it must fail, not load again without end. Those after that retry.
      (reason: unknown) => {
        Object.assign(started, { status: 'rejected', reason });
        setTimeout(() => {
          loading = undefined;
        }, retryDelay);
      },
    );
    return started;
  };
  loads.push({ ...options, load: loadOnce });

  return (props) => {
    const Component = use(loadOnce());
    return <Component {...props} />;
  };
}

/** Preloads everything that isn't loaded yet. */
export async function loadAllLater(): Promise<void> {
  // A chunk that fails to load now is requested again when it is rendered.
  await Promise.allSettled(loads.map(({ load }) => load()));
}

/**
 * Preloads one component at a time, and none while the page still works for the user, so that what they open doesn't wait
 * behind all the others.
 */
export async function loadAllWhenIdle(): Promise<void> {
  let resumeTime = 0;
  const pause = () => {
    resumeTime = performance.now() + pauseAfterInput;
  };
  const inputs = ['click', 'keydown'];
  for (const type of inputs) window.addEventListener(type, pause, true);
  for (const { load } of loads.toSorted((a, b) => Number(!!b.isNeededSoon) - Number(!!a.isNeededSoon))) {
    await new Promise<void>((resolve) => whenIdle(() => resolve()));
    while (performance.now() < resumeTime)
      await new Promise((resolve) => setTimeout(resolve, resumeTime - performance.now()));
    if (globalThis.kelvaroPreloads === false) break;
    await Promise.allSettled([load()]);
  }
  for (const type of inputs) window.removeEventListener(type, pause, true);
}
