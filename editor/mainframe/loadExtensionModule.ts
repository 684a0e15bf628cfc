import type { JsExtensionLoadResult } from '@core/metadata/loadExtension';
import { drawingLibraries } from '@editor/rendering/drawingLibraries';

type ExtensionModule = Parameters<typeof vn.loadExtension>[3] & {
  registerEditorConfigurations?(service: object): void;
  registerInstanceRenderers?(service: object): void;
  registerClearCache?(service: object): void;
};

export interface ExtensionModuleHost {
  vn: typeof vn;
  /** Receive the object editors and canvas renderers that the modules declare. */
  objectsEditorService?: object;
  objectsRenderingService?: object;
}

/** Runs the declaration module of a built-in extension, and declares it. Never throws. */
export function loadExtensionModule(
  { vn: library, objectsEditorService, objectsRenderingService }: ExtensionModuleHost,
  translate: (text: string) => string,
  path: string,
  code: string | undefined,
): JsExtensionLoadResult {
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
}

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
