import { type ExtensionCallbacks, extensionCallbacks, runScript } from '../../engine';
import type { RuntimeOptions } from '../../options';
import type { HotReloadLog } from './hotReload';

/** Loads the scripts that are new or changed, in their order. They register again what they bring. */
export async function reloadScripts(
  old: RuntimeOptions,
  current: RuntimeOptions,
  logs: HotReloadLog[],
): Promise<void> {
  const hashes = new Map(old.scriptFiles?.map(({ path, hash }) => [path, hash]));
  for (const { path, hash } of current.scriptFiles ?? []) {
    if (hashes.get(path) === hash) continue;
    await runScript(path, `reloaded=${Date.now()}`);
    logs.push({ kind: 'info', message: `Loaded ${path} again.` });
  }
  endLifecycleFunctions(old, current);
}

/** No script replaces those that were deleted, or whose extension was renamed. Options without scripts don't list them. */
function endLifecycleFunctions(
  { lifecycleFunctions: old = {} }: RuntimeOptions,
  { lifecycleFunctions: current = old }: RuntimeOptions,
): void {
  for (const [extension, names] of Object.entries(old))
    for (const name of names)
      if (!current[extension]?.includes(name))
        delete extensionCallbacks.get(extension)?.[name as keyof ExtensionCallbacks];
}
