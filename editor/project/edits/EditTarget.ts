import type {
  EventsBasedBehavior,
  EventsBasedObject,
  EventsBasedObjectVariant,
  EventsFunction,
  EventsFunctionsExtension,
  EventsList,
  ExternalEvents,
  ExternalLayout,
  InitialInstancesContainer,
  Layer,
  Layout,
  ObjectGroup,
  Project,
  VariablesContainer,
  vnObject,
} from '@core/library';

/** Where an edit happens. An editor's scope is a place; `{ project }` alone stands for what is global. */
export interface EditPlace {
  project: Project;
  layout?: Layout | null;
  externalLayout?: ExternalLayout | null;
  externalEvents?: ExternalEvents | null;
  eventsFunctionsExtension?: EventsFunctionsExtension | null;
  eventsBasedBehavior?: EventsBasedBehavior | null;
  eventsBasedObject?: EventsBasedObject | null;
  eventsBasedObjectVariant?: EventsBasedObjectVariant | null;
  eventsFunction?: EventsFunction | null;
}

/** Whether it is a variant of a custom object other than the default one, which the events are written for. */
export const isNamedVariant = ({
  eventsBasedObject,
  eventsBasedObjectVariant: variant,
}: EditPlace): boolean =>
  !!eventsBasedObject && !!variant && variant !== eventsBasedObject.getDefaultVariant();

/** What each kind of edit says about itself. An optional item is left out when the list changed, or several items did. */
interface EditDetails {
  instances: { instances: InitialInstancesContainer };
  events: { events: EventsList; newOrChangedAiGeneratedEventIds?: ReadonlySet<string> };
  variables: { variables: VariablesContainer };
  /** An object with its behaviors and effects, or the objects of the place with their folders. */
  objects: {
    object?: vnObject;
    hasResourceChanged?: boolean;
    /**
     * A type of object, behavior or effect that running games may have no code for; also when a behavior goes, which their
     * code may still use.
     */
    isNewTypeUsed?: boolean;
  };
  objectGroups: { group?: ObjectGroup };
  layers: { layer?: Layer; isNewTypeUsed?: boolean };
  /** Those named may have another file. */
  resources: { resourceNames?: readonly string[] };
  /** The settings of the place itself: of the project, a scene, an external layout… */
  properties: { hasResourceChanged?: boolean };
  /** Scenes, external events, external layouts and tests were added, renamed, moved or deleted. */
  projectItems: { deleted?: boolean };
  /**
   * What extensions declare: their functions, behaviors, objects and properties. Their events are `events`. With
   * `needsCodeRegeneration`, they are declared again before the user goes on.
   */
  extensions: { extensionNames: readonly string[]; needsCodeRegeneration?: boolean; deleted?: boolean };
  /** The labels, descriptions and sentence of a function: only its form shows them, until it is declared again. */
  functionTexts: { extensionNames: readonly string[] };
  test: { testName: string };
  /** Stored with the project, but no game depends on it: the grid, the previewed scene, locked layers. */
  editorSettings: unknown;
}

export type EditKind = keyof EditDetails;

export type EditTarget<Kind extends EditKind = EditKind> = {
  [Each in Kind]: { kind: Each; place: EditPlace } & EditDetails[Each];
}[Kind];

/** The targets that can have an undo history. */
export type UndoableTarget = EditTarget<'instances' | 'events' | 'variables'>;

export function getUndoableContainer(target: UndoableTarget) {
  if (target.kind === 'instances') return target.instances;
  return target.kind === 'events' ? target.events : target.variables;
}

/** The object of the core library that an edit changes, if the target names a single one. */
export function getEditSubject(target: EditTarget): object | undefined {
  switch (target.kind) {
    case 'instances':
    case 'events':
    case 'variables':
      return getUndoableContainer(target);
    case 'objects':
      return target.object;
    case 'objectGroups':
      return target.group;
    case 'layers':
      return target.layer;
    default:
      return undefined;
  }
}
