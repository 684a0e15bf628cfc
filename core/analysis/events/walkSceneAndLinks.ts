import type { BaseEvent } from '../../events/BaseEvent';
import { EventsScope } from '../../events/EventsScope';
import { LinkEvent } from '../../events/kinds/LinkEvent';
import { type EventsVisitor, walkEvents, walkExtension } from '../../events/walkEvents';
import type { Layout } from '../../project/Layout';
import type { Project } from '../../project/Project';

/** Walks over the events of a scene, and over the sheets that they include, transitively. */
export function walkSceneAndLinks(project: Project, layout: Layout, visitor: EventsVisitor): void {
  const scope = new EventsScope({ project, layout });
  const sheets = new Set([layout.events]);
  // Sheets added during the iteration are visited too.
  for (const sheet of sheets)
    walkEvents(sheet, scope, {
      ...visitor,
      event: (event) => {
        const linked = event instanceof LinkEvent && event.findEvents(project);
        if (linked) sheets.add(linked);
      },
    });
}

/** Whether functions of extensions include the events of other sheets. */
export function doExtensionsLinkToSheets(project: Project): boolean {
  let isAnyLinked = false;
  const event = (each: BaseEvent) => {
    isAnyLinked ||= each instanceof LinkEvent;
    return !isAnyLinked;
  };
  for (const extension of project.extensions) walkExtension(project, extension, { event });
  return isAnyLinked;
}
