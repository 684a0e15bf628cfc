/** The service worker of the web variant: serves previews, and lets the editor start offline. */
import { previewsFolder } from '@foundation/files/editorSite';
import { type EditorFiles, makeOfflineFiles } from './offlineFiles';
import { answerPreviewRequest } from './previewFiles';

/** Written by the build. */
declare const editorFiles: EditorFiles;

const worker = globalThis as unknown as ServiceWorkerGlobalScope;
const offlineFiles = makeOfflineFiles(editorFiles, worker.registration.scope);
const previewsUrl = worker.registration.scope + previewsFolder;
/** A page that is served from its sources registers it with this. */
const isDevelopment = new URL(worker.location.href).searchParams.has('dev');

worker.addEventListener('install', (event) => {
  console.info(`[ServiceWorker] Installing the one of version ${editorFiles.versionWithHash}.`);
  event.waitUntil(
    Promise.all([
      worker.skipWaiting(),
      isDevelopment ||
        offlineFiles.fetchStartFiles().catch((error: Error) => {
          // A lost connection ends the update, and the browser tries it again: the earlier version still starts offline.
          if (worker.registration.active && error.name !== 'QuotaExceededError') throw error;
          // Previews need the worker also where there is no room for the editor's files.
          console.warn("[ServiceWorker] The editor won't start without a network:", error);
        }),
    ]),
  );
});

worker.addEventListener('activate', (event) => {
  console.info('[ServiceWorker] Active from now on, in every open tab.');
  event.waitUntil(
    Promise.all([
      worker.clients.claim(),
      offlineFiles.removeOutdated(),
      // Some users always have several tabs open.
      offlineFiles.removeEarlierVersions(2),
    ]),
  );
});

/** The only page is the one that has just started, with the latest version. */
async function welcome(): Promise<void> {
  await worker.clients.claim();
  if ((await worker.clients.matchAll()).length === 1) await offlineFiles.removeEarlierVersions(0);
}

// Sent by each page once it has started. One that was reloaded without its caches has no worker until it is claimed.
worker.addEventListener('message', (event) => {
  event.waitUntil(
    Promise.all([
      event.data === 'page started' && welcome(),
      isDevelopment ||
        offlineFiles
          .fetchMissingFiles()
          .catch((error) => console.warn('[ServiceWorker] Some files will need a network:', error)),
    ]),
  );
});

worker.addEventListener('fetch', (event) => {
  const { origin, pathname } = new URL(event.request.url);
  const url = origin + pathname;
  const response = url.startsWith(`${previewsUrl}/`)
    ? answerPreviewRequest(url.slice(previewsUrl.length))
    : offlineFiles.answer(event.request, (work) => event.waitUntil(work));
  if (response) event.respondWith(response);
});
