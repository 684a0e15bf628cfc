import type { Cookie } from '@shell/api';
import { fetch } from 'undici';
import { replaceFile } from '../files/replaceFile';
import { ProductConfig } from '../ProductConfig';
import { outsideOnly } from './outsideOnly';

const loginCookie = 'vn_resource';
/** Servers may compress: a small download can unpack to any size, and fill the disk. */
const mostMegabytes = 2048;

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
  const headers = await getLoginHeaders(url, readCookies);
  // On a redirect to another origin, `fetch` leaves the cookie out.
  const response = await fetch(url, { headers, ...(!isOwnServer && { dispatcher: outsideOnly }) }).catch(
    (error) => {
      throw reasonOf(error);
    },
  );
  if (!response.ok) {
    await response.body?.cancel();
    throw new Error(`The server answered ${response.status} ${response.statusText}`.trimEnd());
  }
  await replaceFile(outputPath, async (file) => {
    let size = 0;
    try {
      for await (const chunk of response.body ?? []) {
        size += chunk.length;
        if (size > mostMegabytes * 1024 * 1024)
          throw new Error(`The file is larger than ${mostMegabytes} MB.`);
        await file.writeFile(chunk);
      }
    } catch (error) {
      throw reasonOf(error);
    }
  });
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
