/*
 * Reports changes that have already been made to scenes, custom objects and extensions, by turning
 * what callers know into targets for `edit`. A callback hands its scene or custom object to a
 * reporter, which resolves it into an `EditPlace` of the open project; the callback then builds
 * the target from that place. Reports from the editors' own code carry the origin 'user', those
 * from outside of them 'tool'. Nothing is kept between calls.
 */
import type {
  EventsBasedObject,
  EventsFunction,
  ExternalEvents,
  ExternalLayout,
  Layout,
  Project,
  vnObject,
} from '@core/library';
import type { EditPlace, EditTarget } from './edits/EditTarget';
import { edit } from './edits/edit';

/** The list that a change is about: that of a scene, or of one variant of a custom object. */
export interface ChangedPlace {
  scene?: Layout | null;
  eventsBasedObject?: EventsBasedObject | null;
  /** Empty for the default variant. */
  variantName?: string | null;
}

/** For code that has changed the project and knows a place rather than a container. Each reports an `edit`. */
export interface ChangeNotifications {
  onSceneObjectEdited(
    scene: Layout,
    objectWithContext: { object: vnObject; global: boolean },
    hasResourceChanged: boolean,
  ): void;
  onSceneObjectsDeleted(scene: Layout): void;
  onEventsBasedObjectChildrenEdited(
    eventsBasedObject: EventsBasedObject,
    options?: { editedObject?: vnObject; hasResourceChanged?: boolean },
  ): void;

  // These come from outside of the editors: the chat's assistant, the command line, another program.

  onSceneEventsModifiedOutsideEditor(changes: {
    /** One of these three is set. */
    scene?: Layout | null;
    externalEvents?: ExternalEvents | null;
    eventsFunction?: EventsFunction | null;
    extensionName?: string | null;
    newOrChangedAiGeneratedEventIds: Set<string>;
  }): void;
  onInstancesModifiedOutsideEditor(changes: ChangedPlace & { externalLayout?: ExternalLayout | null }): void;
  onObjectsModifiedOutsideEditor(changes: ChangedPlace & { isNewObjectTypeUsed: boolean }): void;
  onObjectGroupsModifiedOutsideEditor(changes: ChangedPlace): void;
  onEffectsModifiedOutsideEditor(): void;
  onExtensionsModifiedOutsideEditor(changes: {
    extensionNames: string[];
    needsCodeRegeneration: boolean;
    deleted: boolean;
  }): void;
}

/**
 * The variant is looked up by name only if the custom object has one so named; an empty or unknown
 * name gives the default variant. Without a custom object, `variantName` has no effect: `{ scene,
 * variantName: 'Dark' }` leaves `eventsBasedObjectVariant` undefined.
 */
function toEditPlace(project: Project, { scene, eventsBasedObject, variantName }: ChangedPlace): EditPlace {
  const variants = eventsBasedObject?.getVariants();
  const eventsBasedObjectVariant =
    variantName && variants?.hasVariantNamed(variantName)
      ? variants.getVariant(variantName)
      : eventsBasedObject?.getDefaultVariant();
  return { project, layout: scene, eventsBasedObject, eventsBasedObjectVariant };
}

/** Without an open project, they do nothing. */
export function makeChangeNotifications(getProject: () => Project | null): ChangeNotifications {
  const reporter =
    (origin: 'user' | 'tool') =>
    (changed: ChangedPlace, getTarget: (place: EditPlace) => EditTarget | undefined): void => {
      // Asked for at the time of the report, so that callbacks made once go on working when
      // another project is opened.
      const project = getProject();
      const target = project && getTarget(toEditPlace(project, changed));
      // The change is `undefined` because it has been made before; `edit` only has to take note of
      // it. There is no target if no list was found.
      if (target) edit(target, undefined, { origin });
    };
  const [byUser, byTool] = [reporter('user'), reporter('tool')];
  return {
    onSceneObjectEdited: (scene, { object }, hasResourceChanged) =>
      byUser({ scene }, (place) => ({ kind: 'objects', place, object, hasResourceChanged })),
    // Without an `object`, the target stands for the whole list of objects.
    onSceneObjectsDeleted: (scene) => byUser({ scene }, (place) => ({ kind: 'objects', place })),
    onEventsBasedObjectChildrenEdited: (eventsBasedObject, { editedObject, hasResourceChanged } = {}) =>
      byUser({ eventsBasedObject }, (place) => ({
        kind: 'objects',
        place,
        object: editedObject,
        hasResourceChanged,
      })),

    onSceneEventsModifiedOutsideEditor: ({
      scene,
      externalEvents,
      eventsFunction,
      newOrChangedAiGeneratedEventIds,
    }) =>
      byTool({ scene }, (place) => {
        // A function's events come before external events, and those before the scene's. If all
        // three are missing, the result is undefined and nothing is reported.
        const events = (eventsFunction ?? externalEvents ?? scene)?.getEvents();
        const eventsPlace = { ...place, externalEvents, eventsFunction };
        return events && { kind: 'events', place: eventsPlace, events, newOrChangedAiGeneratedEventIds };
      }),
    onInstancesModifiedOutsideEditor: ({ externalLayout, ...changed }) =>
      byTool(changed, (place) => {
        // The most specific list wins: with scene Shore and external layout Cave, the instances
        // are Cave's, while the place still names Shore as its layout.
        const instances = (
          externalLayout ??
          place.eventsBasedObjectVariant ??
          place.layout
        )?.getInitialInstances();
        return instances && { kind: 'instances', place: { ...place, externalLayout }, instances };
      }),
    onObjectsModifiedOutsideEditor: (changed) =>
      byTool(changed, (place) => ({ kind: 'objects', place, isNewTypeUsed: changed.isNewObjectTypeUsed })),
    onObjectGroupsModifiedOutsideEditor: (changed) =>
      byTool(changed, (place) => ({ kind: 'objectGroups', place })),
    // The caller says nothing about which effects changed, so no layer is named and a new type is
    // assumed.
    onEffectsModifiedOutsideEditor: () =>
      byTool({}, (place) => ({ kind: 'layers', place, isNewTypeUsed: true })),
    // The fields are spread into the target as they are, so their names have to match those of the
    // 'extensions' details.
    onExtensionsModifiedOutsideEditor: (changes) =>
      byTool({}, (place) => ({ kind: 'extensions', place, ...changes })),
  };
}
