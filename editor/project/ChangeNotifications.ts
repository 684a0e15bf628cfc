import type {
  EventsBasedObject,
  EventsFunction,
  ExternalEvents,
  ExternalLayout,
  Layout,
  vnObject,
} from '@core/library';

/** The list that a change is about: that of a scene, or of one variant of a custom object. */
export interface ChangedPlace {
  scene?: Layout | null;
  eventsBasedObject?: EventsBasedObject | null;
  /** Empty for the default variant. */
  variantName?: string | null;
}

/**
 * What an editor changes may be on screen in others. Code that makes such a change notifies the main frame, which calls
 * the operation of the same name on every open editor. An editor implements those that can concern it, and looks at the
 * arguments to see whether they do.
 */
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
  onWillDeleteObject(deletion: ChangedPlace & { objectName: string }): void;
  onExtensionsModifiedOutsideEditor(changes: {
    extensionNames: string[];
    needsCodeRegeneration: boolean;
    deleted: boolean;
  }): void;
}
