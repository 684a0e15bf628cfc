import { findFileUrl } from './fileUrls';

/** The network or the server failed: the file may arrive the next time. */
export class LostFileError extends Error {}

/** Also when another error was the consequence. */
export const isFileLost = (error: unknown): boolean =>
  error instanceof LostFileError || (error instanceof Error && isFileLost(error.cause));

/**
 * In seconds without any data. Browsers load a few files at a time, so one that waits for its turn isn't lost while others
 * arrive.
 */
const longestSilence = 60;
/** How often data has arrived, for any file. */
let arrivals = 0;

/** Calls the function when the request gets nothing any more. */
function watchForSilence(request: XMLHttpRequest, onSilent: () => void): void {
  let known = arrivals;
  let seconds = 0;
  // Counted, because clocks go on while a device sleeps.
  const timer = setInterval(() => {
    seconds = arrivals === known ? seconds + 1 : 0;
    known = arrivals;
    if (seconds >= longestSilence) onSilent();
  }, 1000);
  request.onprogress = () => arrivals++;
  request.onloadend = () => clearInterval(timer);
}

/**
 * Reads a file of the game. Games also play from a folder on disk, as previews do: there `fetch` fails, but
 * XMLHttpRequest works.
 */
export function loadFile(path: string, type: 'arraybuffer'): Promise<ArrayBuffer>;
export function loadFile(path: string, type: 'text'): Promise<string>;
export async function loadFile(path: string, type: 'arraybuffer' | 'text'): Promise<ArrayBuffer | string> {
  const url = await findFileUrl(path);
  return new Promise((resolve, reject) => {
    const request = new XMLHttpRequest();
    request.responseType = type;
    request.open('GET', url);
    const fail = (reason: string, isLost: boolean) =>
      reject(isLost ? new LostFileError(reason) : new Error(reason));
    // Those on disk are there or not.
    const isRemote = /^https?:/.test(new URL(url, document.baseURI).href);
    request.onerror = () => fail('the file is missing or the network failed', isRemote);
    request.onload = () => {
      // Files on disk have no status.
      const isThere = request.status === 0 ? request.response !== null : request.status < 400;
      if (isThere) resolve(request.response);
      else fail(`the server answered ${request.status}`, request.status >= 500);
    };
    watchForSilence(request, () => {
      fail('the server is silent', true);
      request.abort();
    });
    request.send();
  });
}
