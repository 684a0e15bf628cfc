import type { CoreLibrary } from '@core/initialize';
import { loadScript } from '../browser/loadScript';
import { withProductName } from '../text/wrapTranslateFunction';
import { getAppVersionWithHash } from '../version';
import { markStartupTime } from './startupTimes';

declare global {
  /** Defined by the core library's loader file. */
  var initializeVarnothJs:
    | ((options: { locateFile(fileName: string, prefix: string): string }) => Promise<CoreLibrary>)
    | undefined;
}

/** Cache busting: a new build must not use files that the browser cached from an earlier one. */
const withCacheBuster = (fileName: string): string => `${fileName}?cache-buster=${getAppVersionWithHash()}`;

/** Makes the core library available as the global `vn`. */
export async function loadCoreLibrary(): Promise<void> {
  await loadScript(withCacheBuster('./libVN.js'));
  markStartupTime('libVNLoadedTime');
  if (!globalThis.initializeVarnothJs) throw new Error('Missing initializeVarnothJs in libVN');
  globalThis.vn = await globalThis.initializeVarnothJs({ locateFile: withCacheBuster });
  // Its texts are English, and plain: a brace in them is no placeholder.
  vn.getTranslation = withProductName;
  markStartupTime('libVNInitializationDone');
}
