import type {
  EventsBasedBehavior,
  EventsBasedObject,
  EventsFunction,
  EventsFunctionsExtension,
  ExternalEvents,
  ExternalLayout,
  Layout,
  Project,
} from '@core/library';

/** The project items whose logic is being edited. It only refers to them and owns nothing. */
export interface EventsScope {
  readonly project: Project;
  /** For external events, their associated scene. */
  readonly layout?: Layout | null;
  readonly externalEvents?: ExternalEvents | null;
  readonly externalLayout?: ExternalLayout | null;
  readonly eventsFunctionsExtension?: EventsFunctionsExtension | null;
  readonly eventsBasedBehavior?: EventsBasedBehavior | null;
  readonly eventsBasedObject?: EventsBasedObject | null;
  readonly eventsFunction?: EventsFunction | null;
}
