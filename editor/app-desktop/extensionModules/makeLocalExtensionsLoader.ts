/*
 * Turns the extension modules on the disk into declared extensions. It first finds their paths,
 * then reads all texts in one call, and then declares them one after another in the order of the
 * paths. Each path gets its own result, and the expected count is passed on beside them for
 * comparison.
 */
import type { ExtensionsLoader } from '@editor/extensions/ExtensionsLoader';
import { type ExtensionModuleHost, loadExtensionModule } from '@editor/mainframe/loadExtensionModule';
import type { findVNRT } from '@editor/preview/findVNRT';
import { optionalRequire } from '@foundation/optionalRequire';
import { findJsExtensionModules } from './findJsExtensionModules';

interface LocalExtensionsLoaderOptions extends ExtensionModuleHost {
  filterExamples: boolean;
  excludedExtensionNames?: readonly string[];
  onFindVNRT?: typeof findVNRT;
}

/** Declares the built-in extensions. One that fails doesn't keep the others from loading. */
export const makeLocalExtensionsLoader = (options: LocalExtensionsLoaderOptions): ExtensionsLoader => ({
  async loadAllExtensions(translate) {
    try {
      const { paths, expectedCount } = await findJsExtensionModules(options);
      const { texts } = await optionalRequire('fs')!.promises.survey({ folders: [], texts: paths });
      return {
        results: paths.map((extensionModulePath) => ({
          extensionModulePath,
          result: loadExtensionModule(options, translate, extensionModulePath, texts[extensionModulePath]),
        })),
        expectedNumberOfJSExtensionModulesLoaded: expectedCount,
      };
    } catch (error) {
      // Reached, for instance, when the folder can't be listed or the texts can't be read. The
      // caller then gets the error and no partial list.
      console.error('Unable to find JS extensions modules', error);
      throw error;
    }
  },
});
