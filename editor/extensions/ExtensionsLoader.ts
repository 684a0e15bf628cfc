/*
 * Describes how extension modules are loaded and reported, and decides by name which of them are
 * taken.
 */
import type { JsExtensionLoadResult } from '@core/metadata/loadExtension';

export interface LoadedExtensionModules {
  results: { extensionModulePath: string; result: JsExtensionLoadResult }[];
  /** How many the build ships. */
  expectedNumberOfJSExtensionModulesLoaded: number;
}

/** Declares the built-in extensions. */
export interface ExtensionsLoader {
  loadAllExtensions(translate: (text: string) => string): Promise<LoadedExtensionModules>;
}

/**
 * Both tests are case-sensitive: with the filter on, "MyExample" is left out but "example" stays.
 */
export const shouldLoadJsExtension = (
  name: string,
  filterExamples: boolean,
  excludedExtensionNames: readonly string[],
): boolean => !excludedExtensionNames.includes(name) && !(filterExamples && name.includes('Example'));
