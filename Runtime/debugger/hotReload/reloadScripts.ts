import { findFileUrl } from '../../engine';
import type { HotReloadLog } from './hotReload';

interface ScriptFile {
  path: string;
  hash: number;
}

async function load(path: string): Promise<void> {
  const url = await findFileUrl(path);
  const script = document.createElement('script');
  const loaded = new Promise<void>((resolve, reject) => {
    script.onload = () => resolve();
    script.onerror = () => reject(new Error(`the script ${path} is missing`));
  });
  // Cache busting. A "blob:" URL is new each time, and takes no query.
  script.src = url.startsWith('blob:') ? url : `${url}${url.includes('?') ? '&' : '?'}reloaded=${Date.now()}`;
  document.head.append(script);
  await loaded;
}

/** Loads the scripts that are new or changed, in their order. They register again what they bring. */
export async function reloadScripts(
  old: readonly ScriptFile[],
  current: readonly ScriptFile[],
  logs: HotReloadLog[],
): Promise<void> {
  const hashes = new Map(old.map(({ path, hash }) => [path, hash]));
  for (const { path, hash } of current) {
    if (hashes.get(path) === hash) continue;
    await load(path);
    logs.push({ kind: 'info', message: `Loaded ${path} again.` });
  }
}
