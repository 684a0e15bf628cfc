/** The project's events-based extensions. */
import type {
  EventsBasedBehavior,
  EventsBasedObject,
  EventsFunction,
  EventsFunctionsExtension,
  Project,
} from '@core/library';
import { eventTypes } from '@core/tables/eventTypes';
import { mapFor, mapVector } from './mapFor';

export const getExtensions = (project: Project): EventsFunctionsExtension[] =>
  mapFor(0, project.getEventsFunctionsExtensionsCount(), (index) =>
    project.getEventsFunctionsExtensionAt(index),
  );

export const storeOriginName = 'varnoth-extension-store';

/** Whether it was installed from the store: those who publish it there take care of it. */
export const isExtensionFromStore = (extension: EventsFunctionsExtension): boolean =>
  extension.getOriginName() === storeOriginName;

type ExtensionPart = EventsFunction | EventsBasedBehavior | EventsBasedObject;

const hasJavaScriptEvents = (part: EventsFunctionsExtension | ExtensionPart): boolean =>
  JSON.stringify(part.save()).includes(`"${eventTypes.jsCode}"`);

/**
 * Events can only do what the engine offers. Scripts can do all that a game can, and use what it knows of the player.
 * Packages can run scripts of their own on the computer that installs them.
 */
export const bringsCode = (extension: EventsFunctionsExtension): boolean =>
  extension.dependencies.items.length > 0 ||
  extension.sourceFiles.items.length > 0 ||
  extension.tests.tests.length > 0 ||
  hasJavaScriptEvents(extension);

/** Whether extensions run any of these resources as scripts. */
export const areSourceFiles = (project: Project, resourceNames: readonly string[]): boolean =>
  getExtensions(project).some(({ sourceFiles }) =>
    sourceFiles.items.some(({ resourceName }) => resourceNames.includes(resourceName)),
  );

/** For an extension that may be anyone's: its code only runs once the user has agreed. */
export function distrustCode(extension: EventsFunctionsExtension): void {
  extension.isUntrusted = bringsCode(extension);
}

/** The same for the JavaScript of what was pasted into an extension. */
export function distrustPastedJavaScript(extension: EventsFunctionsExtension, pasted: ExtensionPart): void {
  extension.isUntrusted ||= hasJavaScriptEvents(pasted);
}

/** Type names start with the name of their extension, so that must be unique. */
export const isExtensionNameTaken = (name: string, project: Project): boolean =>
  project.hasEventsFunctionsExtensionNamed(name) ||
  mapVector(project.getCurrentPlatform().getAllPlatformExtensions(), (extension) =>
    extension.getName(),
  ).includes(name);
