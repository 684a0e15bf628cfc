import type { JsExtensionLoadResult } from '@core/metadata/loadExtension';
import type { ExtensionsLoader } from '@editor/extensions/ExtensionsLoader';
import type { findVNRT } from '@editor/preview/findVNRT';
import { drawingLibraries } from '@editor/rendering/drawingLibraries';
import { optionalRequire } from '@foundation/optionalRequire';
import { findJsExtensionModules } from './findJsExtensionModules';

type ExtensionModule = Parameters<typeof vn.loadExtension>[3] & {
  registerEditorConfigurations?(service: object): void;
  registerInstanceRenderers?(service: object): void;
  registerClearCache?(service: object): void;
};

interface LocalExtensionsLoaderOptions {
  vn: typeof vn;
  /** Receive the object editors and canvas renderers that the modules declare. */
  objectsEditorService?: object;
  objectsRenderingService?: object;
  filterExamples: boolean;
  excludedExtensionNames?: readonly string[];
  onFindVNRT?: typeof findVNRT;
}

/** Declares the built-in extensions. One that fails doesn't keep the others from loading. */
export const makeLocalExtensionsLoader = ({
  vn: library,
  objectsEditorService,
  objectsRenderingService,
  ...findOptions
}: LocalExtensionsLoaderOptions): ExtensionsLoader => ({
  async loadAllExtensions(translate) {
    const load = (path: string, code: string | undefined): JsExtensionLoadResult => {
      if (code === undefined)
        return {
          message:
            'Unknown error. Please check for any syntax error or error that would prevent it from being run.',
          error: true,
        };
      try {
        const module = runModule(path, code);
        if (objectsEditorService) module.registerEditorConfigurations?.(objectsEditorService);
        if (objectsRenderingService) {
          module.registerInstanceRenderers?.(objectsRenderingService);
          module.registerClearCache?.(objectsRenderingService);
        }
        return library.loadExtension(translate, library, library.JsPlatform.get(), module);
      } catch (rawError) {
        return {
          message:
            'Unable to import extension. Please check for any syntax error or error that would prevent it from being run.',
          error: true,
          rawError,
        };
      }
    };

    try {
      const { paths, expectedCount } = await findJsExtensionModules(findOptions);
      const { texts } = await optionalRequire('fs')!.promises.survey({ folders: [], texts: paths });
      return {
        results: paths.map((extensionModulePath) => ({
          extensionModulePath,
          result: load(extensionModulePath, texts[extensionModulePath]),
        })),
        expectedNumberOfJSExtensionModulesLoaded: expectedCount,
      };
    } catch (error) {
      console.error('Unable to find JS extensions modules', error);
      throw error;
    }
  },
});

/** Modules ship with the app, each bundled with its dependencies except the drawing libraries. */
function runModule(path: string, code: string): ExtensionModule {
  const module = { exports: {} as ExtensionModule };
  const requireLibrary = (name: string) => {
    const library = drawingLibraries.get(name);
    if (library) return library;
    throw new Error(`An extension module can't load "${name}": import it, so that the build includes it.`);
  };
  // DevTools show it under its path.
  const run = new Function('module', 'exports', 'require', `${code}\n//# sourceURL=${path}`);
  run(module, module.exports, requireLibrary);
  return module.exports;
}
