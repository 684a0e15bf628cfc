/*
 * Turns a module into an extension of the platform and reports the outcome as a result object.
 * `loadExtension` creates the extension, hands it to `runExtensionSanityTests` and adds it to the
 * platform only if that reports no error. Failures are built by `failure`, and by `exceptionIn`
 * when something was thrown.
 */
import type { CoreLibrary } from '../initialize';
import type { Platform } from './Platform';
import type { PlatformExtension } from './PlatformExtension';

/** The interface of an extension module, which may be any file in that folder. */
interface ExtensionModule {
  createExtension?(translate: (text: string) => string, vn: CoreLibrary): PlatformExtension | undefined;
  /**
   * Gives one string for each check; an empty one means that the check passed.
   */
  runExtensionSanityTests?(vn: CoreLibrary, extension: PlatformExtension): string[];
}

export interface JsExtensionLoadResult {
  readonly error: boolean;
  readonly message: string;
  /** The module threw something. */
  readonly dangerous?: boolean;
  /**
   * The list of check results when checks fail, or the caught value when something was thrown.
   */
  readonly rawError?: unknown;
}

/** Declares a module's extension in the platform when it passes its own checks. Never throws. */
export function loadExtension(
  translate: (text: string) => string,
  vn: CoreLibrary,
  platform: Platform,
  module: ExtensionModule,
): JsExtensionLoadResult {
  if (!module.createExtension)
    return failure('Extension module found, but no createExtension method is exported');
  let extension: PlatformExtension | undefined;
  try {
    extension = module.createExtension(translate, vn);
  } catch (error) {
    return exceptionIn('createExtension', error);
  }
  if (!extension)
    return failure(
      'createExtension did not return any extension. Did you forget to return the extension created?',
    );

  try {
    const result = runExtensionSanityTests(vn, extension, module);
    // Returning from here still runs the `finally` block, so a rejected extension is deleted too.
    if (result.error) return result;
    platform.addNewExtension(extension);
    return { error: false, message: '✅ Successfully loaded the extension.' };
  } catch (error) {
    return exceptionIn('runExtensionSanityTests', error);
  } finally {
    // Has to come after the platform has taken the extension. From here on, the module must not
    // use its object any more.
    extension.delete();
  }
}

/**
 * Lets exceptions of the module through, for `loadExtension` to catch. The extension still belongs
 * to the caller.
 */
export function runExtensionSanityTests(
  vn: CoreLibrary,
  extension: PlatformExtension,
  module: ExtensionModule,
): JsExtensionLoadResult {
  if (!module.runExtensionSanityTests)
    return failure('Missing runExtensionSanityTests in the extension module exports');
  const results = module.runExtensionSanityTests(vn, extension);
  // One text is enough to fail: `['', 'The rain is dry.', '']` gives an error with the whole list
  // as `rawError`. An empty list passes.
  return results.some((result) => result !== '')
    ? failure('One or more tests are failing for the extension (see rawError)', { rawError: results })
    : { error: false, message: 'Tests passed successfully' };
}

const failure = (message: string, more: Partial<JsExtensionLoadResult> = {}): JsExtensionLoadResult => ({
  error: true,
  message,
  ...more,
});
const exceptionIn = (step: string, rawError: unknown) =>
  failure(
    `🚨 Exception caught while running ${step}. 💣 Please fix this error as this will make Varnoth crash at some point.`,
    { dangerous: true, rawError },
  );
