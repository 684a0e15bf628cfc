/**
 * Lazy loading of code that the first screen doesn't need: it is loaded when the editor is idle, or when first
 * rendered.
 */
import { type ComponentType, use } from 'react';
import { delay } from './async/delay';
import { whenIdle } from './async/whenIdle';
import { t } from './i18n';
import { showWarningBox } from './messageBoxes';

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

/** In the words of the browsers: the connection is lost, or the site has only a newer version. */
const unreachable = /dynamically imported module|importing a module script/i;
let isUserTold = false;

/**
 * Where code is needed now, as that of a component that is shown, it is waited for when it can't be fetched. As an error, it
 * would take the place of all around the component: often of the whole editor, with what isn't saved.
 */
export async function fetchCode<Code>(load: () => Promise<Code>, isNeeded: () => boolean): Promise<Code> {
  for (let wait = retryDelay; ; wait += retryDelay)
    try {
      const code = await load();
      isUserTold = false;
      return code;
    } catch (error) {
      if (!isNeeded() || !unreachable.test(String(error))) throw error;
      if (!isUserTold) {
        isUserTold = true;
        showWarningBox(
          t(
            'This part of the editor could not be loaded. Check your internet connection: it opens as soon as it has arrived. If it never does, save your project and reload the page.',
          ),
        );
      }
      await delay(wait);
    }
}

/**
 * A lazily loaded component: `loadLater(async () => (await import('./About')).About)`. Until it has loaded, it suspends
 * to the nearest `Suspense`.
 */
export function loadLater<Props extends {}>(
  load: () => Promise<ComponentType<Props>>,
  options?: Options,
): ComponentType<Props> {
  let loading: Promise<ComponentType<Props>> | undefined;
  let isShown = false;
  const forget = () => {
    loading = undefined;
  };
  const loadOnce = () => {
    if (loading) return loading;
    const started = fetchCode(load, () => isShown);
    loading = started;
    started.then(
      // Marked as resolved, so that it renders without suspending.
      (value) => Object.assign(started, { status: 'fulfilled', value }),
      // The render that waits for it must fail, not load again without end. Those after that retry.
      (reason: unknown) => {
        Object.assign(started, { status: 'rejected', reason });
        if (isShown) setTimeout(forget, retryDelay);
        else forget();
      },
    );
    return started;
  };
  loads.push({ ...options, load: loadOnce });

  return (props) => {
    isShown = true;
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
