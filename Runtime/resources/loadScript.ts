import { findFileUrl } from './fileUrls';
import { LostFileError } from './loadFile';

/** A script of the game. The hash tells its versions apart. */
export interface ScriptFile {
  path: string;
  hash: number;
}

/** What the page has loaded since its start, by path. */
const loads = new Map<string, { hash: number; done: Promise<void> }>();

/** Runs a script, unless this version of it has run already. */
export function loadScript({ path, hash }: ScriptFile): Promise<void> {
  const known = loads.get(path);
  if (known?.hash === hash) return known.done;
  const run = () => runScript(path, String(hash));
  // An older version that arrives late would take the place of this one.
  const done = known ? known.done.then(run, run) : run();
  loads.set(path, { hash, done });
  // The next one who needs it tries again.
  done.catch(() => loads.get(path)?.done === done && loads.delete(path));
  return done;
}

/** @param version makes the URL differ from those that the browser has cached */
export async function runScript(path: string, version: string): Promise<void> {
  const url = await findFileUrl(path);
  const script = document.createElement('script');
  const loaded = new Promise<void>((resolve, reject) => {
    script.onload = () => resolve();
    script.onerror = () => reject(new LostFileError(`the script ${path} is missing`));
  });
  // A "blob:" URL is new each time, and takes no query.
  script.src = url.startsWith('blob:') ? url : `${url}${url.includes('?') ? '&' : '?'}${version}`;
  document.head.append(script);
  await loaded;
}
