/**
 * The offline cache of the editor and its assets. What keeps its address when it changes is asked for first: the HTTP cache
 * already avoids fetching unchanged files.
 */
import { delay } from '@foundation/async/delay';
import { retryIfFailed } from '@foundation/async/retryIfFailed';
import { runInPool } from '@foundation/async/runInPool';
import { offlineCaches } from '@foundation/files/editorSite';
import { serviceDomains } from '@foundation/services/serviceDomains';

/** What makes up one version of the editor: the build lists it. */
export interface EditorFiles {
  versionWithHash: string;
  /** URLs from the editor's folder. */
  page: string;
  others: readonly string[];
  /** Not needed to start, so the first preview doesn't wait for them: the game runtime, icons, templates. */
  later: readonly string[];
  /** Hashes of those that can keep their address when they change: during an update a site may still have the old ones. */
  integrity: Readonly<Record<string, string>>;
}

const OUTDATED_CACHE_NAMES = ['varnoth-resources-cache', 'images'];
const editorCachePrefix = 'editor-';

interface KeptResponses {
  cacheName: string;
  maxEntries: number;
  matches(url: URL): boolean;
}

/** Other files are cached once they have been fetched. */
const keptResponses: KeptResponses[] = [
  {
    cacheName: offlineCaches.resources,
    maxEntries: 500,
    matches: ({ protocol, hostname }) =>
      protocol === 'https:' &&
      (hostname === serviceDomains.resources || hostname.endsWith(`.${serviceDomains.resources}`)),
  },
  {
    cacheName: offlineCaches.images,
    maxEntries: 150,
    matches: ({ pathname }) => /\.(png|gif|jpg|jpeg)$/.test(pathname),
  },
];

/** The editor has one page: navigations to files or to other apps of the site aren't for it. */
const mayBeEditorPage = ({ pathname }: URL): boolean =>
  !pathname.startsWith('/_') && !pathname.split('/').at(-1)!.includes('.');

/** The code of the editor, the core library, and the game runtime: their addresses change with their content. */
const isVersioned = (file: string): boolean => /^(assets|VNRT\/\w+)\/|\?cache-buster=/.test(file);

/** In a row: then the site can't be reached. */
const mostFailures = 10;
/** In milliseconds: then the editor starts with what is kept. */
const longestAnswer = 5000;

/** `folder` is the URL of the editor's folder. */
export function makeOfflineFiles(files: EditorFiles, folder: string) {
  const { versionWithHash, page, others, later } = files;
  const locate = (file: string): string => new URL(file, folder).href;
  const cacheName = editorCachePrefix + versionWithHash;
  const pageUrl = locate(page);
  const otherUrls = others.map(locate);
  const urls = new Set([...otherUrls, pageUrl, ...later.map(locate)]);
  const integrity = new Map(Object.entries(files.integrity).map(([file, hash]) => [locate(file), hash]));
  const toRequest = (url: string) =>
    new Request(url, { cache: 'no-cache', integrity: integrity.get(url) ?? '' });

  /** Fails for an old page, or one to sign in. Their hashes couldn't tell: some hosts add scripts to pages. */
  async function addPage(cache: Cache, url: string): Promise<void> {
    const response = await fetch(toRequest(url));
    const text = await response.clone().text();
    // The other pages are those of games.
    if (!text.includes(url === pageUrl ? versionWithHash : 'vnrt.startGame'))
      throw new Error(`The site has another page at ${url}.`);
    await cache.put(url, response);
  }

  return {
    async fetchStartFiles(): Promise<void> {
      const cache = await caches.open(cacheName);
      await cache.addAll(otherUrls.map(toRequest));
      await addPage(cache, pageUrl);
    },

    /** Includes the files that the editor starts with, if they couldn't be fetched before. */
    async fetchMissingFiles(): Promise<void> {
      const cache = await caches.open(cacheName);
      const cached = new Set((await cache.keys()).map(({ url }) => url));
      const missing = [...urls].filter((url) => !cached.has(url));
      let failuresInRow = 0;
      const fetchFile = async (url: string): Promise<void> => {
        try {
          await retryIfFailed({ times: 3, backoff: { initialDelay: 500 } }, () =>
            url.endsWith('.html') ? addPage(cache, url) : cache.add(toRequest(url)),
          );
          failuresInRow = 0;
        } catch (error) {
          failuresInRow++;
          // Without room or the site, the others would fail, too. Otherwise they are kept without this one.
          if (
            (error as Error).name === 'QuotaExceededError' ||
            !navigator.onLine ||
            failuresInRow === mostFailures
          )
            throw error;
          console.warn(`[ServiceWorker] ${url} will need a network:`, error);
        }
      };
      // Few at a time, to leave connections to the page.
      await runInPool(missing, 3, fetchFile);
    },

    async removeOutdated(): Promise<void> {
      await Promise.all(OUTDATED_CACHE_NAMES.map((name) => caches.delete(name)));
    },
    /** `kept` is how many of them pages may still run. */
    async removeEarlierVersions(kept: number): Promise<void> {
      const versions = (await caches.keys()).filter((name) => name.startsWith(editorCachePrefix));
      // The oldest come first. One that comes later is being installed.
      const earlier = versions.slice(0, Math.max(0, versions.indexOf(cacheName) - kept));
      await Promise.all(earlier.map((name) => caches.delete(name)));
    },

    /** Null to let the browser handle the request. `finish` keeps the worker alive for the remaining work. */
    answer(request: Request, finish: (work: Promise<unknown>) => void): Promise<Response> | null {
      if (request.method !== 'GET') return null;
      const url = new URL(request.url);
      // The editor adds this parameter to the URLs of resources.
      const fileUrl = request.url.replace(/\?vnUsage=\w+$/, '');
      if (fileUrl.startsWith(folder) && isVersioned(fileUrl.slice(folder.length)))
        return findOrFetch(request, fileUrl);
      if (urls.has(fileUrl)) return fetchInTime(request, cacheName, fileUrl);
      if (request.mode === 'navigate')
        return url.origin + url.pathname === pageUrl || mayBeEditorPage(url)
          ? fetchInTime(request, cacheName, pageUrl)
          : null;
      const kept = keptResponses.find(({ matches }) => matches(url));
      return kept ? fetchAndKeep(request, kept, finish) : null;
    },
  };
}

/** Once the user's session there has ended, a site may answer with its sign-in page, as if that were the file. */
const isFile = (url: string, { ok, headers }: Response): boolean =>
  ok && (url.endsWith('.html') || !headers.get('content-type')?.startsWith('text/html'));

async function findKept(url: string, cacheName?: string): Promise<Response | undefined> {
  const kept = await caches.match(url, { cacheName }).catch(() => undefined);
  if (!kept || !isFile(url, kept)) return undefined;
  // Many hosts lead from the page to its folder, and browsers take no page that came by a redirection.
  return kept.redirected ? new Response(kept.body, kept) : kept;
}

/**
 * Any version's cache will do for files whose addresses change with their content. The site may lack them after an update,
 * while a page of the version before runs on.
 */
const findOrFetch = async (request: Request, url: string): Promise<Response> =>
  (await findKept(url)) ?? fetch(request);

/** A site that fails or is silent keeps nobody from the files that are kept. */
async function fetchInTime(request: Request, cacheName: string, url: string): Promise<Response> {
  const answer = fetch(request);
  const inTime = await Promise.race([answer.catch(() => null), delay(longestAnswer)]);
  // Users have to see another page that the site has for them, such as one to sign in.
  const isMeant = ({ status }: Response) => status < 500 && status !== 404;
  if (inTime && (request.mode === 'navigate' ? isMeant(inTime) : isFile(url, inTime))) return inTime;
  return (await findKept(url, cacheName)) ?? answer;
}

async function fetchAndKeep(
  request: Request,
  { cacheName, maxEntries }: KeptResponses,
  finish: (work: Promise<unknown>) => void,
): Promise<Response> {
  const response = await fetch(request).catch(async (error) => {
    const kept = await caches.match(request, { cacheName });
    if (kept) return kept;
    throw error;
  });
  // Other responses are errors, partial content or opaque.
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
