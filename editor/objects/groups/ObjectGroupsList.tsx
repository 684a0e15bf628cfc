/*
 * Shows object groups as a tree with a root for the local ones and, where the scope has them, a
 * root for the global ones above it. The rows are built again from the containers after each edit
 * of groups, and an effect compares them with the previous ones to reveal what is new. Menus,
 * shortcuts, renaming and dropping end up in the operations of `useGroupOperations`, while
 * selection, creation and editing are left to the host through the props.
 */
import type { ObjectGroup, ObjectGroupsContainer } from '@core/library';
import { useEditRevision } from '@editor/project/edits/useProjectEdits';
import { enumerateGroups } from '@editor/project/objects/enumerateObjects';
import type { ObjectsPlace } from '@editor/project/objects/objectEdits';
import { getObjectsListTitlesForScope } from '@editor/project/objects/objectsListTitles';
import type { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import { i18n, type MessageDescriptor, msg, t } from '@foundation/i18n';
import { AddIcon } from '@ui/icons/icons';
import type { MenuItemTemplate } from '@ui/menus/MenuItemTemplate';
import { makeRowMenuItem } from '@ui/tree/rowMenuItems';
import { TreePanel, type TreePanelHandle } from '@ui/tree/TreePanel';
import type { TreeDropPosition, TreeViewItem } from '@ui/tree/TreeViewItem';
import { useEffect, useMemo, useRef } from 'react';
import { useGroupOperations } from './internal/useGroupOperations';

export interface ObjectGroupsListProps {
  place: ObjectsPlace;
  projectScopedContainersAccessor: ProjectScopedContainersAccessor;
  selectedObjectGroup: ObjectGroup | null;
  onSelectObjectGroup(group: ObjectGroup | null): void;
  onCreateGroup(): void;
  onEditGroup(group: ObjectGroup): void;
  isListLocked?: boolean;
}

interface Row extends TreeViewItem {
  id: string;
  name: string;
  /**
   * Absent on roots and placeholders. The handlers below use this to tell them from rows that
   * stand for a group.
   */
  group?: ObjectGroup;
  children?: Row[];
}

const roots = {
  global: {
    id: 'global-groups',
    placeholderId: 'global-empty-placeholder',
    placeholder: msg('There is no global group yet.'),
  },
  local: {
    id: 'scene-groups',
    placeholderId: 'scene-empty-placeholder',
    placeholder: msg('Start by adding a new group.'),
  },
};

function makeRoot(kind: keyof typeof roots, title: MessageDescriptor, groups: ObjectGroupsContainer): Row {
  const { id, placeholderId, placeholder } = roots[kind];
  // Not the name: it changes, and a global group can share it with a local one.
  const rows = enumerateGroups(groups).map((group) => ({
    id: `group-item-${group.ptr}`,
    name: group.getName(),
    group,
  }));
  // An empty root still gets a child, which explains the list and, under the global root, serves
  // as a drop target.
  const children =
    rows.length > 0 ? rows : [{ id: placeholderId, name: i18n._(placeholder), isPlaceholder: true }];
  return { id, name: i18n._(title), isRoot: true, children };
}

const getRowId = (row: Row) => row.id;
const getRowName = (row: Row) => row.name;
const getRowChildren = (row: Row) => row.children ?? null;

/** The groups of a scene or a custom object, below the global ones. */
export function ObjectGroupsList(props: ObjectGroupsListProps) {
  const { projectScopedContainersAccessor: accessor, selectedObjectGroup: selected, isListLocked } = props;
  const operations = useGroupOperations(props.place, accessor);
  const { localGroups, globalGroups, isGlobal } = operations;
  const tree = useRef<TreePanelHandle>(null);
  // The containers stay the same objects when their groups change. This number is what makes the
  // memo below build the rows again.
  const revision = useEditRevision(['objectGroups']);

  const items = useMemo(() => {
    const titles = getObjectsListTitlesForScope(accessor.getScope());
    const local = makeRoot('local', titles.localScopeGroupsTitle, localGroups);
    // The global root needs both a container and a title for it; if either is absent, the local
    // root stands alone.
    return globalGroups && titles.higherScopeGroupsTitle
      ? [makeRoot('global', titles.higherScopeGroupsTitle, globalGroups), local]
      : [local];
  }, [accessor, localGroups, globalGroups, revision]);
  const rows = items.flatMap((root) => root.children ?? []);
  // Compares the group objects and not their names, since a local and a global group may have the
  // same one.
  const selectedRow = rows.find(({ group }) => group && group === selected);

  // A group that appears is brought into view, whoever added it.
  const knownIds = useRef<Set<string> | null>(null);
  // The last copy made here. It lets the effect start renaming for a duplicate but not for other
  // new groups.
  const duplicated = useRef<ObjectGroup | null>(null);
  useEffect(() => {
    const known = knownIds.current;
    // Replaced before the search, so that a new group is revealed once and not again on the next
    // change.
    knownIds.current = new Set(items.flatMap((root) => root.children?.map(getRowId) ?? []));
    for (const root of items) {
      const added = known && root.children?.find(({ id, group }) => group && !known.has(id));
      // Stops at the first new group. If ids a and b were known and c and d have appeared, c is
      // the one revealed.
      if (added) return tree.current?.reveal(added.id, { rename: added.group === duplicated.current });
    }
  }, [items]);

  function duplicate(group: ObjectGroup): void {
    duplicated.current = operations.duplicate(group);
    // Selects the copy, so that a following shortcut or drop applies to it and not to its source.
    props.onSelectObjectGroup(duplicated.current);
  }

  function buildMenuTemplate(row: Row): MenuItemTemplate[] {
    const { group } = row;
    if (!group) return [];
    // A locked list still lets a group be opened from the menu; what would change the list is
    // disabled.
    const enabled = !isListLocked;
    return [
      makeRowMenuItem('duplicate', () => duplicate(group), { enabled }),
      { type: 'separator' },
      { label: t('Edit group'), click: () => props.onEditGroup(group) },
      { type: 'separator' },
      makeRowMenuItem('rename', () => tree.current?.reveal(row.id, { rename: true }), { enabled }),
      {
        label: t('Set as global group'),
        visible: !!globalGroups,
        enabled: enabled && !isGlobal(group),
        // Gives no position, unlike a drop on the global groups.
        click: () => operations.setAsGlobal(group),
      },
      makeRowMenuItem('delete', () => operations.remove(group), { enabled }),
      { type: 'separator' },
      { label: t('Add a new group...'), enabled, click: props.onCreateGroup },
    ];
  }

  function canMoveSelectionTo({ id, group }: Row): boolean {
    if (!selected || isListLocked) return false;
    // A local group can go among local or global ones, but a global group can't be dropped on a
    // local one.
    if (group) return isGlobal(group) || !isGlobal(selected);
    // This placeholder is there when no global group exists, so a drop on it makes the selected
    // group the first. Roots and the local placeholder refuse the drop.
    return id === roots.global.placeholderId;
  }

  function moveSelectionTo({ group }: Row, position: TreeDropPosition): void {
    if (!selected) return;
    const isAfter = position === 'after';
    // `canMoveSelectionTo` has let just one kind of row without a group through, the global
    // placeholder, hence position 0.
    if (!group) void operations.setAsGlobal(selected, 0);
    else if (isGlobal(group) === isGlobal(selected)) operations.move(selected, group, isAfter);
    else void operations.setAsGlobal(selected, globalGroups?.getPosition(group.getName()));
  }

  const addButton = {
    id: 'add-new-group-button',
    icon: <AddIcon />,
    label: msg('Add a new group'),
    enabled: !isListLocked,
    click: props.onCreateGroup,
  };

  return (
    <TreePanel
      ref={tree}
      id="objects-groups-list"
      aria-label={t('Object Groups')}
      searchPlaceholder={msg('Search object groups')}
      items={items}
      getItemId={getRowId}
      getItemName={getRowName}
      getItemChildren={getRowChildren}
      getItemRightButton={({ id }) => (id === roots.local.id ? addButton : null)}
      buildMenuTemplate={buildMenuTemplate}
      shouldHideMenuIcon={({ group }) => !group}
      selectedItems={selectedRow ? [selectedRow] : []}
      multiSelect={false}
      shouldSelectUponContextMenuOpening
      onSelectItems={([row]) => props.onSelectObjectGroup(row?.group ?? null)}
      onEditItem={({ group }) => group && props.onEditGroup(group)}
      getShortcuts={() =>
        selected && !isListLocked
          ? { onDelete: () => void operations.remove(selected), onDuplicate: () => duplicate(selected) }
          : {}
      }
      canRenameItem={() => !isListLocked}
      onRenameItem={({ group }, name) => group && operations.rename(group, name)}
      canMoveSelectionToItem={canMoveSelectionTo}
      onMoveSelectionToItem={moveSelectionTo}
      dragAndDropType="VN_GROUP_WITH_CONTEXT"
      initiallyOpenedNodeIds={[roots.local.id, ...(globalGroups?.count() ? [roots.global.id] : [])]}
      enableStickyAncestors
    />
  );
}
