import type { GameData } from '@core/tables/savedFormat';
import {
  type ExtensionCallbacks,
  extensionCallbacks,
  joinGameData,
  runScript,
  type ScriptFile,
} from '../../engine';
import type { RuntimeOptions } from '../../options';
import type { HotReloadLog } from './hotReload';

/** Loads the scripts that are new or changed, in their order. They register again what they bring. */
export async function reloadScripts(
  old: RuntimeOptions,
  current: RuntimeOptions,
  logs: HotReloadLog[],
): Promise<void> {
  for (const { path } of findChanged(old.scriptFiles, current.scriptFiles)) {
    await runScript(path, `reloaded=${Date.now()}`);
    logs.push({ kind: 'info', message: `Loaded ${path} again.` });
  }
  endLifecycleFunctions(old, current);
}

/** Loads the scenes and whatever else has changed. The game keeps the rest of its data. */
export async function reloadData(
  old: RuntimeOptions,
  { dataScripts = [] }: RuntimeOptions,
): Promise<GameData> {
  await Promise.all(
    findChanged(old.dataScripts, dataScripts).map(({ path }) => runScript(path, `reloaded=${Date.now()}`)),
  );
  return joinGameData(dataScripts);
}

function findChanged(old: readonly ScriptFile[] = [], current: readonly ScriptFile[] = []): ScriptFile[] {
  const hashes = new Map(old.map(({ path, hash }) => [path, hash]));
  return current.filter(({ path, hash }) => hashes.get(path) !== hash);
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
