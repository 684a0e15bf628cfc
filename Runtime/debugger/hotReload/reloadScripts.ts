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
  const { scriptFiles: loaded = [] } = old;
  for (const script of findChanged(loaded, current.scriptFiles)) {
    await reload(loaded, script);
    logs.push({ kind: 'info', message: `Loaded ${script.path} again.` });
  }
  endLifecycleFunctions(old, current);
}

/** Loads the scenes and whatever else has changed. The game keeps the rest of its data. */
export async function reloadData(
  { dataScripts: loaded = [] }: RuntimeOptions,
  { dataScripts = [] }: RuntimeOptions,
): Promise<GameData> {
  await Promise.all(findChanged(loaded, dataScripts).map((script) => reload(loaded, script)));
  return joinGameData(dataScripts);
}

function findChanged<Script extends ScriptFile>(
  old: readonly Script[],
  current: readonly Script[] = [],
): Script[] {
  const hashes = new Map(old.map(({ path, hash }) => [path, hash]));
  return current.filter(({ path, hash }) => hashes.get(path) !== hash);
}

/** Notes it at once: if another one fails to load, the next update has to know which version of this one runs. */
async function reload<Script extends ScriptFile>(loaded: Script[], script: Script): Promise<void> {
  await runScript(script.path, `reloaded=${Date.now()}`);
  const former = loaded.find(({ path }) => path === script.path);
  if (former) former.hash = script.hash;
  else loaded.push({ ...script });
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
