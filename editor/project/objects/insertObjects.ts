/** New objects, from scratch or as copies. */
import type { ObjectFolderOrObject, Project, vnObject } from '@core/library';
import { SafeExtractor } from '@foundation/SafeExtractor';
import type { EditPlace } from '../edits/EditTarget';
import { edit } from '../edits/edit';
import { getItemsInside, type NodePlace } from '../folders';
import { FolderClipboard } from '../lists/FolderClipboard';
import type { ProjectScopedContainersAccessor } from '../scope/ProjectScopedContainersAccessor';
import { serializeToJSObject, unserializeFromJSObject } from '../serialization/serialization';
import { followObjectList, getValidatedObjectOrGroupName, type ObjectsPlace } from './objectEdits';

/**
 * Keyed by object type. Types that aren't listed give undefined, which the lookup below replaces.
 */
const defaultNames: Partial<Record<string, string>> = {
  Sprite: 'NewSprite',
  'TiledSpriteObject::TiledSprite': 'NewTiledSprite',
  'ParticleSystem::ParticleEmitter': 'NewParticlesEmitter',
  'PanelSpriteObject::PanelSprite': 'NewPanelSprite',
  'PrimitiveDrawing::Drawer': 'NewShapePainter',
  'TextObject::Text': 'NewText',
  'BBText::BBText': 'NewBBText',
  'BitmapText::BitmapTextObject': 'NewBitmapText',
  'TextEntryObject::TextEntry': 'NewTextEntry',
  'TileMap::SimpleTileMap': 'NewTileMap',
  'TileMap::TileMap': 'NewExternalTileMap',
  'TileMap::CollisionMask': 'NewExternalTileMapMask',
  'MyDummyExtension::DummyObject': 'NewDummyObject',
  'Lighting::LightObject': 'NewLight',
  'TextInput::TextInputObject': 'NewTextInput',
  'Scene3D::Model3DObject': 'New3DModel',
  'Scene3D::Cube3DObject': 'New3DBox',
  'SpineObject::SpineObject': 'NewSpine',
  'Video::VideoObject': 'NewVideo',
};

/**
 * A custom object is looked up first: with the default name Button it gives NewButton, and with an
 * empty one its own name is used after New. The result may already be taken; insertObject makes it
 * unique.
 */
export function getDefaultObjectName(project: Project, type: string): string {
  const customObject = project.findEventsBasedObject(type);
  if (customObject) return `New${customObject.getDefaultName() || customObject.getName()}`;
  return defaultNames[type] ?? 'NewObject';
}

/** Whether a child of that type would make the edited custom object contain itself. */
export function wouldContainItself({ project, eventsBasedObject }: EditPlace, type: string): boolean {
  // Types that aren't custom objects find nothing here, and places other than custom objects have
  // no eventsBasedObject. Both give false without asking the dependency finder.
  const child = project.findEventsBasedObject(type);
  return (
    !!child &&
    !!eventsBasedObject &&
    vn.EventsBasedObjectDependencyFinder.isDependentFromEventsBasedObject(project, child, eventsBasedObject)
  );
}

/**
 * What insertObject needs to create an object. The name is only a wish, and may be changed to one
 * that is free.
 */
export interface NewObject {
  name: string;
  type: string;
  /** Its serialized form. Without one, it has the defaults of its type. */
  object?: object;
}

/** Gives it the closest valid name. Returns null when it is damaged, or can't be used there. */
export function insertObject(
  place: ObjectsPlace,
  accessor: ProjectScopedContainersAccessor,
  { name: wantedName, type, object: record }: NewObject,
  { folder, position }: NodePlace<ObjectFolderOrObject>,
  onDamaged?: (error: unknown) => void,
): ObjectFolderOrObject | null {
  // Refused before anything is inserted, so the project stays as it was and onDamaged isn't
  // called.
  if (wouldContainItself(place, type)) return null;
  const { project, globalObjectsContainer: globals } = place;
  // The target folder decides where the object goes: the global root folder or any folder below it
  // means the global container, even when the place is a scene.
  const isAmongGlobals =
    !!globals && (folder === globals.rootFolder || folder.isADescendantOf(globals.rootFolder));
  const container = isAmongGlobals ? globals : place.objectsContainer;
  // Without a scene, that is the place's own container.
  const global = container === project.getObjects();
  // Must come before the insertion, or the new object would itself occupy the name. For a global
  // object, names used in the scenes are avoided as well.
  const name = getValidatedObjectOrGroupName(accessor, wantedName, { global });
  const object = container.insertNewObjectInFolder(project, type, name, folder, position);
  if (record) {
    try {
      // The later properties win over those in the record, so a copy of Crab that was given the
      // name Crab2 isn't turned back into Crab by its own data.
      unserializeFromJSObject(object, { ...record, name, type }, 'unserializeFrom', project);
    } catch (error) {
      console.warn(`"${wantedName}" can't be read, and was left out.`, error);
      onDamaged?.(error);
      // The object was inserted before its record was read, so a failure has to take it out again.
      container.removeObject(name);
      return null;
    }
    // The record may carry the identifier of the object it was copied from, and two objects must
    // not share one.
    object.resetPersistentUuid();
  }
  // The node is read back by its index, so the position must be the one at which the insertion
  // really put it.
  return folder.getChildAt(position);
}

export interface AddedObjects {
  /** Without those that are inside of new folders. */
  nodes: ObjectFolderOrObject[];
  /**
   * All added objects, including those inside of new folders.
   */
  objects: vnObject[];
}

/** The edit in which `insert` adds objects and folders. */
export function editNewObjects(place: ObjectsPlace, insert: () => ObjectFolderOrObject[]): AddedObjects {
  // Runs before the edit is reported, because the report needs to know which types were added.
  // When nothing was inserted, there is no edit.
  const nodes = insert();
  const objects = getItemsInside(nodes);
  if (nodes.length > 0) {
    const isNewTypeUsed = isAnyTypeNew(place.project, objects);
    edit({ kind: 'objects', place, isNewTypeUsed }, () => followObjectList(place));
  }
  return { nodes, objects };
}

/** Whether one of the objects has a type, a behavior or an effect that running games may have no code for. */
function isAnyTypeNew(project: Project, objects: readonly vnObject[]): boolean {
  // The new objects are already in the containers searched below. Unless they were skipped, they
  // would count as earlier uses of their own types.
  const added = new Set(objects);
  // Types are struck out as other objects turn out to use them. Adding a Sprite and a text to a
  // project that only has sprites leaves the text type, so the answer is true. Only global and
  // scene objects are searched.
  const unseen = new Set(objects.flatMap(getUsedTypes));
  for (const { objects: others } of [
    project.getObjects(),
    ...project.layouts.map((each) => each.getObjects()),
  ])
    for (const other of others) {
      // Everything was seen before, so the remaining objects needn't be read.
      if (unseen.size === 0) return false;
      if (!added.has(other)) for (const type of getUsedTypes(other)) unseen.delete(type);
    }
  return unseen.size > 0;
}

/**
 * Object, behavior and effect types share one list, as the check treats them alike.
 */
const getUsedTypes = (object: vnObject): string[] => [
  object.type,
  ...[...object.behaviors.values()].map((behavior) => behavior.getTypeName()),
  ...object.effects.effects.map((effect) => effect.getEffectType()),
];

export interface CopiedObject extends Required<NewObject> {
  kind: 'object';
}

export const objectsClipboard = new FolderClipboard<ObjectFolderOrObject, CopiedObject>({
  clipboardKind: 'ObjectFolderOrObjects',
  singleItem: { kind: 'Object' },
  // Serialized at the time of copying, so later changes to the object, or its removal, don't
  // affect what is pasted.
  copyItem: (object) => ({
    kind: 'object',
    name: object.getName(),
    type: object.getType(),
    object: serializeToJSObject(object) as object,
  }),
  // Data without a type or without a serialized object is rejected with null.
  readItem(data, name) {
    const type = SafeExtractor.extractStringProperty(data, 'type');
    const object = SafeExtractor.extractObjectProperty(data, 'object');
    return type && object ? { kind: 'object', name, type, object } : null;
  },
});
