import { type DesktopModules, desktopModules } from './desktopBridge';

/** Whether the page runs in the desktop application, and not in a browser. */
export const isDesktop = desktopModules !== null;

/**
 * The only access to desktop modules: files, dialogs, IPC channels... Returns null in the web variant, where the caller
 * falls back to browser APIs.
 */
export const optionalRequire = <Name extends keyof DesktopModules>(name: Name): DesktopModules[Name] | null =>
  desktopModules?.[name] ?? null;
