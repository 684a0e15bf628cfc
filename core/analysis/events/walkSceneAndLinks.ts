import { EventsScope } from '../../events/EventsScope';
import { LinkEvent } from '../../events/kinds/LinkEvent';
import { type EventsVisitor, walkEvents } from '../../events/walkEvents';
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
