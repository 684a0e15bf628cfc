import type { EventsBasedObject } from '../../events/extensions/EventsBasedObject';
import type { Project } from '../../project/Project';
import { variantsOf } from '../objectsOf';

export class EventsBasedObjectDependencyFinder {
  /** Whether a custom object is another one, or contains it at any depth: cycles aren't allowed. */
  static isDependentFromEventsBasedObject(
    project: Project,
    object: EventsBasedObject,
    dependency: EventsBasedObject,
  ): boolean {
    const seen = new Set<EventsBasedObject>();
    const visit = (candidate: EventsBasedObject): boolean => {
      if (candidate === dependency) return true;
      if (seen.has(candidate)) return false;
      seen.add(candidate);
      return variantsOf(candidate).some(({ objects }) =>
        objects.objects.some(({ type }) => {
          const child = project.findEventsBasedObject(type);
          return child !== undefined && visit(child);
        }),
      );
    };
    return visit(object);
  }
}
