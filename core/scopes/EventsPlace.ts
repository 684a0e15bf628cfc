import type { EventsBasedBehavior } from '../events/extensions/EventsBasedBehavior';
import type { EventsBasedObject } from '../events/extensions/EventsBasedObject';
import type { EventsFunction } from '../events/extensions/EventsFunction';
import type { EventsFunctionsExtension } from '../events/extensions/EventsFunctionsExtension';
import type { ExternalEvents } from '../project/ExternalEvents';
import type { Layout } from '../project/Layout';
import type { Project } from '../project/Project';

/** The items of a project that events belong to. */
export interface EventsPlace {
  readonly project: Project;
  /** For external events: the scene they are associated with, if it is there. */
  readonly layout?: Layout;
  readonly externalEvents?: ExternalEvents;
  readonly extension?: EventsFunctionsExtension;
  /** The function's owner; neither for the free functions of an extension. */
  readonly behavior?: EventsBasedBehavior;
  readonly object?: EventsBasedObject;
  readonly eventsFunction?: EventsFunction;
}

export type FunctionPlace = EventsPlace & Required<Pick<EventsPlace, 'extension' | 'eventsFunction'>>;
