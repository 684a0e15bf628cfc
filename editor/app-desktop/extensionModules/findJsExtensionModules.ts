import { shouldLoadJsExtension } from '@editor/extensions/ExtensionsLoader';
import { findVNRT } from '@editor/preview/findVNRT';
import { optionalRequire } from '@foundation/optionalRequire';

interface FindJsExtensionModulesOptions {
  filterExamples: boolean;
  /** Names of folders, exactly as they are written. */
  excludedExtensionNames?: readonly string[];
  onFindVNRT?: typeof findVNRT;
}

export interface JsExtensionModules {
  /** The modules found, in folder order. */
  paths: string[];
  /** The number of modules that the build ships. */
  expectedCount: number;
}

/** Finds the declaration modules of the built-in extensions, next to their runtime scripts. */
export async function findJsExtensionModules({
  filterExamples,
  excludedExtensionNames = [],
  onFindVNRT = findVNRT,
}: FindJsExtensionModulesOptions): Promise<JsExtensionModules> {
  const fs = optionalRequire('fs')!.promises;
  const { join } = optionalRequire('path')!;
  const { vnrtRoot } = await onFindVNRT();
  const folder = join(vnrtRoot, 'Runtime', 'Extensions');
  console.info(`Searching for JS extensions (file called JsExtension) in ${folder}...`);

  const isWanted = (name: string): boolean =>
    shouldLoadJsExtension(name, filterExamples, excludedExtensionNames);
  const entries = await fs.readFolder(folder);
  const candidates = entries
    .map(({ name }) => name)
    .filter(isWanted)
    .map((name) => join(folder, name, 'JsExtension.js'));
  const areFiles = await Promise.all(
    candidates.map((path) =>
      fs.stat(path).then(
        ({ isFile }) => isFile,
        () => false,
      ),
    ),
  );
  const shipped = JSON.parse(
    await fs.readText(join(vnrtRoot, 'Runtime', 'extensionModules.json')),
  ) as string[];
  return {
    paths: candidates.filter((_path, index) => areFiles[index]),
    expectedCount: shipped.filter(isWanted).length,
  };
}
