import { getPropertyLists } from '@editor/extensions/edits/properties';
import { useEditRevision } from '@editor/project/edits/useProjectEdits';
import { canMoveNodesTo, getDropPlace } from '@editor/project/folders';
import { InAppTutorialContext } from '@editor/project/InAppTutorialContext';
import type { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import { useStableCallbacks } from '@foundation/hooks/useStableCallback';
import { msg, t } from '@foundation/i18n';
import Tooltip from '@mui/material/Tooltip';
import { ErrorBoundary } from '@ui/errors/ErrorBoundary';
import { AddIcon, VisibilityOffIcon } from '@ui/icons/icons';
import { BackgroundSurface } from '@ui/layout/BackgroundSurface';
import { TreePanel, type TreePanelHandle } from '@ui/tree/TreePanel';
import type { TreeDropPosition } from '@ui/tree/TreeViewItem';
import { type Ref, useContext, useImperativeHandle, useMemo, useRef, useState } from 'react';
import {
  configurationRowId,
  flattenRows,
  getRowId,
  makePropertyRows,
  type PropertyRow,
  type RowTarget,
} from './internal/propertyRows';
import { usePropertyListActions } from './internal/usePropertyListActions';

export interface SelectedProperty {
  propertyName: string;
  isSharedProperties: boolean;
}

export type PropertyListEditorHandle = {
  focusSearchBar(): void;
  setSelectedProperty(name: string, isSharedProperties: boolean): void;
  getSelectedProperty(): SelectedProperty | null;
};

interface PropertyListEditorProps {
  ref?: Ref<PropertyListEditorHandle>;
  projectScopedContainersAccessor: ProjectScopedContainersAccessor;
  onOpenConfiguration(): void;
  onOpenProperty(name: string, isSharedProperties: boolean): void;
}

/** The properties of the scope's custom behavior or object, in their folders. */
export function PropertyListEditor(props: PropertyListEditorProps) {
  const revision = useEditRevision(['extensions']);
  const { eventsBasedBehavior, eventsBasedObject } = props.projectScopedContainersAccessor.getScope();
  const entity = eventsBasedBehavior ?? eventsBasedObject;
  return (
    <ErrorBoundary componentTitle={t('Property list editor')} scope="property-list-editor">
      {entity?.isAlive && <PropertyTree key={entity.ptr} {...props} revision={revision} />}
    </ErrorBoundary>
  );
}

const getId = (row: PropertyRow) => row.id;
const getName = (row: PropertyRow) => row.name;
const getChildren = (row: PropertyRow) => row.children ?? null;
const getIcon = (row: PropertyRow) => row.icon;
/** The folder or property of the row: what can be renamed, moved and deleted. */
const getItem = (row?: PropertyRow) => (row?.isRoot ? undefined : row?.target);
const getProperty = ({ target }: PropertyRow) =>
  target?.node.isAlive && !target.node.isFolder() ? target.node.getProperty() : null;

function getDataset(row: PropertyRow): Record<string, string> | null {
  const item = getItem(row);
  return item
    ? {
        [row.children ? 'folderName' : 'propertyName']: row.name,
        isSharedProperties: String(item.list.isShared),
      }
    : null;
}

function getHtmlId(row: PropertyRow, index: number): string | null {
  const item = getItem(row);
  if (!item) return row.id;
  return row.children ? null : `${item.list.isShared ? 'shared-' : ''}property-item-${index}`;
}

const renderHiddenMark = (row: PropertyRow) =>
  getProperty(row)?.isHidden() && (
    <Tooltip title={t("This property won't be visible in the editor.")}>
      <VisibilityOffIcon fontSize="small" color="disabled" />
    </Tooltip>
  );

function PropertyTree({
  ref,
  projectScopedContainersAccessor: accessor,
  revision,
  ...props
}: PropertyListEditorProps & { revision: number }) {
  const { currentlyRunningInAppTutorial } = useContext(InAppTutorialContext);
  const tree = useRef<TreePanelHandle>(null);
  const [selectedId, setSelectedId] = useState<string | null>(null);
  const items = useMemo(() => makePropertyRows(getPropertyLists(accessor)), [accessor, revision]);
  const rows = flattenRows(items);
  const selectedRow = rows.find(({ id }) => id === selectedId);
  const selected = getItem(selectedRow);

  function reveal(target: RowTarget, options?: { rename: boolean }): void {
    const id = getRowId(target);
    setSelectedId(id);
    tree.current?.reveal(id, options);
  }
  const showProperty = ({ list, node }: RowTarget) =>
    props.onOpenProperty(node.getProperty().getName(), list.isShared);
  const actions = usePropertyListActions({
    open: (targets) => tree.current?.openItems(targets.map(getRowId)),
    reveal,
    onPropertyAdded: showProperty,
    startRenaming: (target) => reveal(target, { rename: true }),
  });

  const handle = useStableCallbacks<PropertyListEditorHandle>({
    focusSearchBar: () => tree.current?.focusSearchBar(),
    setSelectedProperty(name, isShared) {
      const list = getPropertyLists(accessor).find((each) => each.isShared === isShared);
      if (list?.properties.has(name))
        reveal({ list, node: list.properties.getRootFolder().getPropertyNamed(name) });
    },
    getSelectedProperty: () =>
      selected && selectedRow && !selectedRow.children
        ? { propertyName: selectedRow.name, isSharedProperties: selected.list.isShared }
        : null,
  });
  useImperativeHandle(ref, () => handle, []);

  function canMoveSelectionTo(row: PropertyRow): boolean {
    const destination = getItem(row);
    return (
      !!selected &&
      destination?.list.isShared === selected.list.isShared &&
      canMoveNodesTo([selected.node], destination.node)
    );
  }

  function moveSelectionTo(row: PropertyRow, place: TreeDropPosition): void {
    const node = row.target?.node;
    if (selected && node && canMoveSelectionTo(row)) actions.move(selected, getDropPlace(node, place));
  }

  return (
    <BackgroundSurface>
      <TreePanel
        ref={tree}
        id="property-list"
        aria-label={t('Properties')}
        searchPlaceholder={msg('Search in properties')}
        items={items}
        getItemId={getId}
        getItemName={getName}
        getItemChildren={getChildren}
        getItemThumbnail={getIcon}
        getItemHtmlId={getHtmlId}
        getItemDataset={getDataset}
        renderRightComponent={renderHiddenMark}
        getItemRightButton={({ isRoot, target }) =>
          isRoot && target
            ? {
                id: target.list.isShared ? 'add-shared-property' : 'add-property',
                icon: <AddIcon fontSize="small" />,
                label: msg('Add a property'),
                click: () => actions.add(target),
              }
            : null
        }
        buildMenuTemplate={({ target }) => (target ? actions.buildMenuTemplate(target) : [])}
        shouldHideMenuIcon={(row) => !getItem(row)}
        selectedItems={selectedRow ? [selectedRow] : []}
        multiSelect={false}
        shouldSelectUponContextMenuOpening
        onSelectItems={([row]) => setSelectedId(row?.id ?? null)}
        onClickItem={(row) => {
          if (row.id === configurationRowId) props.onOpenConfiguration();
          else if (row.target && !row.children) showProperty(row.target);
        }}
        onEditItem={(row) => getProperty(row) && tree.current?.reveal(row.id, { rename: true })}
        getShortcuts={() =>
          selected
            ? {
                onDelete: () => void actions.remove(selected),
                onCopy: () => actions.copy(selected),
                onCut: () => actions.cut(selected),
                onPaste: () => actions.paste(selected),
              }
            : {}
        }
        onRenameItem={({ target }, name) => target && actions.rename(target, name)}
        onCollapseItem={({ target }) =>
          target && selected?.node.isADescendantOf(target.node) && setSelectedId(null)
        }
        canMoveSelectionToItem={canMoveSelectionTo}
        onMoveSelectionToItem={moveSelectionTo}
        // A type of its own: with that of the other lists, their rows could be dropped here.
        dragAndDropType="VN_PROPERTY_ITEM"
        forceDefaultDraggingPreview
        forceAllOpened={!!currentlyRunningInAppTutorial}
        initiallyOpenedNodeIds={rows.filter(({ children }) => children).map(getId)}
        enableStickyAncestors
      />
    </BackgroundSurface>
  );
}
