import { isDesktop } from '../optionalRequire';

/** The web variant works offline, and its previews are served, through a service worker. */
export const isServiceWorkerSupported = (): boolean => 'serviceWorker' in navigator;

export function registerServiceWorker(): void {
  if (isDesktop) return;
  if (!isServiceWorkerSupported()) {
    console.warn('Service Worker not supported on this deployment (probably: not HTTPS and not localhost).');
    return;
  }
  // After everything that the page needs to start.
  if (document.readyState === 'complete') void register();
  else window.addEventListener('load', register);
}

async function register(): Promise<void> {
  const { serviceWorker } = navigator;
  try {
    const registration = await serviceWorker.register(
      `./service-worker.js${import.meta.env.DEV ? `?dev=${Date.now()}` : ''}`,
    );
    registration.addEventListener('updatefound', () => reportInstallation(registration.installing));
    const { active } = await serviceWorker.ready;
    active?.postMessage('page started');
    // An update takes over at once, and has files of its own to cache.
    serviceWorker.addEventListener('controllerchange', () =>
      serviceWorker.controller?.postMessage('worker changed'),
    );
    if (navigator.onLine) await registration.update();
  } catch (error) {
    console.error('Error during service worker registration:', error);
  }
}

function reportInstallation(worker: ServiceWorker | null): void {
  worker?.addEventListener('statechange', () => {
    if (worker.state !== 'installed') return;
    console.info(
      navigator.serviceWorker.controller
        ? 'A new version is available and will be used when all tabs for this page are closed.'
        : 'Content is cached for offline use.',
    );
  });
}
