/** The project's events-based extensions. */
import type { EventsFunctionsExtension, Project } from '@core/library';
import { mapFor, mapVector } from './mapFor';

export const getExtensions = (project: Project): EventsFunctionsExtension[] =>
  mapFor(0, project.getEventsFunctionsExtensionsCount(), (index) =>
    project.getEventsFunctionsExtensionAt(index),
  );

export const storeOriginName = 'varnoth-extension-store';

/** Whether it was installed from the store: those who publish it there take care of it. */
export const isExtensionFromStore = (extension: EventsFunctionsExtension): boolean =>
  extension.getOriginName() === storeOriginName;

/** Type names start with the name of their extension, so that must be unique. */
export const isExtensionNameTaken = (name: string, project: Project): boolean =>
  project.hasEventsFunctionsExtensionNamed(name) ||
  mapVector(project.getCurrentPlatform().getAllPlatformExtensions(), (extension) =>
    extension.getName(),
  ).includes(name);
