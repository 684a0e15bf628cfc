/** The rows of the instruction editor's "Objects" tab. */
import type {
  ObjectConfiguration,
  ObjectFolderOrObject,
  ObjectsContainersList,
  vnObject,
} from '@core/library';
import { mapFor } from '@editor/project/mapFor';
import { enumerateGroups } from '@editor/project/objects/enumerateObjects';
import type { EventsScope } from '@editor/project/scope/EventsScope';
import { t } from '@foundation/i18n';
import type { SelectorTreeItem } from '@ui/tree/SelectorTreeItem';
import { Boxes, Folder } from 'lucide-react';

export interface ObjectChoice {
  objectName: string;
}

type Item = SelectorTreeItem<ObjectChoice>;

/** For the scope's own container, then for the one above it. */
function getTitles(scope: EventsScope): { objects: string; groups: string }[] {
  const parameters = { objects: t('Parameters'), groups: t('Groups') };
  if (scope.eventsBasedObject)
    return [parameters, { objects: t("Object's children"), groups: t("Object's children groups") }];
  if (scope.eventsBasedBehavior) return [{ ...parameters, objects: t('Attached object') }];
  if (scope.eventsFunction) return [parameters];
  const global = { objects: t('Global objects'), groups: t('Global groups') };
  return scope.layout ? [{ objects: t('Scene objects'), groups: t('Scene groups') }, global] : [global];
}

export function getNoObjectsMessage(scope: EventsScope): string {
  if (scope.eventsBasedObject)
    return t(
      'There are no objects. Objects will appear if you add some as parameter or add children to the object.',
    );
  if (scope.eventsBasedBehavior) return '';
  if (scope.eventsFunction)
    return t('There are no objects. Objects will appear if you add some as parameters.');
  return t(
    'There is no object in your game or in this scene. Start by adding an new object in the scene editor, using the objects list.',
  );
}

interface ObjectTreeOptions {
  scope: EventsScope;
  objects: ObjectsContainersList;
  getThumbnail: (configuration: ObjectConfiguration) => string;
  /** Lets a search for an object also find its groups. */
  showGroupMembers: boolean;
}

/** Sections without anything in them are left out. */
export function getObjectTreeItems({
  scope,
  objects,
  getThumbnail,
  showGroupMembers,
}: ObjectTreeOptions): Item[] {
  const getObjectItem = (object: vnObject, idPrefix = 'object'): Item => {
    const objectName = object.getName();
    return {
      id: `${idPrefix}-${object.ptr}`,
      name: objectName,
      thumbnail: () => getThumbnail(object.getConfiguration()),
      dataset: { objectName },
      choice: { objectName },
    };
  };
  const getFolderItems = (folder: ObjectFolderOrObject): Item[] =>
    mapFor(0, folder.getChildrenCount(), (index) => {
      const child = folder.getChildAt(index);
      if (!child.isFolder()) return getObjectItem(child.getObject());
      return {
        id: `object-folder-${child.ptr}`,
        name: child.getFolderName(),
        icon: Folder,
        dataset: { folderName: child.getFolderName() },
        openIfSearchMatches: true,
        children: getFolderItems(child),
      };
    });

  const count = objects.getObjectsContainersCount();
  const sections = getTitles(scope)
    .slice(0, count)
    .map((titles, level) => ({
      titles,
      id: level === 0 ? 'local' : 'higher-scope',
      container: objects.getObjectsContainer(count - 1 - level),
    }));
  const toRoot = (id: string, name: string, children: Item[]): Item[] =>
    children.length > 0 ? [{ id, htmlId: id, name, isRoot: true, openIfSearchMatches: true, children }] : [];

  return [
    ...sections.flatMap(({ id, titles, container }) =>
      toRoot(`${id}-objects`, titles.objects, getFolderItems(container.getRootFolder())),
    ),
    ...sections.flatMap(({ id, titles, container }) => {
      const groups = enumerateGroups(container.getObjectGroups()).map((group): Item => {
        const [groupName, groupId] = [group.getName(), `group-${group.ptr}`];
        return {
          id: groupId,
          name: groupName,
          icon: Boxes,
          dataset: { groupName },
          choice: { objectName: groupName },
          children: showGroupMembers
            ? objects.findObjects(groupName).map((object) => getObjectItem(object, groupId))
            : undefined,
        };
      });
      return toRoot(`${id}-groups`, titles.groups, groups);
    }),
  ];
}

export const getAllParentIds = (items: readonly SelectorTreeItem<unknown>[]): string[] =>
  items.flatMap(({ id, children }) => (children ? [id, ...getAllParentIds(children)] : []));
