import type { HotReloadLog } from './hotReload';

interface ScriptFile {
  path: string;
  hash: number;
}

const load = (path: string): Promise<void> =>
  new Promise((resolve, reject) => {
    const script = document.createElement('script');
    // Cache busting.
    script.src = `${path}${path.includes('?') ? '&' : '?'}reloaded=${Date.now()}`;
    script.onload = () => resolve();
    script.onerror = () => reject(new Error(`the script ${path} is missing`));
    document.head.append(script);
  });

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
