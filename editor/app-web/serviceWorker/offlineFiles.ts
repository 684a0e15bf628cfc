/**
 * What the browser keeps of the editor and of what it shows, for when there is no network. As long as there is one, every
 * file comes from there: the browser's ordinary cache already spares what hasn't changed.
 */
import { serviceDomains } from '@foundation/services/serviceDomains';
import { previewsFolder } from './previewFiles';

/** What makes up one version of the editor: the build lists it. */
export interface EditorFiles {
  versionWithHash: string;
  /** Addresses from the editor's folder. */
  page: string;
  others: readonly string[];
}

const OUTDATED_CACHE_NAMES = ['varnoth-resources-cache', 'images'];
const editorCachePrefix = 'editor-';

interface KeptResponses {
  cacheName: string;
  maxEntries: number;
  matches(url: URL): boolean;
}

/** What isn't the editor's own is kept when it has been shown. */
const keptResponses: KeptResponses[] = [
  {
    cacheName: 'varnoth-resources-cache-v2',
    maxEntries: 500,
    matches: ({ protocol, hostname }) =>
      protocol === 'https:' &&
      (hostname === serviceDomains.resources || hostname.endsWith(`.${serviceDomains.resources}`)),
  },
  {
    cacheName: 'images-v2',
    maxEntries: 150,
    matches: ({ pathname }) => /\.(png|gif|jpg|jpeg)$/.test(pathname),
  },
];

/** The editor has one page. Files, and what other programs of the site show, are none of its. */
const mayBeEditorPage = ({ pathname }: URL): boolean =>
  !pathname.startsWith('/_') &&
  !pathname.startsWith(`${previewsFolder}/`) &&
  !pathname.split('/').at(-1)!.includes('.');

/** The folder is the address of the editor's. */
export function makeOfflineFiles({ versionWithHash, page, others }: EditorFiles, folder: string) {
  const locate = (file: string): string => new URL(file, folder).href;
  const cacheName = editorCachePrefix + versionWithHash;
  const pageUrl = locate(page);
  const urls = [pageUrl, ...others.map(locate)];

  return {
    async fetchAll(): Promise<void> {
      const cache = await caches.open(cacheName);
      await cache.addAll(urls.map((url) => new Request(url, { cache: 'no-cache' })));
    },

    async removeOutdated(): Promise<void> {
      const isOutdated = (name: string): boolean =>
        OUTDATED_CACHE_NAMES.includes(name) || (name.startsWith(editorCachePrefix) && name !== cacheName);
      await Promise.all((await caches.keys()).filter(isOutdated).map((name) => caches.delete(name)));
    },

    /** Null when the browser does well without help. `finish` keeps the worker awake for what is left to do. */
    answer(request: Request, finish: (work: Promise<unknown>) => void): Promise<Response> | null {
      if (request.method !== 'GET') return null;
      const url = new URL(request.url);
      if (urls.includes(request.url)) return fetchOrFind(request, cacheName);
      if (request.mode === 'navigate')
        return mayBeEditorPage(url) ? fetchOrFind(request, cacheName, pageUrl) : null;
      const kept = keptResponses.find(({ matches }) => matches(url));
      return kept ? fetchAndKeep(request, kept, finish) : null;
    },
  };
}

async function fetchOrFind(
  request: Request,
  cacheName: string,
  keptAs: Request | string = request,
): Promise<Response> {
  try {
    return await fetch(request);
  } catch (error) {
    const cache = await caches.open(cacheName);
    const response = await cache.match(keptAs);
    if (response) return response;
    throw error;
  }
}

async function fetchAndKeep(
  request: Request,
  { cacheName, maxEntries }: KeptResponses,
  finish: (work: Promise<unknown>) => void,
): Promise<Response> {
  const response = await fetchOrFind(request, cacheName);
  // Others are failures, parts of files, or answers that can't be looked into.
  if (response.status === 200) finish(keep(request, response.clone(), cacheName, maxEntries));
  return response;
}

async function keep(request: Request, response: Response, cacheName: string, maxEntries: number) {
  const cache = await caches.open(cacheName);
  await cache.put(request, response);
  // The oldest come first.
  const requests = await cache.keys();
  const tooMany = requests.slice(0, Math.max(0, requests.length - maxEntries));
  await Promise.all(tooMany.map((old) => cache.delete(old)));
}
