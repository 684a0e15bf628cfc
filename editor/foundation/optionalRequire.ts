import { type DesktopModules, desktopModules } from './desktopBridge';

/** Whether the page runs in the desktop application, and not in a browser. */
export const isDesktop = desktopModules !== null;

/**
 * The one way to what only the desktop application has: its files, dialogs, channels... In the web variant the
 * answer is null, and the caller does what a browser can.
 */
export const optionalRequire = <Name extends keyof DesktopModules>(name: Name): DesktopModules[Name] | null =>
  desktopModules?.[name] ?? null;
