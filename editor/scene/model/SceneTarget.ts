import type {
  EventsBasedObject,
  EventsBasedObjectVariant,
  EventsFunctionsExtension,
  ExternalLayout,
  InitialInstancesContainer,
  LayersContainer,
  Layout,
  ObjectsContainer,
  Project,
  vnObject,
} from '@core/library';
import { Rectangle } from '@editor/geometry/Rectangle';
import { isNamedVariant } from '@editor/project/edits/EditTarget';
import { getObjectByName } from '@editor/project/objects/getObjectByName';

/** What a scene editor edits: a scene, an external layout or a variant of a custom object. Also the place of its edits. */
export interface SceneTarget {
  project: Project;
  /** For an external layout, the scene that it is associated with; null for a variant. */
  layout: Layout | null;
  externalLayout: ExternalLayout | null;
  eventsFunctionsExtension: EventsFunctionsExtension | null;
  eventsBasedObject: EventsBasedObject | null;
  eventsBasedObjectVariant: EventsBasedObjectVariant | null;
  /** Null for a variant. */
  globalObjectsContainer: ObjectsContainer | null;
  objectsContainer: ObjectsContainer;
  layersContainer: LayersContainer;
  initialInstances: InitialInstancesContainer;
}

export const makeLayoutTarget = (
  project: Project,
  layout: Layout,
  externalLayout: ExternalLayout | null = null,
): SceneTarget => ({
  project,
  layout,
  externalLayout,
  eventsFunctionsExtension: null,
  eventsBasedObject: null,
  eventsBasedObjectVariant: null,
  globalObjectsContainer: project.getObjects(),
  objectsContainer: layout.getObjects(),
  layersContainer: layout.getLayers(),
  initialInstances: (externalLayout ?? layout).getInitialInstances(),
});

export const makeVariantTarget = (
  project: Project,
  eventsFunctionsExtension: EventsFunctionsExtension,
  eventsBasedObject: EventsBasedObject,
  variant: EventsBasedObjectVariant,
): SceneTarget => ({
  project,
  layout: null,
  externalLayout: null,
  eventsFunctionsExtension,
  eventsBasedObject,
  eventsBasedObjectVariant: variant,
  globalObjectsContainer: null,
  objectsContainer: variant.getObjects(),
  layersContainer: variant.getLayers(),
  initialInstances: variant.getInitialInstances(),
});

/** The game window, or the area of a variant. */
export function getReferenceArea({ project, eventsBasedObjectVariant: variant }: SceneTarget): Rectangle {
  return variant
    ? new Rectangle(
        variant.getAreaMinX(),
        variant.getAreaMinY(),
        variant.getAreaMaxX(),
        variant.getAreaMaxY(),
      )
    : new Rectangle(0, 0, project.getGameResolutionWidth(), project.getGameResolutionHeight());
}

export const getAssociatedEditorSettings = (target: SceneTarget) =>
  (target.eventsBasedObjectVariant ?? target.externalLayout ?? target.layout)!.getAssociatedEditorSettings();

/** Only the default variant may change which objects, groups, behaviors and variables there are. */
export const areListsLocked = (target: SceneTarget): boolean => isNamedVariant(target);

export const findObject = (target: SceneTarget, name: string): vnObject | null =>
  getObjectByName(target.globalObjectsContainer, target.objectsContainer, name);

export const getObjectMetadata = ({ project }: SceneTarget, object: vnObject) =>
  vn.MetadataProvider.getObjectMetadata(project.getCurrentPlatform(), object.getType());

export function is3DObject(target: SceneTarget, objectName: string): boolean {
  const object = findObject(target, objectName);
  return !!object && getObjectMetadata(target, object).isRenderedIn3D();
}
