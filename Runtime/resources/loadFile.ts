import { findFileUrl } from './fileUrls';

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
    request.onerror = () => reject(new Error('the file is missing or the network failed'));
    request.onload = () => {
      // Files on disk have no status.
      const isThere = request.status === 0 ? request.response !== null : request.status < 400;
      if (isThere) resolve(request.response);
      else reject(new Error(`the server answered ${request.status}`));
    };
    request.send();
  });
}
