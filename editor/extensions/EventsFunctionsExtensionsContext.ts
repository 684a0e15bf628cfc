import type { EventsFunctionsExtension, Project } from '@core/library';
import { createContext } from 'react';
import type { EventsFunctionsExtensionOpener, EventsFunctionsExtensionWriter } from './extensionFiles';

/**
 * Events-based extensions. They must be declared in the platform before events can use them, and their code must be
 * written before a game can run it.
 */
export interface EventsFunctionsExtensionsState {
  /** The error of the last load. */
  eventsFunctionsExtensionsError: Error | null;
  /** Declares all and writes their code. Never rejects. */
  loadProjectEventsFunctionsExtensions(project: Project): Promise<void>;
  /** Declares all again, at once. The next game that starts gets their code. */
  reloadProjectEventsFunctionsExtensions(project: Project): void;
  /** The same for one. */
  reloadProjectEventsFunctionsExtensionMetadata(project: Project, extension: EventsFunctionsExtension): void;
  /** The code no longer is that of the project. */
  markCodeAsOutdated(project: Project): void;
  /** To await directly before a game is written: resolves when the code is that of the project. Never rejects. */
  updateCode(): Promise<void>;
  unloadProjectEventsFunctionsExtensions(project: Project): void;
  unloadProjectEventsFunctionsExtension(project: Project, extensionName: string): void;
  /** Resolves when every load asked for so far has ended. */
  ensureLoadFinished(): Promise<void>;
  /** `updateCode` for exports: rejects if the last load failed, since the game would lack code. */
  ensureLoadSucceeded(): Promise<void>;
  getEventsFunctionsExtensionWriter(): EventsFunctionsExtensionWriter | null;
  getEventsFunctionsExtensionOpener(): EventsFunctionsExtensionOpener | null;
  /** By the file of generated code: a hash of its content. */
  getIncludeFileHashs(): Record<string, number>;
}

const refuse = (): never => {
  throw new Error('Use a provider');
};

export const EventsFunctionsExtensionsContext = createContext<EventsFunctionsExtensionsState>({
  eventsFunctionsExtensionsError: null,
  loadProjectEventsFunctionsExtensions: async () => refuse(),
  reloadProjectEventsFunctionsExtensions: refuse,
  reloadProjectEventsFunctionsExtensionMetadata: refuse,
  markCodeAsOutdated: refuse,
  updateCode: async () => refuse(),
  unloadProjectEventsFunctionsExtensions() {},
  unloadProjectEventsFunctionsExtension() {},
  ensureLoadFinished: async () => refuse(),
  ensureLoadSucceeded: async () => refuse(),
  getEventsFunctionsExtensionWriter: () => null,
  getEventsFunctionsExtensionOpener: () => null,
  getIncludeFileHashs: () => ({}),
});
