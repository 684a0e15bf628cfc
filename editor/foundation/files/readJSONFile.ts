import { getFileUrl } from '../desktopBridge';
import { optionalRequire } from '../optionalRequire';

export async function readJSONFile(path: string): Promise<unknown> {
  if (!optionalRequire('fs')) throw new Error('Filesystem is not supported.');
  try {
    // Projects can be dozens of megabytes: fetching the file is much faster than reading it over IPC.
    const response = await fetch(getFileUrl(path), { cache: 'no-store' });
    if (response.status === 404) throw new Error('There is no such file: it was moved, renamed or deleted.');
    if (!response.ok) throw new Error(`The file can't be read (status: ${response.status}).`);
    return JSON.parse(new TextDecoder().decode(await response.arrayBuffer()));
  } catch (cause) {
    throw new Error(`${path} is a corrupted/malformed file.`, { cause });
  }
}
