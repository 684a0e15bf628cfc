/** Detects the system and device that the editor runs on. The strings also go into error reports. */
import { optionalRequire } from '../optionalRequire';

const info = optionalRequire('info');
const browser = typeof navigator === 'undefined' ? null : navigator;

const isWindowsSystem = info?.platform === 'win32';
const isMacLikeSystem = /Mac|iPhone|iPod|iPad/i.test(browser?.platform ?? '');
const isMobileDevice = /Android|webOS|iPhone|iPad|iPod|BlackBerry|IEMobile|Opera Mini/i.test(
  browser?.userAgent ?? '',
);

/** Always false in a browser. */
export const isWindows = (): boolean => isWindowsSystem;
export const isMacLike = (): boolean => isMacLikeSystem;
export const isMobile = (): boolean => isMobileDevice;

export const getUserAgent = (): string =>
  browser ? browser.userAgent || 'Unknown navigator' : 'Unknown (not a navigator)';

export const getArch = (): string =>
  info ? info.architecture || 'Unknown architecture' : 'Unknown architecture (web-app)';

export const getSystemVersion = (): string =>
  info ? info.systemVersion || 'Unknown system version' : 'Unknown system version (web-app)';

export const getPlatformName = (): string =>
  info ? info.platform || 'Unknown platform' : browser?.platform || 'Unknown platform (web-app)';
