/*
 * Connects workers with the parts of a project they are meant to look at: its event sheets, the
 * events of one extension, or its objects. Nothing is returned or kept here, so a caller reads the
 * results from the worker it passed in.
 */
import type { EventsFunctionsExtension } from '../events/extensions/EventsFunctionsExtension';
import { walkExtension, walkSheets } from '../events/walkEvents';
import type { Project } from '../project/Project';
import type { ReadOnlyArbitraryEventsWorkerWithContextJS } from './events/ReadOnlyArbitraryEventsWorkerWithContextJS';
import { objectsOf } from './objectsOf';
import type { ObjectsUsingResourceCollector } from './resources/ObjectsUsingResourceCollector';

/** Runs visitors over everything of one kind in a project. */
export class ProjectBrowserHelper {
  static exposeProjectEventsWithoutExtensions(
    project: Project,
    worker: ReadOnlyArbitraryEventsWorkerWithContextJS,
  ): void {
    // Each call asks the worker for a visitor of its own; which events it meets is up to the walk.
    walkSheets(project, worker.makeVisitor());
  }
  static exposeEventsFunctionsExtensionEvents(
    project: Project,
    extension: EventsFunctionsExtension,
    worker: ReadOnlyArbitraryEventsWorkerWithContextJS,
  ): void {
    walkExtension(project, extension, worker.makeVisitor());
  }
  static exposeProjectObjects(
    project: Project,
    worker: Pick<ObjectsUsingResourceCollector, 'visitObject'>,
  ): void {
    // Objects are handed over one by one, in the order in which objectsOf yields them.
    for (const object of objectsOf(project)) worker.visitObject(object);
  }
}
