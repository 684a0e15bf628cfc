import { type ExtensionsLoader, shouldLoadJsExtension } from '@editor/extensions/ExtensionsLoader';
import { type ExtensionModuleHost, loadExtensionModule } from '@editor/mainframe/loadExtensionModule';
import { getRuntimeIndex } from '@editor/preview/findBrowserVNRT';
import { ensureBrowserSWPreviewSession } from './previews/BrowserSWIndexedDB';

interface BrowserExtensionsLoaderOptions extends ExtensionModuleHost {
  filterExamples: boolean;
  excludedExtensionNames: readonly string[];
}

/** Declares the built-in extensions, from one file that holds the code of all their modules. */
export const makeBrowserExtensionsLoader = (options: BrowserExtensionsLoaderOptions): ExtensionsLoader => ({
  async loadAllExtensions(translate) {
    // Projects open after this, and need the session to store the code of their own extensions.
    const [{ declarations }] = await Promise.all([getRuntimeIndex(), ensureBrowserSWPreviewSession()]);
    const results = Object.entries(declarations)
      .filter(([name]) => shouldLoadJsExtension(name, options.filterExamples, options.excludedExtensionNames))
      .map(([name, code]) => {
        const extensionModulePath = `internal-extension://${name}`;
        return {
          extensionModulePath,
          result: loadExtensionModule(options, translate, extensionModulePath, code),
        };
      });
    return { results, expectedNumberOfJSExtensionModulesLoaded: results.length };
  },
});
