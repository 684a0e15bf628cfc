import type { EventsFunction, EventsFunctionsExtension, Project, vnObject } from '@core/library';
import { useWorkbench } from './Workbench';

/** Keeps the loaded extensions, tabs and previews in step with the project's extensions. */
export interface Extensions {
  /** Whether what is copied from the extension may run elsewhere without a question. */
  isExtensionTrusted(extension: EventsFunctionsExtension): boolean;
  onReloadEventsFunctionsExtensionMetadata(extension: EventsFunctionsExtension): void;
  /** Before extensions come into the project, or get new content. */
  onWillInstallExtension(extensionNames: string[]): void;
  onExtensionInstalled(extensionNames: string[]): void;
  /** Adds a new behavior to the object, and shows its events. */
  onCreateNewExtensionWithBehavior(project: Project, object: vnObject): void;
  onCreateEventsFunction(
    extensionName: string,
    eventsFunction: EventsFunction,
    editorName: 'scene-events-editor' | 'external-events-editor' | 'extension-events-editor',
  ): void;
}

export const useExtensions = (): Extensions => useWorkbench().extensions;
