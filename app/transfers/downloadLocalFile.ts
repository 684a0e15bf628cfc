import type { Cookie } from '@shell/api';
import { fetch, type Response } from 'undici';
import { replaceFile } from '../files/replaceFile';
import { ProductConfig } from '../ProductConfig';
import { outsideOnly } from './outsideOnly';

const loginCookie = 'vn_resource';
/** Servers may compress: a small download can unpack to any size, and fill the disk. */
const mostMegabytes = 2048;

/** Whoever sends less would keep the user waiting for good. */
const leastKilobytesPerMinute = 64;
const minute = 60_000;
/** As many as `fetch` follows. */
const mostRedirects = 20;

/** Returns the cookies that the app's browser storage holds for a URL. */
export type ReadCookies = (url: string) => Promise<Cookie[]>;

/**
 * Downloads a URL into a file, which appears there once it is complete. Anyone can write any URL into a project: only the
 * program's own servers may be on this computer or in its network.
 */
export async function downloadLocalFile(
  url: string,
  outputPath: string,
  readCookies: ReadCookies,
  isOwnServer = false,
): Promise<void> {
  const stop = new AbortController();
  let size = 0;
  let sizeBefore = 0;
  const timer = setInterval(() => {
    if (size - sizeBefore < leastKilobytesPerMinute * 1024)
      stop.abort(new Error('The server is too slow. Try again later.'));
    sizeBefore = size;
  }, minute);
  try {
    const response = await request(url, isOwnServer, await getLoginHeaders(url, readCookies), stop.signal);
    if (!response.ok) {
      await response.body?.cancel();
      throw new Error(`The server answered ${response.status} ${response.statusText}`.trimEnd());
    }
    await replaceFile(outputPath, async (file) => {
      for await (const chunk of response.body ?? []) {
        size += chunk.length;
        if (size > mostMegabytes * 1024 * 1024)
          throw new Error(`The file is larger than ${mostMegabytes} MB.`);
        await file.writeFile(chunk);
      }
    });
  } catch (error) {
    throw reasonOf(error);
  } finally {
    clearInterval(timer);
  }
}

/** Own servers may lead elsewhere, too: what they redirect to is no own server, and doesn't get the login. */
async function request(
  url: string,
  isOwnServer: boolean,
  headers: Record<string, string>,
  signal: AbortSignal,
  redirectsLeft = mostRedirects,
): Promise<Response> {
  if (!isOwnServer) return fetch(url, { headers, signal, dispatcher: outsideOnly });
  const response = await fetch(url, { headers, signal, redirect: 'manual' });
  const location = response.status >= 300 && response.status < 400 && response.headers.get('Location');
  if (!location) return response;
  await response.body?.cancel();
  if (redirectsLeft === 0) throw new Error('The server redirects without end.');
  const next = new URL(location, url);
  const isSameServer = next.origin === new URL(url).origin;
  return request(next.href, isSameServer, isSameServer ? headers : {}, signal, redirectsLeft - 1);
}

/**
 * The cloud login is sent only to the cloud itself, and only encrypted: the URL comes from a project, in which anyone
 * can write any URL.
 */
export async function getLoginHeaders(
  url: string,
  readCookies: ReadCookies,
): Promise<Record<string, string>> {
  const { protocol, hostname } = new URL(url);
  const { cloudDomain } = ProductConfig;
  if (protocol !== 'https:' || (hostname !== cloudDomain && !hostname.endsWith(`.${cloudDomain}`))) return {};
  const cookie = (await readCookies(url)).find(({ name }) => name === loginCookie);
  return cookie ? { Cookie: `${loginCookie}=${cookie.value}` } : {};
}

/** `fetch` only says that it failed; why is in the cause. */
function reasonOf(error: unknown): unknown {
  const cause = error instanceof Error ? error.cause : null;
  if (!(cause instanceof Error)) return error;
  const { message, code } = cause as NodeJS.ErrnoException;
  return new Error(message || code, { cause });
}
