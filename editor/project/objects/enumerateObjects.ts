/** Lists the objects, groups and object types that a scope offers. */
import type {
  EventsFunctionsExtension,
  ObjectGroup,
  ObjectGroupsContainer,
  ObjectMetadata,
  ObjectsContainer,
  ObjectsContainersList,
  PlatformExtension,
  Project,
  vnObject,
} from '@core/library';
import { isDeprecatedSinceProjectCreation } from '../isDeprecatedSinceProjectCreation';
import { mapFor, mapVector } from '../mapFor';

/**
 * An object with the side it was found on. The flag is set by the listing according to the
 * container, not read from the object.
 */
export interface ObjectWithContext {
  object: vnObject;
  global: boolean;
}

export interface GroupWithContext {
  group: ObjectGroup;
  global: boolean;
}

export interface EnumeratedObjectMetadata {
  extension: PlatformExtension;
  objectMetadata: ObjectMetadata;
  type: string;
  name: string;
  fullName: string;
  description: string;
  iconFilename: string;
  category: string;
  assetStoreTag: string;
  isRenderedIn3D: boolean;
  tags: string[];
}

/**
 * A scope without separate globals passes null here, which gives an empty list.
 */
const listObjects = (container: ObjectsContainer | null, global: boolean): ObjectWithContext[] =>
  container?.objects.map((object) => ({ object, global })) ?? [];

const listGroups = (container: ObjectsContainer | null, global: boolean): GroupWithContext[] =>
  container ? enumerateGroups(container.getObjectGroups()).map((group) => ({ group, global })) : [];

export const enumerateGroups = (groups: ObjectGroupsContainer): ObjectGroup[] =>
  mapFor(0, groups.count(), (index) => groups.getAt(index));

/** The objects and groups of the scope itself come first, then the global ones. */
export function enumerateObjectsAndGroups(
  containersList: ObjectsContainersList,
  objectType?: string,
  requiredBehaviorTypes: readonly string[] = [],
): { allObjectsList: ObjectWithContext[]; allGroupsList: GroupWithContext[] } {
  // Order matters in this list: index 0 is taken as the global container and the last one as the
  // scope's own. With a scene's two containers, these are 0 and 1.
  const count = containersList.getObjectsContainersCount();
  if (count === 0) {
    console.error('Called enumerateObjectsAndGroups without any object container.');
    return { allObjectsList: [], allGroupsList: [] };
  }
  // This is only reported, and the listing goes on with the first and last containers. Of three,
  // the objects in the one at index 1 would be left out.
  if (count > 2) console.error('Called enumerateObjectsAndGroups with more than 2 object containers.');
  const own = containersList.getObjectsContainer(count - 1);
  const first = containersList.getObjectsContainer(0);
  // With a single container, first and last are the same one. Without this check its objects would
  // be listed twice, the second time as global.
  const globals = first === own ? null : first;

  // Asks by name over the whole list, not in the container the item came from, so two objects of
  // the same name get the same answer. An omitted or empty type lets all types through, and so
  // does an empty list of behaviors. Each required behavior type needs at least one behavior in
  // the object or group.
  const fits = (name: string, isGroup: boolean) =>
    (!objectType || containersList.getTypeOfObject(name) === objectType) &&
    requiredBehaviorTypes.every(
      (type) => containersList.getBehaviorNamesInObjectOrGroup(name, type, isGroup).size() > 0,
    );
  return {
    allObjectsList: [...listObjects(own, false), ...listObjects(globals, true)].filter(({ object }) =>
      fits(object.name, false),
    ),
    allGroupsList: [...listGroups(own, false), ...listGroups(globals, true)].filter(({ group }) =>
      fits(group.name, true),
    ),
  };
}

/** The types that can be created. Private ones are only offered inside their own extension. */
export function enumerateObjectTypes(
  project: Project,
  editedExtension: EventsFunctionsExtension | null,
): EnumeratedObjectMetadata[] {
  // The identity callback only turns the library's vector into an array. Deprecated extensions are
  // dropped before their types are described; hidden and private types go afterwards, since that
  // needs the metadata. When no extension is being edited, the name to compare with is undefined,
  // so private types are all left out.
  return mapVector(project.getCurrentPlatform().getAllPlatformExtensions(), (extension) => extension)
    .filter((extension) => !isDeprecatedSinceProjectCreation(project, extension))
    .flatMap((extension) =>
      extension
        .getExtensionObjectsTypes()
        .toJSArray()
        .map((type) => describeObjectType(extension, type)),
    )
    .filter(
      ({ extension, objectMetadata }) =>
        !objectMetadata.isHidden() &&
        (!objectMetadata.isPrivate() || extension.getName() === editedExtension?.getName()),
    );
}

/**
 * An empty category becomes General, so each type has one to be shown under. The tags are those of
 * the extension, so all its types share them.
 */
function describeObjectType(extension: PlatformExtension, type: string): EnumeratedObjectMetadata {
  const objectMetadata = extension.getObjectMetadata(type);
  return {
    extension,
    objectMetadata,
    type,
    name: objectMetadata.getName(),
    fullName: objectMetadata.getFullName(),
    description: objectMetadata.getDescription(),
    iconFilename: objectMetadata.getIconFilename(),
    category: objectMetadata.getCategory() || 'General',
    assetStoreTag: objectMetadata.getAssetStoreTag(),
    isRenderedIn3D: objectMetadata.isRenderedIn3D(),
    tags: extension.getTags().toJSArray(),
  };
}
