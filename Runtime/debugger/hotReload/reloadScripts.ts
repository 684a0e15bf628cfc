import { runScript, type ScriptFile } from '../../engine';
import type { HotReloadLog } from './hotReload';

/** Loads the scripts that are new or changed, in their order. They register again what they bring. */
export async function reloadScripts(
  old: readonly ScriptFile[],
  current: readonly ScriptFile[],
  logs: HotReloadLog[],
): Promise<void> {
  const hashes = new Map(old.map(({ path, hash }) => [path, hash]));
  for (const { path, hash } of current) {
    if (hashes.get(path) === hash) continue;
    await runScript(path, `reloaded=${Date.now()}`);
    logs.push({ kind: 'info', message: `Loaded ${path} again.` });
  }
}
